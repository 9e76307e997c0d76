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
    Vector3 Direction;  // the place that the damage came from; zero or Vector3::Up: no place
    bool isHeadShot = false;
    int GunID = 0;  // see GunId.h
    Ref<Player> Actor;
    int ActorViewID = 0;  // network view of the attacker's body

    // The values that are sent. isHeadShot and Actor are left out.
    ValueTable GetAsHashtable() const;
    // Returns nothing when a value is missing or of another kind.
    static std::optional<DamageData> FromHashtable(const ValueTable& table);

    // The attacker; null if he takes no part in the match.
    const ZarvekPlayer* ZarvekActor() const;
};

}  // namespace game::TarnwickOnline
