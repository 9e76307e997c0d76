#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/math/Vector.h"
#include "modes/party/maze/Cell.h"
#include "modes/party/maze/MazeGenerator.h"

namespace game {

class MazeWalls;

// Lays out another maze each time its map is opened, and peoples it. The wall records in `allCells` are the places
// where things and monsters may go: the middles of all cells that have a wall.
class MazeSpawner : public Component {
public:
    static constexpr float cellSize = 4;       // metres
    static constexpr float aboveFloor = 2.5f;  // metres from the floor up to the spawner and its records

    GridPoint mazeSize{10, 10};  // columns and rows, with the rim; at least 7 columns
    int amountOfEmpties = 0;     // rooms without walls
    std::vector<Vector2> possibleEmptiesSizes;
    std::vector<Ref<GameObject>> holders;  // templates of what stands about; the last one is never drawn
    int amountOfHolders = 0;
    Ref<Transform> holdersParent;
    Ref<GameObject> monsterPrefab;
    int amountOfMonsters = 0;
    std::vector<Ref<Transform>> _monstersSpawnPoints;
    Ref<MazeWalls> walls;  // walls that are built at the start; monsters wait until the navigation mesh knows them

    Maze maze;
    std::vector<MazeGeneratorCell*> cellsInEmpties;
    std::vector<Cell> allCells;
    Event<GameObject&> OnHolderPlaced;

    bool MazeCellsIsReady() const { return cellsAreReady; }
    void SpawnAllMonsters() { StartRoutine(SpawnMonsters(amountOfMonsters)); }
    Routine SpawnMonsters(int amount);
    // Never the last one, unless there is no other.
    Cell& GetRandomCell();
    MazeGeneratorCell& GetRandomMazeCell();  // not on the rim
    // The walls that close the maze have records too, whose places lie beyond them.
    bool IsOutside(const Cell& cell) const;

    void Wake() override { StartRoutine(Build()); }

private:
    static constexpr int mostDraws = 100;  // until something fits; then it is left out

    Routine Build();
    void MakeEmpties();
    void PlaceMazeEnter();
    Routine SpawnHolders();

    bool cellsAreReady = false;
};

}  // namespace game
