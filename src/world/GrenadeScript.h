#pragma once

#include "world/Bomb.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A hand grenade: it flies off with a random force, bounces, and explodes when its time is up.
class GrenadeScript : public Bomb {
public:
    float grenadeTimer = 5;           // seconds
    Ref<GameObject> explosionPrefab;  // burnt patch that the blast leaves on the ground
    float minimumForce = 1500, maximumForce = 2500;
    Ref<AudioSource> impactSound;
    bool activateOnStart = false;  // for grenades that are thrown as soon as they are made

    void Activate() override;

    void Start() override;
    void OnCollisionEnter(const Collision& collision) override;

private:
    Routine Fuse();

    float throwForce = 0;
    bool _activated = false;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
