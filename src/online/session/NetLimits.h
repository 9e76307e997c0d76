#pragma once

#include "engine/Forward.h"

namespace game::TarnwickOnline {

// How much the own player has spawned in this session, by kind, and how much he may. In a room there is no limit.
struct NetLimits {
    static bool HasUnlimitedSpawnLimits();
    static int MaxPropsCount();
    static int MaxVehiclesCount();  // in the role-play city his role says so
    static int MaxActorsCount();    // the same

    static int CurrentPropsCount();
    static int CurrentVehiclesCount();
    static int CurrentActorsCount();

    // Whether he has enough of what he would place next. Then he reads it in the chat.
    static bool CheckReachLimits();
    static void AddSpawnObjectToLimits(const GameObject& placed);
};

}  // namespace game::TarnwickOnline
