#pragma once

#include <vector>

#include "engine/render/Model.h"

namespace game {

// A piece of a broken statue. Its mesh is relative to its own middle.
struct StatueStone {
    Vector3 place;  // position in the statue
    MeshRef mesh;
};

// Makes a crust of stone over a model, broken into `count` pieces of about the same size. The model fits inside it
// unseen.
std::vector<StatueStone> BreakStatue(const Model& model, float scale, int count);

}  // namespace game
