#include <algorithm>
#include <cmath>
#include <filesystem>
#include <memory>

#include "Compare.h"
#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "engine/input/Input.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ui/Pointer.h"
#include "online/play/Map.h"
#include "online/play/SpawnArea.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "player/ShootButton.h"
#include "room_server/RoomServer.h"

using namespace game;

namespace {

constexpr int playerCount = 20;

// All of them in one room on level ground, each with a whole game. They run in circles and shoot all the time.
class Melee {
public:
    Melee() {
        server.Open();
        for (int i = 0; i < playerCount; ++i) {
            worlds.push_back(std::make_unique<World>());
            World::Scope scope(*worlds.back());
            Log::PrintFrom(LogKind::Exception);
            worlds.back()->SetRepeatable(true);
            Files::SetRoot(std::filesystem::temp_directory_path() / ("kelvary-benchmark-" + std::to_string(i)));
            MakeMap();
            RealtimeSettings& settings = Realtime().settings;
            settings.server = "127.0.0.1:" + std::to_string(server.Port());
            settings.appId = "benchmark";
            settings.userId = std::to_string(i);
            Realtime().Connect();
            Wait([] { return Realtime().IsOnMaster(); });
            if (i == 0)
                Realtime().CreateRoom({.name = "melee"});
            else
                Realtime().JoinRoom("melee");
            Wait([] { return Realtime().InRoom(); });
            GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
        }
        for (int i = 0; i < 120; ++i) Step();
        for (int i = 0; i < playerCount; ++i) {
            World::Scope scope(*worlds[size_t(i)]);
            if (NetPlayer* player = NetPlayer::Instance()) player->ChangeWeapon(i % 2);
            Input().Press(i % 3 ? Key::W : Key::D);
            Pointer finger;
            if (ShootButton* fire = ShootButton::Instance()) fire->OnPointerDown(finger);
        }
        for (int i = 0; i < 60; ++i) Step();
    }

    // Microseconds that half of the frames of the first player take.
    double Run() {
        std::vector<double> frames;
        for (int i = 0; i < 600; ++i) frames.push_back(1e6 * Step());
        std::ranges::nth_element(frames, frames.begin() + 300);
        return frames[300];
    }

private:
    static room_server::Settings ForOneProcess(const double& time) {
        room_server::Settings settings;
        settings.address = "127.0.0.1";
        settings.port = 0;
        settings.threads = 1;
        settings.clock = [&time] { return time; };
        return settings;
    }

    static void MakeMap() {
        SetUpCollisionLayers();
        TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
        GameObject::Create("NetCore").AddComponent<TarnwickOnline::NetCore>();
        GameObject& ground = GameObject::Create("Ground");
        ground.GetTransform().SetPosition({0, -0.5f, 0});
        ground.AddComponent<BoxCollider>().SetSize({4000, 1, 4000});
        GameObject& map = GameObject::Create("Map");
        auto& area = map.AddComponent<TarnwickOnline::SpawnArea>();
        area.bounds = {{0, 0.5f, 0}, {20, 0, 20}};
        map.AddComponent<TarnwickOnline::Map>().Spawner = area;
    }

    // Seconds of work of the first player's device.
    double Step() {
        time += 1.0 / 60;
        double first = 0;
        for (auto& world : worlds) {
            const double work = MeasureWork([&] { world->Step(1.0 / 60); });
            if (world == worlds.front()) first = work;
        }
        server.Step();
        return first;
    }
    void Wait(const std::function<bool()>& condition) {
        while (!condition()) Step();
    }

    double time = 0;
    room_server::RoomServer server{ForOneProcess(time)};
    std::vector<std::unique_ptr<World>> worlds;
};

}  // namespace

// A frame of a game in which 20 players run and shoot, against the 2 ms that it may take.
void BenchmarkPlayers() {
    Melee melee;
    const double frame = melee.Run();
    std::printf("players_20 %.2f %.2f %.2f\n", frame, 2000.0, frame / 2000);
}
