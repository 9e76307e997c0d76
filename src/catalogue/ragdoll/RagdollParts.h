#pragma once

#include "engine/base/GameObject.h"

namespace game {

// Gives the bones of a person the bodies and joints of a ragdoll, at rest: kinematic, on the layer of ragdolls. Answers
// the hips, or null when the object has no bones.
Transform* AddRagdollParts(GameObject& person, float height);

}  // namespace game
