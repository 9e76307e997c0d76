/*
 * Runs the chosen benchmarks one after another, each in a forked child, and turns their success
 * into the exit code. main compares the arguments with the names in its table and hands each match
 * to Run, which waits for the child to end before the next one starts. A benchmark prints its own
 * line of results; Run adds a line only for a child that fails or gets stuck.
 */
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <exception>
#include <string_view>
#include <utility>

#include "Compare.h"

// A new benchmark needs a declaration here and an entry in the table in main.
void BenchmarkObjects();
void BenchmarkInstantiate();
void BenchmarkWorldBoxes();
void BenchmarkRoomsRelay();
void BenchmarkRooms1000();
void BenchmarkPile();
void BenchmarkSpawn();
void BenchmarkCarsInOneSpot();
void BenchmarkBarrelsInOneSpot();
void BenchmarkHouses();
void BenchmarkPlot();
void BenchmarkJobStart();
void BenchmarkBattle();
void BenchmarkCars();
void BenchmarkServerList();
void BenchmarkNamePlates();
void BenchmarkVoice();
void BenchmarkPlayers();
void BenchmarkShots();
void BenchmarkSoccerBall();
void BenchmarkStealMode();
void BenchmarkLoot();
void BenchmarkRoomGuest();
void BenchmarkHostileGuest();
void BenchmarkHeapInRoom();
void BenchmarkServicesIdle();

// Runs a benchmark in a process of its own, so that the others still run when it fails or hangs.
static bool Run(std::string_view name, void (*row)()) {
    // The child gets a copy of whatever stdout still holds in its buffer and would print it again,
    // so nothing may be waiting there at this point.
    const pid_t process = fork();
    if (process == 0) {
        int failed = 0;
        GoesOn();
        // An exception must not leave this block, or the child would go on with main's loop as a
        // second parent. It becomes exit code 1, with its text on stderr.
        try {
            row();
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
            failed = 1;
        }
        // _exit ends the child without flushing stdio or running static destructors, so the
        // results must be written out by hand first.
        std::fflush(stdout);
        _exit(failed);
    }
    int status = 0;
    // Waiting here also keeps two benchmarks from running at once and spoiling each other's times.
    if (process < 0 || waitpid(process, &status, 0) != process) return false;
    if (status == 0) return true;
    // A child ended by SIGALRM counts as stuck; one ended by another signal or with a code other
    // than 0 counts as failed.
    const bool isStuck = WIFSIGNALED(status) && WTERMSIG(status) == SIGALRM;
    // %s needs a terminated string. The names give one, because each views a whole literal.
    std::printf("%s %s\n", name.data(), isStuck ? "can't go on: nothing has happened for a minute" : "failed");
    std::fflush(stdout);
    return false;
}

// Prints a line for each benchmark: name, ours, theirs, ratio. The arguments name the ones to run; without any, all
// run.
int main(int count, char** arguments) {
    // The benchmarks run in the order of this table, whatever the order of the arguments.
    constexpr std::pair<std::string_view, void (*)()> all[] = {{"world_1000_boxes", BenchmarkWorldBoxes},
                                                               {"world_10000_objects", BenchmarkObjects},
                                                               {"instantiate_tree", BenchmarkInstantiate},
                                                               {"rooms_relay", BenchmarkRoomsRelay},
                                                               {"rooms_1000", BenchmarkRooms1000},
                                                               {"spawn_cached", BenchmarkSpawn},
                                                               {"frame_with_pile_of_200", BenchmarkPile},
                                                               {"cars_in_one_spot", BenchmarkCarsInOneSpot},
                                                               {"barrels_in_one_spot", BenchmarkBarrelsInOneSpot},
                                                               {"frame_with_1000_parts", BenchmarkHouses},
                                                               {"plot_300", BenchmarkPlot},
                                                               {"job_start", BenchmarkJobStart},
                                                               {"battle_200", BenchmarkBattle},
                                                               {"cars_20", BenchmarkCars},
                                                               {"name_plates", BenchmarkNamePlates},
                                                               {"voice", BenchmarkVoice},
                                                               {"server_list_1000", BenchmarkServerList},
                                                               {"soccer_ball", BenchmarkSoccerBall},
                                                               {"steal_mode", BenchmarkStealMode},
                                                               {"loot_120", BenchmarkLoot},
                                                               {"services_idle", BenchmarkServicesIdle},
                                                               {"players_20", BenchmarkPlayers},
                                                               {"shots_300", BenchmarkShots},
                                                               {"room_guest", BenchmarkRoomGuest},
                                                               {"hostile_guest", BenchmarkHostileGuest},
                                                               {"heap_in_room", BenchmarkHeapInRoom}};
    // With line buffering a finished line goes out at once, even into a pipe, and no child
    // inherits it.
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    bool allRan = true;
    for (auto [name, run] : all) {
        // A count of 1 means that there is nothing but the program's own name, so everything is
        // wanted.
        bool wanted = count == 1;
        // This compares text and not pointers, as name is a string_view. A name given twice still
        // runs its benchmark once.
        for (int i = 1; i < count; ++i) wanted |= arguments[i] == name;
        // &= calls Run even after an earlier failure, which && would not do.
        if (wanted) allRan &= Run(name, run);
    }
    return allRan ? 0 : 1;
}
