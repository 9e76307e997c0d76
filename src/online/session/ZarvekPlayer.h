#pragma once

#include <string>
#include <string_view>

#include "engine/base/Transform.h"
#include "engine/net/NetworkView.h"
#include "online/session/Team.h"

namespace game::TarnwickOnline {

// Somebody who takes part in the match of a room. Names repeat: what tells players apart is the actor number.
struct ZarvekPlayer {
    std::string Name;
    Ref<Transform> Actor;  // his body
    bool isRealPlayer = true;
    bool isAlive = true;
    game::TarnwickOnline::Team Team = Team::None;
    Ref<Transform> AimPosition;  // where others aim at him
    Ref<NetworkView> ActorView;  // of his body

    static ZarvekPlayer BuildFromView(NetworkView& view);

    int ActorViewID() const { return ActorView ? ActorView->Id() : 0; }
    int ActorNumber() const;           // -1 without a body that belongs to somebody
    Player* GetNetworkPlayer() const;  // null for one who has left
    // His "Kills", "Deaths" or "Score".
    int GetPlayerPropertie(std::string_view key) const;
};

}  // namespace game::TarnwickOnline
