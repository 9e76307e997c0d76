#pragma once

#include "engine/base/Component.h"

namespace game {

// Requests the remote settings (see RemoteConfig) when the game starts.
class GameAnalyticsInit : public Component {
public:
    void Wake() override;
};

}  // namespace game
