#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game::TarnwickOnline {

// On the own avatar in a room: kills who has fallen out of the world.
class CharacterHealth : public Component {
public:
    static constexpr float Lowest = -250;  // metres

    void OnEnable() override;

private:
    Routine WatchFall();
};

}  // namespace game::TarnwickOnline
