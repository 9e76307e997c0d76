#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"
#include "engine/input/InputActions.h"

namespace game::Ombrevo::Kestrune {

// Handles keys that slow down, speed up and pause the game.
class TimeHandler : public Component {
public:
    float increment = 0.1f;
    bool paused = false;
    float current = 1;  // time scale while the game isn't paused

    void Scale();
    void Change(float value);
    void Increase(float amount);
    void Pause();
    void Unpause();
    void Toggle() { paused ? Unpause() : Pause(); }

    void OnIncrease(const ActionContext& context);
    void OnDecrease(const ActionContext& context);
    void OnToggle(const ActionContext& context);
};

}  // namespace game::Ombrevo::Kestrune
