#pragma once

#include "engine/base/Component.h"

namespace game {

// Starts the service that announces new items, in the iOS edition only.
class LoadedBundlesInit : public Component {
public:
    void Wake() override;
};

}  // namespace game
