#pragma once

#include <string>

#include "engine/math/Vector.h"

namespace game::TarnwickOnline {

struct DamageData;

// A shot, as the gun hands it to the bullet, the grenade or the explosion.
struct BulletData {
    std::string WeaponName;
    float Damage = 0;
    Vector3 Position;  // of the shooter
    float ImpactForce = 0;
    Vector3 Inaccuracity;  // metres a second that are added to the velocity, in the bullet's own space
    float Speed = 0;       // metres a second
    float Range = 0;       // metres; 0: no end
    float DropFactor = 0;  // part of gravity that pulls the bullet down
    int WeaponID = 0;
    bool isNetwork = false;      // fired by another player: this copy is only shown and does no harm
    bool IsLocalPlayer = false;  // fired by the player on this device
    int ActorViewID = 0;         // network view of the shooter's body

    BulletData() = default;
    explicit BulletData(const DamageData& hit);
    // Chooses at random how far this shot strays.
    BulletData& SetInaccuracity(float spreadBase, float maxSpread);
};

}  // namespace game::TarnwickOnline
