#pragma once

#include "engine/Forward.h"

namespace game::TarnwickOnline {

// How much the own player has spawned in this session, by kind, and how much he may. In a room there is no limit.
struct NetLimits {
    static bool HasUnlimitedSpawnLimits();
    static int MAX_PROPS_COUNT();
    static int MAX_VEHICLES_COUNT();  // in the role-play city his role says so
    static int MAX_ACTORS_COUNT();    // the same

    static int CurrentPropsCount();
    static int CurrentVehiclesCount();
    static int CurrentActorsCount();

    static bool PropsReachLimit();
    static bool VehiclesReachLimit();
    static bool ActorsReachLimit();

    // Whether he has enough of what he would place next. Then he reads it in the chat.
    static bool CheckReachLimits();
    static void AddSpawnObjectToLimits(const GameObject& placed);
};

}  // namespace game::TarnwickOnline
