#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/math/Vector.h"
#include "modes/party/maze/Cell.h"
#include "modes/party/maze/MazeGenerator.h"

namespace game {

class MazeWalls;

// Builds a new random maze each time its map is opened, and fills it with objects and monsters. `allCells` holds the
// places for them: the middles of all cells that have a wall.
class MazeSpawner : public Component {
public:
    static constexpr float cellSize = 4;  // metres
    // Height of this object and of the positions in `allCells` above the floor, in metres.
    static constexpr float aboveFloor = 2.5f;

    GridPoint mazeSize{10, 10};  // columns and rows, including the rim; at least 7 columns
    int amountOfEmpties = 0;     // number of rooms without walls
    std::vector<Vector2> possibleEmptiesSizes;
    std::vector<Ref<GameObject>> holders;  // templates of the objects in the maze; the last one is never used
    int amountOfHolders = 0;
    Ref<Transform> holdersParent;
    Ref<GameObject> monsterPrefab;
    int amountOfMonsters = 0;
    std::vector<Ref<Transform>> _monstersSpawnPoints;
    Ref<MazeWalls> walls;  // builds the walls at the start; monsters wait until the navigation mesh contains them

    Maze maze;
    std::vector<MazeGeneratorCell*> cellsInEmpties;
    std::vector<Cell> allCells;
    Event<GameObject&> OnHolderPlaced;

    bool MazeCellsIsReady() const { return cellsAreReady; }
    void SpawnAllMonsters() { StartRoutine(SpawnMonsters(amountOfMonsters)); }
    Routine SpawnMonsters(int amount);
    // A random entry of `allCells`, but never the last one unless it is the only one.
    Cell& GetRandomCell();
    MazeGeneratorCell& GetRandomMazeCell();  // not on the rim
    // True for cells beyond the maze. They are in the list because they hold the walls that close it.
    bool IsOutside(const Cell& cell) const;

    void Wake() override { StartRoutine(Build()); }

private:
    static constexpr int mostDraws = 100;  // attempts to find a free cell; after that the object is left out

    Routine Build();
    void MakeEmpties();
    void PlaceMazeEnter();
    Routine SpawnHolders();

    bool cellsAreReady = false;
};

}  // namespace game
