#pragma once

#include <string>
#include <vector>

#include "engine/render/MeshRenderer.h"

// Two surfaces of different looks in one plane: a picture shows now one and now the other, in stripes.
struct Flicker {
    std::string things;     // the names of both objects
    std::string colors;     // of both surfaces
    engine::Vector3 place;  // in the world
    engine::Vector3 facing;
    float area = 0;  // square metres
};

// All that can be seen from outside of solid things. What is seen through glass counts too.
std::vector<Flicker> FindFlicker(const std::vector<engine::MeshRenderer*>& shown);
