#pragma once

#include "weapons/Bullet.h"

namespace game {

class CombatActorBase;

// A projectile of a wand that, besides the damage, has another effect on actors.
class SpellBullet : public Bullet {
public:
    void OnCollisionEnter(const Collision& collision) override;

protected:
    // `way` is the direction in which the projectile flew.
    virtual void Enchant(CombatActorBase& actor, Vector3 way) = 0;
};

// Wind: knocks the actor over.
class AeroSpellBullet : public SpellBullet {
public:
    float _pushForce = 500;

protected:
    void Enchant(CombatActorBase& actor, Vector3 way) override;
};

// Fire: sets the actor on fire.
class FieroSpellBullet : public SpellBullet {
public:
    static void SetOnFire(CombatActorBase& actor);

protected:
    void Enchant(CombatActorBase& actor, Vector3 way) override;
};

}  // namespace game
