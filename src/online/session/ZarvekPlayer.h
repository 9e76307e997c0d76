#pragma once

#include <string>
#include <string_view>

#include "engine/base/Transform.h"
#include "engine/net/NetworkView.h"
#include "online/session/Team.h"

namespace game::TarnwickOnline {

// Participant in the match of a room. Names may repeat: the actor number tells players apart.
struct ZarvekPlayer {
    std::string Name;
    Ref<Transform> Actor;  // the body
    bool isRealPlayer = true;
    bool isAlive = true;
    game::TarnwickOnline::Team Team = Team::None;
    Ref<Transform> AimPosition;  // where others aim at the body
    Ref<NetworkView> ActorView;  // of the body

    static ZarvekPlayer BuildFromView(NetworkView& view);

    int ActorViewID() const { return ActorView ? ActorView->Id() : 0; }
    int ActorNumber() const;           // -1 without a body that belongs to a player
    Player* GetNetworkPlayer() const;  // null if the player has left
    // The player's "Kills", "Deaths" or "Score".
    int GetPlayerPropertie(std::string_view key) const;
};

}  // namespace game::TarnwickOnline
