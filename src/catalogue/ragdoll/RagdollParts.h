#pragma once

#include "engine/base/GameObject.h"

namespace game {

// Adds the bodies and joints of a ragdoll to a person's bones. They are kinematic at first, and on the layer of
// ragdolls. Returns the hips, or null if the object has no bones.
Transform* AddRagdollParts(GameObject& person, float height);

}  // namespace game
