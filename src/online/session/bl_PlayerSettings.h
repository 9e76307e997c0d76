#pragma once

#include <vector>

#include "engine/base/Transform.h"
#include "online/session/Team.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

// Makes an avatar the own player's or that of another: each has parts that the other lacks.
class bl_PlayerSettings : public bl_RealtimeHelper {
public:
    Team PlayerTeam = Team::None;
    std::vector<Ref<Component>> LocalOnlyScripts, RemoteOnlyScripts;
    std::vector<Ref<GameObject>> LocalObjects, RemoteObjects;
    Ref<Transform> AimPositionReference;  // where others aim at him
    Ref<Transform> FlagPosition;          // where he carries a flag

    void Wake() override;
};

}  // namespace game::TarnwickOnline
