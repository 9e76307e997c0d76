#include <algorithm>
#include <filesystem>
#include <vector>

#include "Compare.h"
#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavMesh.h"
#include "engine/nav/NavObstacle.h"
#include "modes/roleplay/quests/CourierQuest.h"
#include "player/LocalPlayer.h"

using namespace game;

// Milliseconds until a courier of the role-play city gets his job when no path leads from him to any customer, against
// the 30 that he may wait. He walks about between four walls that enclose him.
void BenchmarkJobStart() {
    World world;
    World::Scope scope(world);
    Log::PrintFrom(LogKind::Exception);
    world.SetRepeatable(true);
    Files::SetRoot(std::filesystem::temp_directory_path() / "kelvary-benchmark-jobs");
    SetUpCollisionLayers();
    GetScenes().LoadNow("Rp_City");
    GetScenes().LoadNow("MainGameplay", SceneMode::Added);
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) world.Step(1.0 / 60);
    };
    while (!Navigation().IsBuilt()) run(1);
    run(60);
    const Vector3 middle(0, 0, 2);
    LocalPlayer::Instance()->MoveTo(middle + Vector3::Up * 0.3f);
    std::vector<GameObject*> walls;
    for (int side = 0; side < 4; ++side) {
        GameObject& wall = *walls.emplace_back(&GameObject::Create("Wall"));
        const Quaternion turn = Quaternion::Euler(0, 90 * float(side), 0);
        wall.GetTransform().SetPose(middle + turn * Vector3(0, 0.5f, 5), turn);
        wall.AddComponent<NavObstacle>().size = {11, 2, 1};
    }
    run(120);
    if (CourierQuest::CanReachTarget({0, 0, 60})) std::printf("job_start: he gets out\n");
    const auto* data = QuestsConfig::Instance().GetQuestById("CourierQuest");
    const GameObject& job = *Resources().Load<GameObject>("Network/QuestPrefabs/CourierQuest");
    std::vector<double> times(21);
    for (double& time : times) {
        walls[0]->GetTransform().SetPosition(walls[0]->GetTransform().Position() + Vector3::Right * 0.1f);
        run(60);  // the navigation mesh is rebuilt each time
        GameObject& taken = Instantiate(job);
        time = 1e3 * MeasureWork([&] { taken.GetComponent<QuestBase>()->StartQuest(*data); });
        Destroy(taken);
        run(1);
    }
    std::ranges::nth_element(times, times.begin() + 10);
    std::printf("job_start %.2f %.2f %.2f\n", times[10], 30.0, times[10] / 30);
}
