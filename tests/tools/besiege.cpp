// besiege [SERVER [SECONDS [CLIENTS [ATTACK]]]]
//
// Runs a room server, build/release/room_server by default, with eight players in three rooms and hostile clients.
// These try all attacks, or only the one with the number ATTACK in the list of HostileClient. Afterwards it prints how
// long the players waited for each other and how much memory the server took, and fails if that is too much. Use the
// release build on a machine with nothing else to do: other figures mean little.

#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <string>
#include <thread>

#include "engine/base/Log.h"
#include "support/Siege.h"

namespace {

constexpr int port = 27900;
constexpr double mostWait = 0.1;  // seconds
constexpr int mostMegabytes = 200, mostLeft = 20;

int Megabytes(pid_t process) {
    std::ifstream status("/proc/" + std::to_string(process) + "/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("VmRSS:")) return std::atoi(line.c_str() + 6) / 1024;
    return -1;
}

}  // namespace

int main(int count, char** arguments) {
    const char* program = count > 1 ? arguments[1] : "build/release/room_server";
    const double seconds = count > 2 ? std::atof(arguments[2]) : 60;
    const int hostile = count > 3 ? std::atoi(arguments[3]) : 6;
    const int only = count > 4 ? std::atoi(arguments[4]) : -1;
    const pid_t server = fork();
    if (server == 0) {
        execl(program, program, "--port", std::to_string(port).c_str(), "--threads", "3", nullptr);
        std::perror(program);
        _exit(1);
    }
    engine::Log::PrintFrom(engine::LogKind::Exception);
    std::this_thread::sleep_for(std::chrono::seconds(1));
    const int before = Megabytes(server);
    int most = before;
    const SiegeReport report = Besiege(
        port, hostile, seconds, [&] { most = std::max(most, Megabytes(server)); }, only);
    int after = Megabytes(server);
    for (int i = 0; i < 25 && after > before + mostLeft; ++i) {
        std::this_thread::sleep_for(std::chrono::seconds(1));
        after = Megabytes(server);
    }
    kill(server, SIGTERM);
    int status = 0;
    rusage used{};
    wait4(server, &status, 0, &used);
    const double worked = double(used.ru_utime.tv_sec + used.ru_stime.tv_sec) +
                          double(used.ru_utime.tv_usec + used.ru_stime.tv_usec) / 1e6;

    std::printf("%d attacks by %d clients in %.0f s\n", report.attacks, hostile, seconds);
    std::printf("players: %d messages, the longest wait %.0f ms, 99 of 100 below %.0f ms, %d of 8 dropped\n",
                report.messages, report.longestWait * 1000, report.usualWait * 1000, report.dropped);
    std::printf("newcomers: %d let in within %.1f s, %d not\n", report.newcomers, report.longestEntrance,
                report.turnedAway);
    std::printf("server: %d MB before, %d MB at most, %d MB afterwards; it worked for %.1f s\n", before, most, after,
                worked);
    const bool held = report.longestWait <= mostWait && report.dropped == 0 && report.turnedAway == 0 &&
                      most < mostMegabytes && after <= before + mostLeft && before >= 0 && status == 0;
    std::puts(held ? "It held." : "It did not hold.");
    return held ? 0 : 1;
}
