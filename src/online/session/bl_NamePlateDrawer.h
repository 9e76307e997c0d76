#pragma once

#include <string>

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// The name above a player's avatar or an actor.
class bl_NamePlateDrawer : public Component {
public:
    virtual void SetName(const std::string& name) = 0;
    virtual void SetStylePreset(const std::string& resource) = 0;
};

}  // namespace game::TarnwickOnline
