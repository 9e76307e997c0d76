#pragma once

#include <optional>
#include <string>

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"
#include "engine/net/Player.h"

namespace game::TarnwickOnline {

struct ZarvekPlayer;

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
    Vector3 Direction;  // where it came from
    bool isHeadShot = false;
    int GunID = 0;  // see GunId.h
    Ref<Player> Actor;
    int ActorViewID = 0;  // the attacker's body

    // As it is sent; neither the head shot nor the player goes along.
    ValueTable GetAsHashtable() const;
    // Nothing when a value is missing or of another kind.
    static std::optional<DamageData> FromHashtable(const ValueTable& table);

    // The attacker, if he takes part in the match.
    const ZarvekPlayer* ZarvekActor() const;
};

}  // namespace game::TarnwickOnline
