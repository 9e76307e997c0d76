#pragma once

#include "engine/base/Component.h"

namespace game {

// Starts the second ad network if the settings contain a key for it. The game shows no ads of this network.
class SecondNetworkInitializer : public Component {
public:
    void Start() override;
};

}  // namespace game
