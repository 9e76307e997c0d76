#pragma once

#include <string>
#include <vector>

#include "engine/render/Model.h"

namespace engine {

// How a person looks. The body and everything worn are models in assets/models/people: hair, hats, clothes, faces,
// tails, a camera in place of the head. Their parts are named after the bones that carry them (HumanBones.h). All
// models share their colours by name: if several define "top", the last one in `wears` counts.
struct HumanoidLooks {
    std::string body = "body";
    std::string head = "head";
    std::vector<std::string> wears;  // "hair-short", "cap"
    // Replaces colours of the models by name: "skin", "hair", "top", "sleeves", "arms", "hands", "trousers", "shins",
    // "shoes", and others that they use.
    std::map<std::string, Color, std::less<>> colors;
    float height = 1.9f;  // metres
};

// Gives an object the looks of a person: bones as its children, and a child "Body" with one renderer for everything. A
// second call changes the looks and keeps the bones, with all that hangs on them.
void BuildHumanoid(const HumanoidLooks& looks, GameObject& object);

}  // namespace engine
