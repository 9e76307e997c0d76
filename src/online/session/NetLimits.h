#pragma once

#include "engine/Forward.h"

namespace game::TarnwickOnline {

// Counts what the player on this device has spawned in this session, by kind, and knows how much he may spawn. In a
// room there is no limit.
struct NetLimits {
    static bool HasUnlimitedSpawnLimits();
    static int MAX_PROPS_COUNT();
    static int MAX_VEHICLES_COUNT();  // in the role-play city the player's role says how many
    static int MAX_ACTORS_COUNT();    // in the role-play city the player's role says how many

    static int CurrentPropsCount();
    static int CurrentVehiclesCount();
    static int CurrentActorsCount();

    static bool PropsReachLimit();
    static bool VehiclesReachLimit();
    static bool ActorsReachLimit();

    // Whether the player has reached his limit for the thing he would place next. If so, the chat tells him.
    static bool CheckReachLimits();
    static void AddSpawnObjectToLimits(const GameObject& placed);
};

}  // namespace game::TarnwickOnline
