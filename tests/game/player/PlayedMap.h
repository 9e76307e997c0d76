#pragma once

#include <gtest/gtest.h>

#include <string>

#include "core/Layers.h"
#include "engine/input/Input.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Canvas.h"
#include "game/world/OpenMap.h"
#include "support/TestWorld.h"

namespace game {

// A whole map, as a new player finds it on a phone.
class PlayedMap : public TestWorld {
public:
    explicit PlayedMap(const std::string& map) {
        Platform().device.kind = DeviceKind::Phone;
        SetUpCollisionLayers();
        Enter(map);
    }
    void Enter(const std::string& map) {
        OpenMap(map);
        RunRealSeconds(2.5);
    }
};

}  // namespace game
