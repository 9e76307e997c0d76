#include <algorithm>
#include <filesystem>
#include <memory>

#include "Compare.h"
#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "catalogue/Catalogue.h"
#include "catalogue/GameObjectManager.h"
#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/data/Files.h"
#include "engine/nav/NavMesh.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetCore.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "room_server/RoomServer.h"

using namespace game;

namespace {

constexpr int thingCount = 300, fighterCount = 100;

struct Placed {
    GameObjectType type;
    Pose pose;
};

// Props in rows, and in front of them two sides of fighters that face each other.
std::vector<Placed> Everything() {
    using enum GameObjectType;
    constexpr GameObjectType things[] = {Fridge, SofaGreen, Dumptser, Barrel};
    constexpr GameObjectType allies[] = {CameraMan, SpeakerMan, TvMan}, enemies[] = {ToiletSoldier, Sonic, HuggyWaggy};
    std::vector<Placed> all;
    for (int i = 0; i < thingCount; ++i)
        all.push_back({things[i % 4], {{float(i % 20) * 3 - 30, 0, float(i / 20) * 3 + 20}, {}}});
    for (int i = 0; i < fighterCount; ++i) {
        const bool ally = i % 2;
        const GameObjectType type = ally ? allies[i / 2 % 3] : enemies[i / 2 % 3];
        const Vector3 place(float(i / 2 % 25) * 2 - 24, 0, (ally ? 1.0f : -1.0f) * (4 + float(i / 50) * 2));
        all.push_back({type, {place, Quaternion::Euler(0, ally ? 180.0f : 0.0f, 0)}});
    }
    return all;
}

// A device with the open grass map, for a player alone or in a room.
class Device : public World {
public:
    explicit Device(const char* name) {
        Scope scope(*this);
        Log::PrintFrom(LogKind::Exception);
        SetRepeatable(true);
        Files::SetRoot(std::filesystem::temp_directory_path() / (std::string("kelvary-benchmark-") + name));
        SetUpCollisionLayers();
        GetScenes().LoadNow("Flatgrass");
        GameObject::Create("ActorsController").AddComponent<ActorsController>().enemiesTypes = EnemiesTypes::Standard();
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        while (!Navigation().IsBuilt()) Step(1.0 / 60);
    }
    // Starts the fight. All fighters are immortal, so that their number stays the same.
    int WakeFighters() {
        Scope scope(*this);
        const auto fighters = FindComponents<CombatActorBase>();
        for (CombatActorBase* fighter : fighters) {
            fighter->Immortal();
            fighter->Activate();
        }
        return int(fighters.size());
    }
};

double Median(std::vector<double> times) {
    std::ranges::nth_element(times, times.begin() + times.size() / 2);
    return 1e6 * times[times.size() / 2];
}

constexpr int frames = 900;

// Median frame of a player who is alone with everything. A second device plays in turn with it, as guest and host also
// drive each other's data out of the processor's cache.
double Alone() {
    Device devices[] = {Device("alone"), Device("beside")};
    for (Device& device : devices) {
        World::Scope scope(device);
        for (const Placed& each : Everything()) {
            GameObjectManager& registry = *GameObjectManager::Instance();
            const auto template_ = registry.ConvertEnumToPrefab(each.type);
            while (!template_.IsDone()) device.Step(1.0 / 60);
            Instantiate(*template_.Result(), nullptr, &each.pose);
        }
        for (int i = 0; i < 120; ++i) device.Step(1.0 / 60);
        device.WakeFighters();
    }
    std::vector<double> times;
    for (int i = 0; i < frames; ++i) {
        times.push_back(MeasureWork([&] { devices[0].Step(1.0 / 60); }));
        devices[1].Step(1.0 / 60);
    }
    return Median(times);
}

// A room whose host has placed everything, and a guest who looks on.
class Visit {
public:
    struct Frames {
        double guest, host;  // microseconds
    };
    Frames Run() {
        server.Open();
        Enter(host, "host");
        Enter(guest, "guest");
        {
            World::Scope scope(host);
            for (const Placed& each : Everything()) {
                GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(each.type, each.pose.position,
                                                                               each.pose.rotation, false, false, "");
                Step();
            }
        }
        const auto there = [this] {
            World::Scope scope(guest);
            int count = 0;
            for (const auto* shell : FindComponents<RealtimeAssetBundleHandler>()) count += bool(shell->ChildObject());
            return count >= thingCount + fighterCount;
        };
        Wait(there);
        for (int i = 0; i < 120; ++i) Step();
        host.WakeFighters();
        guest.WakeFighters();
        std::vector<double> guests, hosts;
        for (int i = 0; i < frames; ++i) {
            const auto [guest, host] = Step();
            guests.push_back(guest);
            hosts.push_back(host);
        }
        return {Median(guests), Median(hosts)};
    }

private:
    room_server::Settings ForOneProcess() {
        room_server::Settings settings;
        settings.address = "127.0.0.1";
        settings.port = 0;
        settings.threads = 1;
        settings.clock = [this] { return time; };
        return settings;
    }
    void Enter(World& device, const char* name) {
        World::Scope scope(device);
        TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
        GameObject::Create("NetCore").AddComponent<TarnwickOnline::NetCore>();
        Realtime().settings.server = "127.0.0.1:" + std::to_string(server.Port());
        Realtime().settings.appId = "benchmark";
        Realtime().settings.userId = name;
        Realtime().Connect();
        Wait([] { return Realtime().IsOnMaster(); });
        if (&device == &host)
            Realtime().CreateRoom({.name = "visit"});
        else
            Realtime().JoinRoom("visit");
        Wait([] { return Realtime().InRoom(); });
    }
    // Steps both devices by a frame. Returns the seconds of work of each one.
    Frames Step() {
        time += 1.0 / 60;
        const double hosts = MeasureWork([&] { host.Step(1.0 / 60); });
        const double guests = MeasureWork([&] { guest.Step(1.0 / 60); });
        server.Step();
        return {guests, hosts};
    }
    void Wait(const std::function<bool()>& condition) {
        while (!condition()) Step();
    }

    double time = 0;
    room_server::RoomServer server{ForOneProcess()};
    Device host{"host"}, guest{"guest"};
};

}  // namespace

// Frames of a guest who looks on at 300 things and 100 fighters, and of the room's host, against those of a player who
// has the same alone.
void BenchmarkRoomGuest() {
    const auto [guest, host] = Visit().Run();
    const double alone = Alone();
    std::printf("room_guest %.2f %.2f %.2f\n", guest, alone, guest / alone);
    std::printf("room_host %.2f %.2f %.2f\n", host, alone, host / alone);
}
