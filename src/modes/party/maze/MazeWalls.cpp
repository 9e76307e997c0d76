#include "modes/party/maze/MazeWalls.h"

#include "engine/math/Quaternion.h"
#include "engine/render/Model.h"
#include "modes/party/maze/MazeSpawner.h"

namespace game {

void MazeWalls::Build(const Maze& maze) {
    constexpr float size = MazeSpawner::cellSize;
    for (const auto& column : maze.cells)
        for (const MazeGeneratorCell& cell : column) {
            const Vector3 middle(size * float(cell.X), 0, size * float(cell.Y));
            const auto model = [&](int turn) { return models[size_t(cell.X + 2 * cell.Y + turn) % models.size()]; };
            if (cell.WallLeft) Add(model(0), middle + Vector3::Left * (size / 2), 90);
            if (cell.WallBottom) Add(model(1), middle + Vector3::Back * (size / 2), 0);
        }
}

void MazeWalls::Add(const std::string& model, Vector3 place, float yaw) {
    GameObject& wall = gameObject.AddChild("Wall");
    wall.GetTransform().SetPose(place, Quaternion::Euler(0, yaw, 0));
    BuildModel(model, wall);
    wall.SetTag("WallCell");
}

}  // namespace game
