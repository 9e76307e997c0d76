#pragma once

#include <map>
#include <string>

#include "engine/base/GameObject.h"
#include "engine/math/Color.h"

namespace game {

// Gives an object that was built from a model below assets/models/weapons the looks of another such model, or of the
// same in other colours. Its parts stay where they are, with all that hangs on them, and take the looks of those of the
// same name.
void WearModel(GameObject& object, const std::string& model, const std::map<std::string, Color, std::less<>>& colors);

}  // namespace game
