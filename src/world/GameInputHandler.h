#pragma once

#include "engine/base/Component.h"

namespace game {

// The player's building tool in a room.
class GameInputHandler : public Component {
public:
    enum class BuildMode { NONE, PLACE, DESTROY, EDIT };

    BuildMode GetBuildMode() const { return buildMode; }
    void ChangeBuildingMode(BuildMode mode) { buildMode = mode; }

private:
    BuildMode buildMode = BuildMode::NONE;
};

}  // namespace game
