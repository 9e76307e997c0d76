#pragma once

#include <optional>
#include <string>

#include "core/DamageCause.h"
#include "engine/base/Ref.h"
#include "engine/math/Vector.h"
#include "engine/net/Player.h"

namespace game::TarnwickOnline {

struct ZarvekPlayer;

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
