#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// Stands in scenes that one plays alone: whoever opens one leaves his room, whichever way he took.
class MultiplayerDisconnectorInSingleScene : public Component {
public:
    void Wake() override;
};

}  // namespace game::TarnwickOnline
