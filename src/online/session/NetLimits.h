#pragma once

namespace game::TarnwickOnline {

// How much the own player has spawned in this session, and how much he may. In a room there is no limit.
struct NetLimits {
    static constexpr int MAX_ACTORS_COUNT = 10;
    static int MaxPropsCount();

    static int CurrentPropsCount();
    static int CurrentActorsCount();
    static bool HasUnlimitedSpawnLimits();
};

}  // namespace game::TarnwickOnline
