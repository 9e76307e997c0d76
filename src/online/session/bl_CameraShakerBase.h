#pragma once

#include <string>

#include "engine/base/Component.h"
#include "online/session/bl_EventHandler.h"

namespace game::TarnwickOnline {

// Shakes the view of this device's player. Shakes with different names add up; the same name begins anew.
class bl_CameraShakerBase : public Component {
public:
    virtual void SetShake(const ShakerPresent& present, const std::string& key) = 0;
    virtual void RemoveShake(const std::string& key) = 0;
    virtual void Stop() = 0;
};

}  // namespace game::TarnwickOnline
