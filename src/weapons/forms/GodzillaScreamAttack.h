#pragma once

#include <vector>

#include "engine/render/ParticleSystem.h"
#include "weapons/forms/MorphSpecialWeapon.h"

namespace game {

class CombatActorHealth;

// A scream that knocks over all actors nearby. For a moment it also hits actors that come near. Each of them is hit
// once.
class GodzillaScreamAttack : public MorphSpecialWeapon {
public:
    Ref<ParticleSystem> _fx;
    Ref<AudioSource> _screamSound;
    float _radius = 3;  // metres; multiplied by the scale if an actor is the screamer
    float _pushForce = 500;
    float _pushDelay = 0.2f;    // seconds
    Ref<GameObject> _fxCamera;  // effect in front of the screamer's own camera

    void Shoot() override;
    virtual void PushBotsBack();

    void OnEnable() override;
    void OnDisable() override;

private:
    Routine PushDelayed();

    std::vector<Ref<CombatActorHealth>> pushed;  // actors that this scream has hit
    RoutineHandle _pushDelayed;
    bool awaitsPush = false;  // the last scream has not pushed anybody yet
};

}  // namespace game
