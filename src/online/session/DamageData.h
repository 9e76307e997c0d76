#pragma once

#include <string>

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"
#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// What hurt a player of a room. The numbers are sent.
enum class DamageCause {
    Player = 0,
    Bot = 1,
    Explosion = 3,
    FallDamage = 4,
    Self = 5,
    Map = 6,
    Fire = 7,
    Vehicle = 8,
    Enemy = 9,
    SkinSuperPower = 10,
    InstantKill = 11
};

// One hit on a player of a room.
struct DamageData {
    int Damage = 10;
    std::string From;  // the attacker's name
    DamageCause Cause = DamageCause::Player;
    Vector3 Direction;
    bool isHeadShot = false;
    int GunID = 0;  // -2: none of the players' guns
    Ref<Player> Actor;
    int ActorViewID = 0;
};

}  // namespace game::TarnwickOnline
