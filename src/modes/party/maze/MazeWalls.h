#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"

namespace game {

struct Maze;

// Puts up the walls of a maze, each 4 m long and 5 m high, on the floor of the map.
class MazeWalls : public Component {
public:
    std::vector<std::string> models;  // of one wall, which stands along x; they take turns

    void Build(const Maze& maze);

private:
    void Add(const std::string& model, Vector3 place, float yaw);
};

}  // namespace game
