#pragma once

#include "engine/base/Component.h"

namespace game::PellionCOnline::Creative {

// A drawn hand that follows the pointer and taps with it, for video recordings of the game.
class CreativeHand : public Component {
public:
    static void Launch();  // puts the hand onto the first canvas

    void Update() override;

private:
    static constexpr float speed = 800;  // pixels a second
    void Press(bool down);
};

}  // namespace game::PellionCOnline::Creative
