// Plays a game in a room with a friend, who has steps of his own: those of the same name in the folder friends/.
//
//     with_friend DATA build/release/kelvary --data DATA --input meet.txt --map Flatgrass --room green
//
// He comes a little later. His pictures lie beside those of the game.
#include <spawn.h>
#include <sys/wait.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <string>
#include <thread>
#include <vector>

#include "room_server/RoomServer.h"

static pid_t Start(std::vector<std::string> command) {
    std::vector<char*> arguments;
    for (std::string& each : command) arguments.push_back(each.data());
    arguments.push_back(nullptr);
    pid_t game = 0;
    return posix_spawnp(&game, arguments[0], nullptr, nullptr, arguments.data(), environ) == 0 ? game : -1;
}

int main(int count, char** arguments) {
    if (count < 3) {
        std::fprintf(stderr, "Usage: %s DATA COMMAND…\n", arguments[0]);
        return 2;
    }
    room_server::Settings settings;
    settings.address = "127.0.0.1";
    settings.port = 0;
    settings.threads = 1;
    room_server::RoomServer server(settings);
    server.Open();
    server.Start();

    std::vector<std::string> own(arguments + 2, arguments + count);
    own.insert(own.end(), {"--server", "127.0.0.1:" + std::to_string(server.Port())});
    std::vector<std::string> friends = own;
    for (size_t i = 1; i < friends.size(); ++i) {
        if (friends[i - 1] == "--data") friends[i] += "-friend";
        const std::filesystem::path steps = friends[i];
        if (friends[i - 1] == "--input") friends[i] = steps.parent_path() / "friends" / steps.filename();
    }
    bool failed = false;
    for (const auto& command : {own, friends}) {
        if (Start(command) < 0) return 1;
        std::this_thread::sleep_for(std::chrono::seconds(2));
    }
    for (int result = 0; waitpid(-1, &result, 0) > 0;) failed |= result != 0;
    return failed ? 1 : 0;
}
