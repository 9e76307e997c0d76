#include "modes/party/maze/MazeGenerator.h"

#include "engine/base/RandomSource.h"

namespace game {

Maze MazeGenerator::GenerateMaze() const {
    Maze maze;
    maze.cells.assign(size_t(width), std::vector<MazeGeneratorCell>(size_t(height)));
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y) {
            MazeGeneratorCell& cell = maze.cells[size_t(x)][size_t(y)];
            cell.X = x;
            cell.Y = y;
            cell.WallLeft = y != height - 1;
            cell.WallBottom = x != width - 1;
        }
    RemoveWallsWithBacktracker(maze);
    return maze;
}

void MazeGenerator::RemoveWallsWithBacktracker(Maze& maze) const {
    auto& cells = maze.cells;
    MazeGeneratorCell* current = &cells[0][0];
    current->Visited = true;
    std::vector<MazeGeneratorCell*> way;
    do {
        std::vector<MazeGeneratorCell*> next;
        const auto consider = [&](bool exists, int x, int y) {
            if (exists && !cells[size_t(x)][size_t(y)].Visited) next.push_back(&cells[size_t(x)][size_t(y)]);
        };
        const int x = current->X, y = current->Y;
        consider(x > 0, x - 1, y);
        consider(y > 0, x, y - 1);
        consider(x < width - 2, x + 1, y);
        consider(y < height - 2, x, y + 1);
        if (next.empty()) {
            if (way.empty()) return;
            current = way.back();
            way.pop_back();
            continue;
        }
        MazeGeneratorCell* chosen = Random().Pick(next);
        RemoveWall(*current, *chosen);
        chosen->Visited = true;
        chosen->DistanceFromStart = current->DistanceFromStart + 1;
        way.push_back(chosen);
        current = chosen;
    } while (!way.empty());
}

void MazeGenerator::RemoveWall(MazeGeneratorCell& a, MazeGeneratorCell& b) {
    if (a.X == b.X)
        (b.Y >= a.Y ? b : a).WallBottom = false;
    else
        (b.X >= a.X ? b : a).WallLeft = false;
}

GridPoint MazeGenerator::PlaceMazeExit(Maze& maze) const {
    auto& cells = maze.cells;
    const MazeGeneratorCell* farthest = &cells[0][0];
    const auto consider = [&](int x, int y) {
        const MazeGeneratorCell& cell = cells[size_t(x)][size_t(y)];
        if (cell.DistanceFromStart > farthest->DistanceFromStart) farthest = &cell;
    };
    for (int x = 0; x < width; ++x) {
        consider(x, height - 2);
        consider(x, 0);
    }
    for (int y = 0; y < height; ++y) {
        consider(width - 2, y);
        consider(0, y);
    }
    const auto [x, y] = GridPoint{farthest->X, farthest->Y};
    if (x == 0)
        cells[0][size_t(y)].WallLeft = false;
    else if (y == 0)
        cells[size_t(x)][0].WallBottom = false;
    else if (x == width - 2)
        cells[size_t(x) + 1][size_t(y)].WallLeft = false;
    else if (y == height - 2)
        cells[size_t(x)][size_t(y) + 1].WallBottom = false;
    return {x, y};
}

}  // namespace game
