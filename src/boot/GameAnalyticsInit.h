#pragma once

#include "engine/base/Component.h"

namespace game {

// Asks for the settings of the maker.
class GameAnalyticsInit : public Component {
public:
    void Wake() override;
};

}  // namespace game
