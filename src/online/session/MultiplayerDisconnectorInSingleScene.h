#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// Stands in scenes that are played alone. When such a scene opens, the player leaves the room he may still be in.
class MultiplayerDisconnectorInSingleScene : public Component {
public:
    void Wake() override;
};

}  // namespace game::TarnwickOnline
