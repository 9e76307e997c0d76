#pragma once

#include <string>
#include <vector>

#include "engine/render/Model.h"

namespace engine {

// How somebody looks. The body and all that is worn are models in assets/models/people, whose parts are named after the
// bones that carry them (HumanBones.h): hair, hats, clothes, faces, tails, a camera in place of the head. They share
// their colours by name; of two that say what "top" is, the one worn later counts.
struct HumanoidLooks {
    std::string body = "body";
    std::string head = "head";
    std::vector<std::string> wears;  // "hair-short", "cap"
    // In place of those that the models have: "skin", "hair", "top", "sleeves", "arms", "hands", "trousers", "shins",
    // "shoes", and what else they name.
    std::map<std::string, Color, std::less<>> colors;
    float height = 1.9f;  // metres
};

// Gives an object the looks of a person: the bones below it, and a child "Body" with one renderer for everything. A
// second call changes the looks and keeps the bones, with all that hangs on them.
void BuildHumanoid(const HumanoidLooks& looks, GameObject& object);

}  // namespace engine
