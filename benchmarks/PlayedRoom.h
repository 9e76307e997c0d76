#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Compare.h"
#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetCore.h"
#include "room_server/RoomServer.h"

// Players of one room in one process, each with a whole game of its own.
class PlayedRoom {
public:
    PlayedRoom(int players, const std::function<void()>& makeMap) {
        server.Open();
        for (int i = 0; i < players; ++i) {
            worlds.push_back(std::make_unique<engine::World>());
            engine::World::Scope scope(*worlds.back());
            engine::Log::PrintFrom(engine::LogKind::Exception);
            worlds.back()->SetRepeatable(true);
            engine::Files::SetRoot(std::filesystem::temp_directory_path() / ("kelvary-benchmark-" + std::to_string(i)));
            game::SetUpCollisionLayers();
            using game::TarnwickOnline::NetCore;
            NetCore::ChangeGameType(NetCore::GameStatusType::Online);
            engine::GameObject::Create("NetCore").AddComponent<NetCore>();
            makeMap();
            engine::RealtimeSettings& settings = engine::Realtime().settings;
            settings.server = "127.0.0.1:" + std::to_string(server.Port());
            settings.appId = "benchmark";
            settings.userId = std::to_string(i);
            engine::Realtime().Connect();
            Wait([] { return engine::Realtime().IsOnMaster(); });
            if (i == 0)
                engine::Realtime().CreateRoom({.name = "room"});
            else
                engine::Realtime().JoinRoom("room");
            Wait([] { return engine::Realtime().InRoom(); });
            engine::GetScenes().LoadNow("MainGameplay_Online", engine::SceneMode::Added);
        }
    }

    // Steps every device by a frame. Returns the seconds of work of each one.
    std::vector<double> Step() {
        time += 1.0 / 60;
        std::vector<double> work;
        for (auto& world : worlds) work.push_back(MeasureWork([&] { world->Step(1.0 / 60); }));
        server.Step();
        return work;
    }

    std::vector<std::unique_ptr<engine::World>> worlds;

private:
    static room_server::Settings ForOneProcess(const double& time) {
        room_server::Settings settings;
        settings.address = "127.0.0.1";
        settings.port = 0;
        settings.threads = 1;
        settings.clock = [&time] { return time; };
        return settings;
    }
    void Wait(const std::function<bool()>& condition) {
        while (!condition()) Step();
    }

    double time = 0;
    room_server::RoomServer server{ForOneProcess(time)};
};
