#pragma once

#include <vector>

#include "engine/render/Model.h"

namespace game {

// A piece of a broken statue, round its own middle.
struct StatueStone {
    Vector3 place;  // in the statue
    MeshRef mesh;
};

// A crust of stone over a model, broken into this many pieces of about the same size. The model stands in it unseen.
std::vector<StatueStone> BreakStatue(const Model& model, float scale, int count);

}  // namespace game
