#pragma once

#include <vector>

#include "engine/render/ParticleSystem.h"
#include "weapons/forms/MorphSpecialWeapon.h"

namespace game {

class CombatActorHealth;

// A scream that knocks over whoever is near, and in the next moments whoever comes near: each of them once.
class GodzillaScreamAttack : public MorphSpecialWeapon {
public:
    Ref<ParticleSystem> _fx;
    Ref<AudioSource> _screamSound;
    float _radius = 3;  // metres; grows with an actor above it
    float _pushForce = 500;
    float _pushDelay = 0.2f;    // seconds
    Ref<GameObject> _fxCamera;  // what the screamer sees of it

    void Shoot() override;
    virtual void PushBotsBack();

    void OnEnable() override;
    void OnDisable() override;

private:
    Routine PushDelayed();

    std::vector<Ref<CombatActorHealth>> pushed;  // by this scream
    RoutineHandle _pushDelayed;
};

}  // namespace game
