#pragma once

#include <functional>
#include <string>

#include "engine/base/GameObject.h"

namespace game {

// Returns a template that a scene needs each time it is built. It is made the first time and found by its name
// afterwards, so `make` must not use anything of the scene.
GameObject& TemplateOnce(const std::string& name, const std::function<GameObject&()>& make);

}  // namespace game
