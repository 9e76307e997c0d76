#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game::TarnwickOnline {

// On the avatar of this device's player in a room: kills him when he has fallen out of the world.
class CharacterHealth : public Component {
public:
    static constexpr float Lowest = -250;  // metres

    void OnEnable() override;

private:
    Routine WatchFall();
};

}  // namespace game::TarnwickOnline
