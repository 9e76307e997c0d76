#include <malloc.h>
#include <poll.h>
#include <pthread.h>
#include <sys/signalfd.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <optional>

#include "engine/base/Log.h"
#include "room_server/Doorbell.h"
#include "room_server/RoomServer.h"

namespace {

constexpr const char* usage =
    "room_server [options]\n"
    "  --address ADDRESS         listen on this address only\n"
    "  --port PORT               port of the lobby, 27400 by default; the rooms take the next ones, one a thread\n"
    "  --threads COUNT           threads for rooms, one a core by default\n"
    "  --region NAME             the region that this server is for; without it, all, and the games of this house\n"
    "                            find it by themselves\n"
    "  --other-region NAME=HOST:PORT\n"
    "                            another region that clients are told of; may be given several times\n"
    "  --for-house               as games start it: on other ports if these are taken, and it ends a minute after its\n"
    "                            last client\n"
    "  --limit NAME=NUMBER       one of the limits below; may be given several times\n";

constexpr const char* forFriends =
    "\nFor your friends, on a machine of your own:\n"
    "  1. In this program's folder run `./room_server --threads 2`. It needs no rights, writes no files and may stand\n"
    "     on the open internet.\n"
    "  2. Open the UDP ports 27400 to 27402 to the machine: the lobby's, and one for each thread.\n"
    "  3. Friends start the game with `./play --server NAME`, NAME being the machine's name or IPv4 address.\n"
    "  4. For a service that starts with the machine, run `sudo install room_server /usr/local/bin`, put this into\n"
    "     /etc/systemd/system/room_server.service:\n"
    "       [Service]\n"
    "       ExecStart=/usr/local/bin/room_server --threads 2\n"
    "       DynamicUser=yes\n"
    "       Restart=always\n"
    "       RestartSec=5\n"
    "       [Install]\n"
    "       WantedBy=multi-user.target\n"
    "     and run `sudo systemctl enable --now room_server`.\n"
    "  5. `sudo journalctl -eu room_server` shows its log: when players come, and who misbehaved from which address.\n"
    "  6. For a new version run the same `install`, then `sudo systemctl restart room_server`. This ends all rooms:\n"
    "     if players have come, wait until the log says that all have left.\n";

void PrintHelp() {
    std::fputs(usage, stdout);
    std::fputs(forFriends, stdout);
    std::fputs("\nLimits:\n", stdout);
    const room_server::Limits defaults;
    for (auto& option : room_server::LimitOptions())
        std::printf("  %-20s %9d  %s\n", option.name, defaults.*option.limit, option.meaning);
}

int Number(const char* text, int least, int most) {
    int number = 0;
    const char* end = text + std::strlen(text);
    if (auto [rest, error] = std::from_chars(text, end, number);
        error != std::errc() || rest != end || number < least || number > most)
        throw std::runtime_error(std::string(text) + " is not a number from " + std::to_string(least) + " to " +
                                 std::to_string(most));
    return number;
}

struct Options {
    room_server::Settings settings;
    bool forHouse = false;
};

Options ReadOptions(int count, char** options) {
    Options read;
    room_server::Settings& settings = read.settings;
    for (int i = 1; i < count; ++i) {
        const std::string option = options[i];
        if (option == "--for-house") {
            read.forHouse = true;
            continue;
        }
        if (++i == count) throw std::runtime_error(option + " needs a value");
        const char* value = options[i];
        if (option == "--address") {
            settings.address = value;
        } else if (option == "--port") {
            settings.port = uint16_t(Number(value, 1, 65000));
        } else if (option == "--threads") {
            settings.threads = Number(value, 1, 256);
        } else if (option == "--region") {
            settings.region = value;
        } else if (option == "--limit") {
            const std::string name(value, std::strcspn(value, "="));
            const auto limits = room_server::LimitOptions();
            const auto limit =
                std::find_if(limits.begin(), limits.end(), [&](auto& each) { return each.name == name; });
            if (limit == limits.end() || value[name.size()] != '=')
                throw std::runtime_error(std::string(value) + " is not a limit and its number");
            settings.limits.*limit->limit = Number(value + name.size() + 1, 1, 2000000000);
        } else if (option == "--other-region") {
            const char* equals = std::strchr(value, '=');
            if (!equals) throw std::runtime_error(std::string(value) + " is not NAME=HOST:PORT");
            settings.otherRegions.push_back({std::string(value, equals), equals + 1, -1});
        } else {
            throw std::runtime_error("there is no option " + option);
        }
    }
    return read;
}

std::unique_ptr<room_server::RoomServer> Open(Options& options) {
    while (true) {
        auto server = std::make_unique<room_server::RoomServer>(options.settings);
        try {
            server->Open();
            return server;
        } catch (const std::runtime_error&) {
            if (!options.forHouse || options.settings.port == 0) throw;
            options.settings.port = 0;
        }
    }
}

// Answers games that look for a server, until a signal comes or, with --for-house, nobody has played for a minute.
void Run(room_server::RoomServer& server, const Options& options, const sigset_t& ends) {
    using Clock = std::chrono::steady_clock;
    constexpr auto patience = std::chrono::minutes(1);
    constexpr int pause = 10000;  // ms
    bool isBusy = false;
    std::optional<room_server::Doorbell> bell;
    if (options.settings.region.empty()) bell.emplace(server.Port(), options.settings.address.starts_with("127."));
    pollfd waits[]{{signalfd(-1, &ends, SFD_CLOEXEC), POLLIN, 0}, {bell ? bell->Socket() : -1, POLLIN, 0}};
    for (auto lastClient = Clock::now(); !options.forHouse || Clock::now() < lastClient + patience;) {
        if (poll(waits, std::size(waits), pause) == 0) {
            malloc_trim(0);  // gives unused memory back to the system
            if (isBusy != (server.Clients() > 0)) {
                isBusy = !isBusy;
                engine::Log::Info(isBusy ? "room server: players have come" : "room server: all players have left");
            }
        }
        if (waits[0].revents) return;
        if (waits[1].revents) bell->Answer();
        if (server.Clients() > 0) lastClient = Clock::now();
    }
}

}  // namespace

int main(int count, char** options) {
    if (count == 2 && std::string_view(options[1]) == "--help") {
        PrintHelp();
        return 0;
    }
    Options wanted;
    try {
        wanted = ReadOptions(count, options);
    } catch (const std::runtime_error& wrong) {
        std::fprintf(stderr, "%s\n%s", wrong.what(), usage);
        return 1;
    }
    engine::Log::DontDependOnReader();
    // Every thread leaves the signals to this one, which waits for them.
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGTERM);
    sigaddset(&ends, SIGINT);
    // A closed terminal ends the server, too, unless "nohup" started it.
    struct sigaction hangup {};
    if (sigaction(SIGHUP, nullptr, &hangup) == 0 && hangup.sa_handler != SIG_IGN) sigaddset(&ends, SIGHUP);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    try {
        const auto server = Open(wanted);
        server->Start();
        engine::Log::Info("room server: ready on port " + std::to_string(server->Port()));
        Run(*server, wanted, ends);
        server->Stop();
        engine::Log::Info("room server: stopped");
    } catch (const std::exception& failure) {
        engine::Log::Error(std::string("room server: ") + failure.what());
        return 1;
    }
    return 0;
}
