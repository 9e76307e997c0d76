/*
 * Plays the steal mode with its bots and prints the median of 1,200 frames. Before the timing
 * starts, the world runs until seven bots are there, the spots are filled until the road lists 50
 * figures, and another five seconds of game time pass.
 */
#include <algorithm>
#include <filesystem>
#include <vector>

#include "Compare.h"
#include "boot/Services.h"
#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "modes/party/steal/Brainrot.h"
#include "modes/party/steal/PlayerBot.h"
#include "modes/party/steal/StealModeHandler.h"
#include "modes/party/steal/StealMode_SpotsHandler.h"

using namespace game;

// Microseconds of a frame of the whole game, without drawing, while seven bots buy and steal fifty figures, against the
// 1,500 that it may take.
void BenchmarkStealMode() {
    namespace Steal = Logic::StealMode;
    World world;
    World::Scope scope(world);
    Log::PrintFrom(LogKind::Exception);
    world.SetRepeatable(true);
    // Apart from the directory that the other benchmarks here use, so that their files do not mix.
    Files::SetRoot(std::filesystem::temp_directory_path() / "kelvary-benchmark-steal");
    SetUpCollisionLayers();
    StartServices();
    GetScenes().LoadNow("StealBrainrot");
    GetScenes().LoadNow("MainGameplay", SceneMode::Added);
    const auto* scene = Steal::StealModeHandler::Instance();
    while (scene->Bots().size() < 7) world.Step(1.0 / 60);
    auto& road = scene->BrainrotsSpawner();
    // Counts attempts, not figures: owners 0 to 7 take turns, and a turn without an empty spot or
    // a new figure is passed over.
    for (int i = 0; road.AllBrainrots().size() < 50; ++i) {
        const int owner = i % 8;
        if (auto* spot = Steal::StealMode_SpotsHandler::Instance()->TryGetEmptySpot(owner))
            if (auto* figure = road.SpawnRandomBrainrot(3, false)) figure->SetToSpotInstant(*spot, owner);
    }
    for (int i = 0; i < 300; ++i) world.Step(1.0 / 60);
    std::vector<double> frames(1200);
    for (double& frame : frames) frame = 1e6 * MeasureWork([&] { world.Step(1.0 / 60); });
    // Index 600 of 1,200 is the upper of the two middle values.
    std::ranges::nth_element(frames, frames.begin() + 600);
    std::printf("steal_mode %.2f %.2f %.2f\n", frames[600], 1500.0, frames[600] / 1500);
}
