#include "modes/party/maze/MazeSpawner.h"

#include <algorithm>

#include "actors/ActorsController.h"
#include "catalogue/GameObjectManager.h"
#include "engine/base/RandomSource.h"
#include "engine/nav/NavMesh.h"
#include "modes/party/maze/MazeWalls.h"

namespace game {

Routine MazeSpawner::Build() {
    MazeGenerator generator;
    generator.width = mazeSize.x;
    generator.height = mazeSize.y;
    maze = generator.GenerateMaze();
    for (int i = 0; i < amountOfEmpties; ++i) MakeEmpties();
    PlaceMazeEnter();
    if (walls) walls->Build(maze);

    for (const auto& column : maze.cells)
        for (const MazeGeneratorCell& field : column) {
            if (field.inEmpty || (!field.WallLeft && !field.WallBottom)) continue;
            Cell cell;
            cell.position = {cellSize * float(field.X), transform.Position().y, cellSize * float(field.Y)};
            cell.instanceID = int(allCells.size());
            cell.inEmpty = field.inEmpty;
            cell.isRim = field.X >= mazeSize.x - 1;
            allCells.push_back(cell);
            if (allCells.size() % 5 == 0) co_await EndOfFrame();
        }
    cellsAreReady = true;
    StartRoutine(SpawnHolders());
    SpawnAllMonsters();
}

void MazeSpawner::MakeEmpties() {
    Vector2 size = possibleEmptiesSizes[size_t(Random().Range(0, int(possibleEmptiesSizes.size()) - 1))];
    if (size.x != size.y && Random().Range(0, 101) >= 51) std::swap(size.x, size.y);
    MazeGeneratorCell* origin = &GetRandomMazeCell();
    for (int draws = 1; std::ranges::find(cellsInEmpties, origin) != cellsInEmpties.end(); ++draws) {
        if (draws == mostDraws) return;
        origin = &GetRandomMazeCell();
    }
    for (int y = origin->Y; float(y) < float(origin->Y) + size.y && y < maze.Height() - 1; ++y)
        for (int x = origin->X; float(x) < float(origin->X) + size.x && x < maze.Width() - 1; ++x) {
            if (maze.IsPerimeterCell(x, y)) continue;
            MazeGeneratorCell& cell = maze.cells[size_t(x)][size_t(y)];
            cell.WallLeft = cell.WallBottom = false;
            cell.inEmpty = true;
            cellsInEmpties.push_back(&cell);
        }
}

void MazeSpawner::PlaceMazeEnter() {
    MazeGeneratorCell& entrance = maze.cells[6][0];
    entrance.WallLeft = entrance.WallBottom = false;
    entrance.inEmpty = true;
}

Cell& MazeSpawner::GetRandomCell() { return allCells[size_t(Random().Range(0, int(allCells.size()) - 1))]; }

bool MazeSpawner::IsOutside(const Cell& cell) const {
    return cell.isRim || cell.position.z >= cellSize * float(mazeSize.y - 1);
}

MazeGeneratorCell& MazeSpawner::GetRandomMazeCell() {
    const int x = Random().Range(0, maze.Width() - 1), y = Random().Range(0, maze.Height() - 1);
    return maze.cells[size_t(x)][size_t(y)];
}

Routine MazeSpawner::SpawnHolders() {
    for (int i = 0; i < amountOfHolders; ++i) {
        Cell* cell = &GetRandomCell();
        for (int draws = 1; draws < mostDraws && (cell->holdder || IsOutside(*cell)); ++draws) cell = &GetRandomCell();
        if (cell->holdder || IsOutside(*cell)) continue;
        const Ref<GameObject>& holder = holders[size_t(Random().Range(0, int(holders.size()) - 1))];
        GameObject& made = Instantiate(*holder, cell->position + Vector3::Down * aboveFloor, Quaternion::Identity,
                                       holdersParent.Get());
        cell->holdder = true;
        OnHolderPlaced(made);
        co_await EndOfFrame();
    }
}

Routine MazeSpawner::SpawnMonsters(int amount) {
    while (!GameObjectManager::Instance()) co_await NextFrame();
    while (!ActorsController::Instance()) co_await NextFrame();
    while (walls && !Navigation().IsBuilt()) co_await NextFrame();
    std::vector<int> used;
    for (int i = 0; i < amount; ++i) {
        const auto draw = [this] { return Random().Range(0, int(_monstersSpawnPoints.size())); };
        int index = draw();
        for (int draws = 1; draws < 26 && std::ranges::find(used, index) != used.end(); ++draws) index = draw();
        used.push_back(index);
        const Transform& point = *_monstersSpawnPoints[size_t(index)];
        GameObjectManager::Instance()->SpawnNewObject(monsterPrefab, point.Position(), point.Rotation(), false, false);
        co_await EndOfFrame();
    }
}

}  // namespace game
