#pragma once

#include <string>
#include <vector>

#include "engine/render/MeshRenderer.h"

// Two surfaces of different looks that overlap in one plane. The renderer shows now one and now the other, in stripes.
struct Flicker {
    std::string things;     // the names of both objects
    std::string colors;     // colours of both surfaces
    engine::Vector3 place;  // in the world
    engine::Vector3 facing;
    float area = 0;  // square metres
};

// Finds such surfaces that can be seen from outside of solid things, also through glass.
std::vector<Flicker> FindFlicker(const std::vector<engine::MeshRenderer*>& shown);
