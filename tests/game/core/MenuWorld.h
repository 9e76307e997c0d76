#pragma once

#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "support/TestWorld.h"

// A game that is played through its menus, by touching controls.
class MenuWorld : public TestWorld {
public:
    using TestWorld::TestWorld;

    // Touches a slider at this part of its length, from 0 to 1.
    void Drag(std::string_view slider, float part) {
        ASSERT_TRUE(engine::FindTapPoint(slider)) << slider << " cannot be touched";
        engine::Vector3 corners[4];
        engine::GameObject::Find(slider)->GetComponent<engine::CanvasRect>()->GetWorldCorners(corners);
        Touch({corners[0].x + (corners[3].x - corners[0].x) * part, (corners[0].y + corners[1].y) / 2});
    }
    bool IsShown(std::string_view object) { return engine::GameObject::Find(object) != nullptr; }

private:
    void Touch(engine::Vector2 point) {
        engine::Input().TouchDown(1, point);
        RunFrames(2);
        engine::Input().TouchUp(1);
        RunFrames(2);
    }
};
