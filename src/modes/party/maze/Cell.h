#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"

namespace game {

// One cell of a generated maze.
struct Cell {
    Vector3 position;
    float cellSize = 0, wallWidth = 0;
    Ref<GameObject> wallLeft, wallBottom, column;
    int instanceID = 0;
    bool inEmpty = false;
    bool holdder = false;
    bool isRim = false;

    int GetInstanceID() const { return instanceID; }
};

}  // namespace game
