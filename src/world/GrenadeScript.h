#pragma once

#include "world/Bomb.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A hand grenade: flies off with a random force, bounces, and goes off when its time is up.
class GrenadeScript : public Bomb {
public:
    float grenadeTimer = 5;           // seconds
    Ref<GameObject> explosionPrefab;  // what the blast leaves on the ground below
    float minimumForce = 1500, maximumForce = 2500;
    Ref<AudioSource> impactSound;
    bool activateOnStart = false;  // of one that is thrown by being made

    void Activate() override;

    void Start() override;
    void OnCollisionEnter(const Collision& collision) override;

private:
    Routine Fuse();

    float throwForce = 0;
    bool _activated = false;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
