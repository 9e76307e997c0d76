#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"

namespace game {

struct Maze;

// Builds the walls of a maze on the floor of the map. Each is 4 m long and 5 m high.
class MazeWalls : public Component {
public:
    std::vector<std::string> models;  // models of a single wall along the x axis, used in turn

    void Build(const Maze& maze);

private:
    void Add(const std::string& model, Vector3 place, float yaw);
};

}  // namespace game
