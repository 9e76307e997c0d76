#pragma once

#include <vector>

#include "engine/base/Transform.h"
#include "online/session/Team.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

// Fits an avatar to this device's player or to another one: each kind has parts that the other does not need.
class bl_PlayerSettings : public bl_RealtimeHelper {
public:
    Team PlayerTeam = Team::None;
    std::vector<Ref<Component>> LocalOnlyScripts, RemoteOnlyScripts;
    std::vector<Ref<GameObject>> LocalObjects, RemoteObjects;
    Ref<Transform> AimPositionReference;  // where others aim at the player
    Ref<Transform> FlagPosition;          // where the player carries a flag

    void Wake() override;
};

}  // namespace game::TarnwickOnline
