#pragma once

#include <string>

#include "engine/math/Vector.h"

namespace game::TarnwickOnline {

struct DamageData;

// A shot, as the gun hands it to the bullet, the grenade or the blast.
struct BulletData {
    std::string WeaponName;
    float Damage = 0;
    Vector3 Position;  // of the shooter
    float ImpactForce = 0;
    Vector3 Inaccuracity;  // beside the bullet's way, in its own space
    float Speed = 0;       // metres a second
    float Range = 0;       // metres; 0: no end
    float DropFactor = 0;  // of gravity
    int WeaponID = 0;
    bool isNetwork = false;      // another player's, here only to be seen
    bool IsLocalPlayer = false;  // the own player's
    int ActorViewID = 0;         // the shooter's body

    BulletData() = default;
    explicit BulletData(const DamageData& hit);
    // Draws how far this shot strays.
    BulletData& SetInaccuracity(float spreadBase, float maxSpread);
};

}  // namespace game::TarnwickOnline
