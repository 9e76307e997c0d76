#pragma once

#include "engine/base/Component.h"

namespace game {

// Starts the service of announced items in the iOS edition.
class LoadedBundlesInit : public Component {
public:
    void Wake() override;
};

}  // namespace game
