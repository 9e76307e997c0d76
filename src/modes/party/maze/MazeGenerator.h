#pragma once

#include <vector>

namespace game {

// A field of the grid that a maze is carved into.
struct MazeGeneratorCell {
    int X = 0, Y = 0;  // column and row
    bool WallLeft = true, WallBottom = true;
    bool inEmpty = false;  // in a room without walls, or the entrance
    bool Visited = false;
    int DistanceFromStart = 0;  // cells
};

struct GridPoint {
    int x = 0, y = 0;
};

struct Maze {
    std::vector<std::vector<MazeGeneratorCell>> cells;  // by column, then row
    GridPoint finishPosition;

    int Width() const { return int(cells.size()); }
    int Height() const { return cells.empty() ? 0 : int(cells.front().size()); }
    // On the edge of the grid, or next to its rim.
    bool IsPerimeterCell(int column, int row) const {
        return column == 0 || row == 0 || column == Width() - 1 || row == Height() - 1;
    }
};

// Carves a maze in which a single way leads from each cell to each other one. The last column and the last row are the
// rim: they only have the walls that close the maze.
class MazeGenerator {
public:
    int width = 10, height = 10;  // with the rim; one of them is at least 3

    Maze GenerateMaze() const;
    void RemoveWallsWithBacktracker(Maze& maze) const;
    static void RemoveWall(MazeGeneratorCell& a, MazeGeneratorCell& b);
    // Opens the maze where its edge is farthest from the first cell.
    GridPoint PlaceMazeExit(Maze& maze) const;
};

}  // namespace game
