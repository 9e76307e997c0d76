#include <algorithm>
#include <filesystem>
#include <vector>

#include "Compare.h"
#include "boot/Services.h"
#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "modes/party/maze/MazeMonster.h"
#include "modes/party/repo/MazeItem.h"

using namespace game;

// Measures how many microseconds 120 pieces of loot at rest add to a frame of the loot maze, without drawing. The limit
// is 500.
void BenchmarkLoot() {
    World world;
    World::Scope scope(world);
    Log::PrintFrom(LogKind::Exception);
    world.SetRepeatable(true);
    Files::SetRoot(std::filesystem::temp_directory_path() / "kelvary-benchmark-loot");
    SetUpCollisionLayers();
    StartServices();
    GetScenes().LoadNow("Backfloors");
    GetScenes().LoadNow("MainGameplay", SceneMode::Added);
    const auto step = [&] { world.Step(1.0 / 60); };
    const auto median = [&] {
        std::vector<double> frames(900);
        for (double& frame : frames) frame = 1e6 * MeasureWork(step);
        std::ranges::nth_element(frames, frames.begin() + 450);
        return frames[450];
    };
    for (int i = 0; i < 1200; ++i) step();
    for (MazeMonster* monster : FindComponents<MazeMonster>()) monster->gameObject.SetActive(false);
    const double with = median();
    for (auto* item : FindComponents<Logic::RepoMazeMod::MazeItem>()) item->RemoveInstant();
    for (int i = 0; i < 60; ++i) step();
    const double loot = with - median();
    std::printf("loot_120 %.2f %.2f %.2f\n", loot, 500.0, loot / 500);
}
