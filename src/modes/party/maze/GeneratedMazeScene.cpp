// The hedge maze. Its ground and its gate are in assets/maps.
#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavLimits.h"
#include "modes/party/maze/MazeSpawner.h"
#include "modes/party/maze/MazeWalls.h"

namespace game {

namespace {

// Cells where monsters may appear.
constexpr GridPoint guards[] = {{3, 14}, {9, 16}, {15, 15}, {16, 7}, {2, 8}, {11, 10}, {7, 13}};

void Build(Scene&) {
    constexpr GridPoint size{19, 19};
    GameObject& root = GameObject::Create("Maze");
    root.GetTransform().SetPosition({0, MazeSpawner::aboveFloor, 0});
    auto& limits = root.AddComponent<NavLimits>();
    limits.center = {34, 0, 30};
    limits.size = {78, 12, 88};
    auto& walls = root.AddComponent<MazeWalls>();
    walls.models = {"maze/hedge", "maze/hedge-roses", "maze/hedge-daisies"};
    root.AddComponent<MazeSpawner>([&](MazeSpawner& maze) {
        maze.walls = walls;
        maze.mazeSize = size;
        maze.amountOfEmpties = 4;
        maze.possibleEmptiesSizes = {{2, 2}, {2, 3}, {3, 3}, {4, 4}};
        for (GameObject* holder : Resources().LoadAll<GameObject>("Prefabs/MazeMap/Holders"))
            maze.holders.emplace_back(holder);
        maze.holders.push_back(maze.holders.front());  // MazeSpawner never uses the last one
        maze.amountOfHolders = 26;
        maze.holdersParent = GameObject::Create("Holders").GetTransform();
        maze.monsterPrefab = Resources().Load<GameObject>("Prefabs/MazeMap/Wolfy");
        maze.amountOfMonsters = 4;
        for (const GridPoint& cell : guards) {
            Transform& point = root.AddChild("Monster").GetTransform();
            point.SetPosition({MazeSpawner::cellSize * float(cell.x), 0.1f, MazeSpawner::cellSize * float(cell.y)});
            maze._monstersSpawnPoints.emplace_back(point);
        }
    });
}

const SceneBuilder builder("GeneratedMaze", 700, "Maze", Build);

}  // namespace

}  // namespace game
