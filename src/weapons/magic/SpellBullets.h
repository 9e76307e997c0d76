#pragma once

#include "weapons/Bullet.h"

namespace game {

// A bolt of a wand: does more to an actor than hurt him.
class SpellBullet : public Bullet {
public:
    void OnCollisionEnter(const Collision& collision) override;

protected:
    // `way` is where the bolt flew.
    virtual void Enchant(CombatActorBase& actor, Vector3 way) = 0;
};

// Wind: knocks him over.
class AeroSpellBullet : public SpellBullet {
public:
    float _pushForce = 500;

protected:
    void Enchant(CombatActorBase& actor, Vector3 way) override;
};

// Fire: he burns.
class FieroSpellBullet : public SpellBullet {
public:
    static void SetOnFire(CombatActorBase& actor);

protected:
    void Enchant(CombatActorBase& actor, Vector3 way) override;
};

}  // namespace game
