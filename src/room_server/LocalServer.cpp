#include "room_server/LocalServer.h"

#include "engine/base/Log.h"
#include "room_server/RoomServer.h"

namespace room_server {

std::string UseLocalServer(const std::vector<std::string>& regions) {
    static std::unique_ptr<RoomServer> server;
    Settings settings;
    if (!server) {
        settings.threads = 1;
        settings.clientsPerThread = 100;
        if (!regions.empty()) settings.region = regions.front();
        for (size_t i = 1; i < regions.size(); ++i) settings.otherRegions.push_back({regions[i], "", -1});
        try {
            auto started = std::make_unique<RoomServer>(settings);
            started->Start();
            server = std::move(started);
        } catch (const std::runtime_error& taken) {
            engine::Log::Info(std::string("a room server runs on this machine already: ") + taken.what());
        }
    }
    return "127.0.0.1:" + std::to_string(settings.port);
}

}  // namespace room_server
