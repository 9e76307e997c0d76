#pragma once

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

class Character;

// Looks, walks, jumps and fires with mouse and keyboard while there are no controls on the screen that do.
class MouseAndKeys : public Component {
public:
    void Update() override;

private:
    void Fire(Character& character);

    bool firing = false;
};

}  // namespace game::Ombrevo::Kestrune
