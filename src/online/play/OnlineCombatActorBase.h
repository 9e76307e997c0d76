#pragma once

#include "engine/base/Component.h"
#include "engine/nav/NavAgent.h"
#include "engine/net/NetworkView.h"

namespace game::TarnwickOnline {

// A fighting character in a room.
class CombatActorBase : public NetworkComponent {
public:
    bool IsActive = false;

    // Its owner's device also lets it walk.
    void Activate() {
        IsActive = true;
        NavAgent* agent = GetComponent<NavAgent>();
        if (agent && View().IsMine()) agent->SetEnabled(true);
    }
};

}  // namespace game::TarnwickOnline
