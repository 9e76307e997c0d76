/*
 * Checks the generated maze first as a grid of cells and then as a place where monsters walk, see,
 * hunt, sleep and come again. The grid test runs the spawner by itself with known seeds and floods
 * the result from the entrance. The monster tests open the real map and wait for its four
 * monsters; many then leave one of them in front of the gate, looking along +z. Where the player
 * is put, or what state he is in, decides what the monster should notice, and `isActive` shows it
 * after some time has run.
 */
#include <gtest/gtest.h>

#include <map>
#include <queue>
#include <set>

#include "boot/Services.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "content/SaveObject.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/RandomSource.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/world/OpenMap.h"
#include "modes/party/maze/MazeMonster.h"
#include "modes/party/maze/MazeSpawner.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/RespawnButton.h"
#include "player/ShootButton.h"
#include "player/ViewController.h"
#include "support/TestWorld.h"
#include "vehicles/IVehicle.h"

namespace game {
namespace {

// How many cells can be walked to from the entrance, without leaving the grid.
int CountReachable(const Maze& maze) {
    // The entrance is column 6 of row 0, so the grid must be at least 7 wide. A cell joins the
    // queue only when it is new to `seen`, which ends the search even if the maze has loops.
    std::set<std::pair<int, int>> seen{{6, 0}};
    std::queue<std::pair<int, int>> open({{6, 0}});
    const auto cell = [&](int x, int y) -> const MazeGeneratorCell& { return maze.cells[size_t(x)][size_t(y)]; };
    const auto go = [&](int x, int y) {
        if (seen.emplace(x, y).second) open.emplace(x, y);
    };
    while (!open.empty()) {
        const auto [x, y] = open.front();
        open.pop();
        // A cell knows just its left and its bottom wall. The way to the right or up is therefore
        // barred by a wall of the neighbour, and the bound is tested first because that neighbour
        // is read.
        if (x > 0 && !cell(x, y).WallLeft) go(x - 1, y);
        if (y > 0 && !cell(x, y).WallBottom) go(x, y - 1);
        if (x + 1 < maze.Width() && !cell(x + 1, y).WallLeft) go(x + 1, y);
        if (y + 1 < maze.Height() && !cell(x, y + 1).WallBottom) go(x, y + 1);
    }
    return int(seen.size());
}

MazeSpawner& MakeSpawner(GridPoint size, int rooms) {
    GameObject& root = GameObject::Create("Maze");
    root.GetTransform().SetPosition({100, 2.5f, 0});
    return root.AddComponent<MazeSpawner>([&](MazeSpawner& maze) {
        maze.mazeSize = size;
        maze.amountOfEmpties = rooms;
        maze.possibleEmptiesSizes = {{2, 3}, {3.5f, 2}, {4, 4}};
    });
}

TEST(MazeSpawner, LaysOutAnotherMazeEachTimeAndAllOfItCanBeReached) {
    std::set<std::string> layouts;
    for (const auto& [size, rooms] : {std::pair{GridPoint{10, 10}, 0}, {GridPoint{19, 19}, 4}, {GridPoint{8, 14}, 60}})
        for (uint64_t seed = 1; seed <= 20; ++seed) {
            TestWorld world;
            // The seed has to be set before the spawner exists, so that the maze is drawn from it.
            // Three shapes with 20 seeds each give the 60 different layouts expected at the end.
            Random().SetSeed(seed);
            MazeSpawner& spawner = MakeSpawner(size, rooms);
            EXPECT_FALSE(spawner.MazeCellsIsReady());
            ASSERT_TRUE(world.RunUntil([&] { return spawner.MazeCellsIsReady(); }));
            // The cells of the rim lie outside the maze: it is closed if none of them can be reached.
            EXPECT_EQ(CountReachable(spawner.maze), (size.x - 1) * (size.y - 1)) << size.x << " seed " << seed;
            std::string layout;
            size_t walled = 0;
            for (const auto& column : spawner.maze.cells)
                for (const MazeGeneratorCell& cell : column) {
                    // One digit for each cell: 1 for a left wall, 2 for a bottom wall, 3 for both.
                    // Cells with at least one wall are counted because just these have an entry in
                    // `allCells`.
                    layout += char('0' + cell.WallLeft + 2 * cell.WallBottom);
                    walled += cell.WallLeft || cell.WallBottom;
                }
            layouts.insert(layout);
            EXPECT_EQ(spawner.allCells.size(), walled);
            for (const Cell& cell : spawner.allCells) {
                // Cells are 4 units apart, so column 6 lies at x = 24, and in a grid 10 wide the
                // rim is at x = 36. The height is the spawner's 2.5, but its x of 100 is not part
                // of these positions.
                EXPECT_FALSE(cell.position == Vector3(24, 2.5f, 0)) << "the entrance";
                EXPECT_EQ(cell.isRim, cell.position.x == 4 * float(size.x - 1));
                EXPECT_EQ(cell.position.y, 2.5f);
            }
            // The last cell must never be drawn. Chance could hide a wrong range in a single draw,
            // hence 300 of them in each maze.
            for (int i = 0; i < 300; ++i)
                EXPECT_NE(spawner.GetRandomCell().instanceID, int(spawner.allCells.size()) - 1);
        }
    EXPECT_EQ(layouts.size(), 60u);
}

// The game's own hedge maze and player, who stands in front of the gate.
class HedgeMaze : public TestWorld {
public:
    HedgeMaze() {
        SetUpCollisionLayers();
        StartServices();
        OpenMap("GeneratedMaze");
        // The monsters appear some time after the map is open, so this waits for all four, up to
        // 60 seconds.
        EXPECT_TRUE(RunUntil([&] { return Monsters().size() == 4; }, 60));
        RunSeconds(2.2);  // for this long the player is held where he begins
    }
    static std::vector<MazeMonster*> Monsters() { return FindComponents<MazeMonster>(); }
    static Ombrevo::Kestrune::Character& Player() { return *Ombrevo::Kestrune::Character::Instance(); }
    // Leaves one monster, on the empty square in front of the gate.
    static MazeMonster& Keep() {
        const auto monsters = Monsters();
        // The others are switched off and not killed, because a death brings another monster.
        for (size_t i = 1; i < monsters.size(); ++i) monsters[i]->gameObject.SetActive(false);
        monsters[0]->meshAgent->Warp({24, 0, -20});
        // The path to its post is dropped, so that the monster stays on this square and does not
        // walk out of the scene that the test sets up.
        monsters[0]->meshAgent->ResetPath();
        monsters[0]->transform.SetRotation(Quaternion::Identity);
        return *monsters[0];
    }
};

TEST(MazeMonster, WalksRoundWallsToItsPostAndWatchesThere) {
    HedgeMaze world;
    std::map<MazeMonster*, Vector3> began;
    for (MazeMonster* monster : world.Monsters()) {
        began[monster] = monster->transform.Position();
        EXPECT_TRUE(monster->meshAgent->Enabled());
        EXPECT_FALSE(monster->GetComponent<SaveObject>()) << "a saved map would bring it twice";
        EXPECT_TRUE(monster->Name().starts_with("MazeMonster_")) << monster->Name();
    }
    bool arrived = world.RunUntil(
        [&] {
            for (auto& [monster, place] : began) {
                // A monster that stands inside a wall has gone through it.
                for (Collider* near : Physics().OverlapSphere(monster->transform.Position() + Vector3::Up, 0.1f))
                    EXPECT_NE(near->Tag(), "WallCell");
                // Half a unit from the post counts as arrived. The walls are checked again each
                // time this condition is asked, so the whole walk is watched and not just its end.
                if (monster->meshAgent->RemainingDistance() > 0.5f) return false;
            }
            return true;
        },
        90);
    EXPECT_TRUE(arrived);
    for (auto& [monster, place] : began) {
        // A monster that never set off could also have nothing left to walk, so each must be more
        // than 3 units from where it began.
        EXPECT_GT(Vector3::Distance(monster->transform.Position(), place), 3) << monster->Name();
        EXPECT_FALSE(monster->isActive);
    }
}

TEST(MazeMonster, HuntsWhomItSeesAndIsHeard) {
    struct Case {
        const char* what;
        Vector3 player;
        bool wall, films, seen;
    };
    // The monster stands at z = -20. The first place is 10 units in front of it, the second 10
    // behind it, the third 26.5 away. The wall at z = -15 is halfway to the player and covers x
    // from 20 to 28, so it cuts the straight line between them.
    for (const Case& each : {Case{"before it", {24, 0.1f, -10}, false, false, true},
                             Case{"behind it", {24, 0.1f, -30}, false, false, false},
                             Case{"far away", {24, 0.1f, -46.5f}, false, false, false},
                             Case{"behind a wall", {24, 0.1f, -10}, true, false, false},
                             Case{"films", {24, 0.1f, -10}, false, true, false}}) {
        HedgeMaze world;
        if (each.wall) {
            GameObject& wall = GameObject::Create("Wall");
            wall.GetTransform().SetPosition({24, 2, -15});
            wall.AddComponent<BoxCollider>().SetSize({8, 4, 0.3f});
        }
        world.Player().freeCamMode = each.films;
        world.Player().SetPosition(each.player);
        MazeMonster& monster = world.Keep();
        EXPECT_FALSE(monster.audioSource->IsPlaying());
        world.RunSeconds(0.5);
        EXPECT_EQ(monster.isActive, each.seen) << each.what;
        EXPECT_EQ(monster.audioSource->IsPlaying(), each.seen) << each.what;
        if (!each.seen) continue;
        // Measured when the monster has already noticed him. In the second that follows it must
        // come nearer by more than 1 unit, so being awake without moving is not enough.
        const float distance = Vector3::Distance(monster.transform.Position(), each.player);
        world.RunSeconds(1);
        EXPECT_LT(Vector3::Distance(monster.transform.Position(), each.player), distance - 1);
    }
}

TEST(MazeMonster, SeesTheVehicleOfThePlayerAndNotThePlaceWhereHeGotIn) {
    HedgeMaze world;
    const Vector3 door{30, 0.1f, -20};
    world.Player().SetPosition(door);
    GameObjectManager& registry = *GameObjectManager::Instance();
    const Task<GameObject*> original = registry.ConvertEnumToPrefab(GameObjectType::WhiteCar);
    // The prefab is delivered by a task that needs time to run, and its result is read only when
    // it is done.
    ASSERT_TRUE(world.RunUntil([&] { return original.IsDone(); }));
    const Task<GameObject*> car =
        registry.SpawnNewObject(Ref(original.Result()), {10, 0.3f, -20}, Quaternion::Identity, false, false);
    world.RunSeconds(1);
    ViewController::Instance()->ActivateCar(*car.Result()->GetComponent<IVehicle>());
    MazeMonster& monster = world.Keep();
    // First the monster stands at x = 30: the door is 10 units ahead, the car about 22 away and
    // well to the side. Then it stands at x = 10 with the car 10 units ahead. It must notice
    // nobody the first time and the player the second time.
    for (const bool atCar : {false, true}) {
        monster.meshAgent->Warp({atCar ? 10.0f : door.x, 0, -30});
        monster.transform.SetRotation(Quaternion::Identity);
        world.RunSeconds(0.5);
        EXPECT_EQ(monster.isActive, atCar);
    }
}

TEST(MazeMonster, NoticesNobodyWhileItIsFrozen) {
    HedgeMaze world;
    world.Player().SetPosition({24, 0.1f, -30});  // behind the monster
    MazeMonster& monster = world.Keep();
    monster.FreezeIce();
    world.RunSeconds(1);
    // Now he is 6 units in front of it, in plain view. The frozen monster must still ignore him
    // for a whole second and find him within 4 seconds of being freed.
    world.Player().SetPosition({24, 0.1f, -14});
    world.RunSeconds(1);
    EXPECT_FALSE(monster.isActive);
    monster.UnFreeze();
    EXPECT_TRUE(world.RunUntil([&] { return monster.isActive; }, 4));
}

TEST(MazeMonster, WatchesAgainOnceItWasPutDown) {
    HedgeMaze world;
    world.Player().SetPosition({24, 0.1f, -30});  // behind the monster
    MazeMonster& monster = world.Keep();
    world.RunSeconds(0.5);
    ASSERT_TRUE(monster.interactableGravyObject->Grab(true));
    world.RunSeconds(1);
    monster.interactableGravyObject->Throw();
    world.RunSeconds(4);
    ASSERT_FALSE(monster.isActive);
    // Where it lands and which way it then faces is not known beforehand. The player is therefore
    // put 6 units along its own view, with the slope taken out so that he is at its height.
    world.Player().SetPosition(monster.transform.Position() + monster.transform.Forward().WithY(0).Normalized() * 6);
    EXPECT_TRUE(world.RunUntil([&] { return monster.isActive; }, 2));
}

TEST(MazeMonster, AnotherOneComesForEachThatDies) {
    HedgeMaze world;
    MazeMonster& first = *world.Monsters()[0];
    first.Die();
    world.RunSeconds(1);
    // The dead one is still counted: 4 and the new one make 5. Its return brings nobody, but when
    // the same monster dies again one more comes, which makes 6.
    EXPECT_EQ(world.Monsters().size(), 5u);
    EXPECT_FALSE(first.audioSource->IsPlaying());
    first.ToolGunResurrect();
    ASSERT_TRUE(world.RunUntil([&] { return !first.dead; }));
    world.RunSeconds(1);
    EXPECT_EQ(world.Monsters().size(), 5u);
    first.Die();
    world.RunSeconds(1);
    EXPECT_EQ(world.Monsters().size(), 6u);
}

TEST(MazeMonster, SleepsUntilThePlayerWhoGoesOnShoots) {
    HedgeMaze world;
    world.Player().SetPosition({24, 0.1f, -15});
    MazeMonster& monster = world.Keep();
    ASSERT_TRUE(world.RunUntil([&] { return monster.isActive; }, 2));
    world.Player().characterHealth->TakeDamage(1000);
    world.RunSeconds(0.5);
    // Going on this way keeps the monster in the map but puts it to sleep, and 3 seconds near it
    // do not wake it. The call on the shoot button does.
    FindComponent<ContinueWithBazookaButton>(true)->Respawn();
    world.RunSeconds(3);
    EXPECT_FALSE(monster.isActive);
    ShootButton::Instance()->ActivateEnemies();
    world.RunSeconds(0.5);
    EXPECT_TRUE(monster.isActive);
}

TEST(MazeMonster, AllComeAnewWithThePlayer) {
    HedgeMaze world;
    // A Ref turns false when its object is destroyed. This tells new monsters from old ones that
    // were kept, which the count of 4 alone could not do.
    const Ref<MazeMonster> before(*world.Monsters()[0]);
    FindComponent<RespawnButton>(true)->Respawn();
    world.RunSeconds(2);
    EXPECT_FALSE(before);
    EXPECT_EQ(world.Monsters().size(), 4u);
}

}  // namespace
}  // namespace game
