// The endless office with the loot. Its floor, ceiling and hall are in assets/maps.
#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavLimits.h"
#include "modes/party/maze/MazeSpawner.h"
#include "modes/party/maze/MazeWalls.h"
#include "modes/party/repo/RepoModHandler.h"

namespace game::Logic::RepoMazeMod {

namespace {

// Cells where monsters may appear.
constexpr GridPoint guards[] = {{4, 15}, {10, 17}, {16, 16}, {17, 8}, {3, 9}, {12, 11}};

void Build(Scene&) {
    GameObject& root = GameObject::Create("Maze");
    root.GetTransform().SetPosition({0, MazeSpawner::aboveFloor, 0});
    const auto point = [&](const char* name, Vector3 place, float yaw = 0) {
        Transform& made = root.AddChild(name).GetTransform();
        made.SetPose(place, Quaternion::Euler(0, yaw, 0));
        return Ref<Transform>(made);
    };
    auto& limits = root.AddComponent<NavLimits>();
    limits.center = {36, -1, 28};
    limits.size = {80, 6, 96};
    auto& walls = root.AddComponent<MazeWalls>();
    walls.models = {"maze/wallpaper"};
    auto& spawner = root.AddComponent<MazeSpawner>([&](MazeSpawner& maze) {
        maze.walls = walls;
        maze.mazeSize = {20, 20};
        maze.amountOfEmpties = 4;
        maze.possibleEmptiesSizes = {{2, 2}, {2, 3}, {3, 3}, {4, 4}};
        for (GameObject* loot : Resources().LoadAll<GameObject>("PrefabsForLoad/RepoItems"))
            maze.holders.emplace_back(loot);
        maze.holders.push_back(maze.holders.front());  // MazeSpawner never uses the last one
        maze.amountOfHolders = 120;
        maze.holdersParent = GameObject::Create("Loot").GetTransform();
        maze.monsterPrefab = Resources().Load<GameObject>("Prefabs/MazeMap/Kinger");
        maze.amountOfMonsters = 3;
        for (const GridPoint& cell : guards)
            maze._monstersSpawnPoints.push_back(
                point("Monster", {MazeSpawner::cellSize * float(cell.x), 0.1f, MazeSpawner::cellSize * float(cell.y)}));
    });
    root.AddComponent<RepoModHandler>([&](RepoModHandler& handler) {
        handler._mazeSpawner = spawner;
        handler._cartSpawnPoint = point("Cart", {26.5f, 0.05f, -9}, 0);
        handler._repoLootStationSpawnPoint = point("Station", {15.4f, 0, -10}, 270);
    });
}

const SceneBuilder builder("Backfloors", 700, "Loot Maze", Build);

}  // namespace

}  // namespace game::Logic::RepoMazeMod
