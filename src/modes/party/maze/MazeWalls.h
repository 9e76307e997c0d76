#pragma once

#include <string>

#include "engine/base/Component.h"

namespace game {

struct Maze;

// Puts up the walls of a maze, each 4 m long and 5 m high, on the floor of the map.
class MazeWalls : public Component {
public:
    std::string model;  // of one wall, which stands along x

    void Build(const Maze& maze);

private:
    void Add(Vector3 place, float yaw);
};

}  // namespace game
