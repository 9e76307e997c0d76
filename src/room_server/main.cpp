#include <pthread.h>

#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstring>

#include "engine/base/Log.h"
#include "room_server/RoomServer.h"

namespace {

constexpr const char* usage =
    "room_server [options]\n"
    "  --address ADDRESS         listen on this address only\n"
    "  --port PORT               port of the lobby, 27400 by default; the rooms take the next ones, one a thread\n"
    "  --threads COUNT           threads for rooms, one a core by default\n"
    "  --region NAME             the region that this server is for\n"
    "  --other-region NAME=HOST:PORT\n"
    "                            another region that clients are told of; may be given several times\n";

int Number(const char* text, int least, int most) {
    int number = 0;
    const char* end = text + std::strlen(text);
    if (auto [rest, error] = std::from_chars(text, end, number);
        error != std::errc() || rest != end || number < least || number > most)
        throw std::runtime_error(std::string(text) + " is not a number from " + std::to_string(least) + " to " +
                                 std::to_string(most));
    return number;
}

room_server::Settings ReadOptions(int count, char** options) {
    room_server::Settings settings;
    for (int i = 1; i < count; i += 2) {
        const std::string option = options[i];
        if (i + 1 == count) throw std::runtime_error(option + " needs a value");
        const char* value = options[i + 1];
        if (option == "--address") {
            settings.address = value;
        } else if (option == "--port") {
            settings.port = uint16_t(Number(value, 1, 65000));
        } else if (option == "--threads") {
            settings.threads = Number(value, 1, 256);
        } else if (option == "--region") {
            settings.region = value;
        } else if (option == "--other-region") {
            const char* equals = std::strchr(value, '=');
            if (!equals) throw std::runtime_error(std::string(value) + " is not NAME=HOST:PORT");
            settings.otherRegions.push_back({std::string(value, equals), equals + 1, -1});
        } else {
            throw std::runtime_error("there is no option " + option);
        }
    }
    return settings;
}

}  // namespace

int main(int count, char** options) {
    if (count == 2 && std::string_view(options[1]) == "--help") {
        std::fputs(usage, stdout);
        return 0;
    }
    // Every thread leaves the signals to this one, which waits for them.
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGTERM);
    sigaddset(&ends, SIGINT);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    try {
        room_server::RoomServer server(ReadOptions(count, options));
        server.Start();
        engine::Log::Info("room server: ready on port " + std::to_string(server.Port()));
        int signal = 0;
        sigwait(&ends, &signal);
        server.Stop();
        engine::Log::Info("room server: stopped");
    } catch (const std::exception& failure) {
        engine::Log::Error(std::string("room server: ") + failure.what());
        std::fputs(usage, stderr);
        return 1;
    }
    return 0;
}
