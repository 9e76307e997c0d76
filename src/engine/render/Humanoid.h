#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/math/Color.h"

namespace engine {

class GameObject;

// How somebody looks. Bodies and all that is worn are models in assets/models/people whose parts are named after the
// bones that carry them: hair, hats, clothes, faces, tails, a camera in place of the head.
struct HumanoidLooks {
    std::string body = "body";
    std::vector<std::string> wears;  // "hair-short", "cap", "head-camera"
    // By what they are for: "skin", "hair", "top", "sleeves", "legs", "shoes", "hat" and whatever else the models name.
    std::map<std::string, Color, std::less<>> colors;
    float height = 1.9f;  // metres
};

// Builds the bones of a person below the object, and one renderer that shows the whole body on them.
void BuildHumanoid(const HumanoidLooks& looks, GameObject& object);

}  // namespace engine
