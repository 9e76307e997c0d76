#pragma once

#include "engine/base/Component.h"

namespace game {

// Starts the second ad network with the key that the settings hold for it, if there is one. No ads of it are shown.
class SecondNetworkInitializer : public Component {
public:
    void Start() override;
};

}  // namespace game
