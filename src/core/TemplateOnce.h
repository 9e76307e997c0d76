#pragma once

#include <functional>
#include <string>

#include "engine/base/GameObject.h"

namespace game {

// A template that a scene needs each time it is built: made the first time, and found again by its name. It must not
// know anything of the scene.
GameObject& TemplateOnce(const std::string& name, const std::function<GameObject&()>& make);

}  // namespace game
