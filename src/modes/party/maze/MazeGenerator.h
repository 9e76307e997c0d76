#pragma once

#include <vector>

namespace game {

// A cell of the grid from which a maze is made.
struct MazeGeneratorCell {
    int X = 0, Y = 0;  // column and row
    bool WallLeft = true, WallBottom = true;
    bool inEmpty = false;  // belongs to a room without walls, or is the entrance
    bool Visited = false;
    int DistanceFromStart = 0;  // steps from the first cell
};

struct GridPoint {
    int x = 0, y = 0;
};

struct Maze {
    std::vector<std::vector<MazeGeneratorCell>> cells;  // indexed by column, then row
    GridPoint finishPosition;

    int Width() const { return int(cells.size()); }
    int Height() const { return cells.empty() ? 0 : int(cells.front().size()); }
    // True for cells on the edge of the grid, the rim included.
    bool IsPerimeterCell(int column, int row) const {
        return column == 0 || row == 0 || column == Width() - 1 || row == Height() - 1;
    }
};

// Makes a maze with exactly one way between any two cells. The last column and the last row are the rim: they only hold
// the walls that close the maze.
class MazeGenerator {
public:
    int width = 10, height = 10;  // including the rim; at least one of them must be 3 or more

    Maze GenerateMaze() const;
    void RemoveWallsWithBacktracker(Maze& maze) const;
    static void RemoveWall(MazeGeneratorCell& a, MazeGeneratorCell& b);
    // Opens the outer wall at the cell on the edge that is farthest from the first cell.
    GridPoint PlaceMazeExit(Maze& maze) const;
};

}  // namespace game
