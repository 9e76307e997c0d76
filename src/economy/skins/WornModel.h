#pragma once

#include <map>
#include <string>

#include "engine/base/GameObject.h"
#include "engine/math/Color.h"

namespace game {

// Makes an object that was built from a model in assets/models/weapons look like another such model, or like the same
// one in other colours. The object's parts stay where they are and keep their children. Each part takes the mesh and
// the materials of the part with the same name.
void WearModel(GameObject& object, const std::string& model, const std::map<std::string, Color, std::less<>>& colors);

}  // namespace game
