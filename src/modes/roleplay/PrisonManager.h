#pragma once

#include "core/Singleton.h"
#include "engine/net/NetworkView.h"

namespace game {

// The prison of the role-play city.
class PrisonManager : public Singleton<PrisonManager, NetworkComponent> {
public:
    Ref<Transform> exitPoint;  // where those appear whose term is over
};

}  // namespace game
