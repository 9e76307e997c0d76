#pragma once

#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/ui/CanvasSystem.h"
#include "game/weapons/PlayerScene.h"
#include "player/Character.h"

// The play scene, controlled by fingers on its buttons.
class PlayScreen : public PlayerScene {
public:
    using PlayerScene::PlayerScene;

    void Press(int finger, const char* control) {
        const auto place = engine::FindTapPoint(control);
        ASSERT_TRUE(place) << control << " cannot be touched";
        engine::Input().TouchDown(finger, *place);
        RunFrames(2);
    }
    void Lift(int finger) {
        engine::Input().TouchUp(finger);
        RunFrames(2);
    }
};
