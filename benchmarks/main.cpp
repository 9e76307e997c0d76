#include <string_view>
#include <utility>

void BenchmarkObjects();
void BenchmarkInstantiate();
void BenchmarkWorldBoxes();
void BenchmarkRoomsRelay();
void BenchmarkRooms1000();
void BenchmarkPile();
void BenchmarkSpawn();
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
void BenchmarkServicesIdle();

// One line each: name, ours, theirs, ratio. Arguments name the wanted ones; without any, all run.
int main(int count, char** arguments) {
    constexpr std::pair<std::string_view, void (*)()> all[] = {{"world_1000_boxes", BenchmarkWorldBoxes},
                                                               {"world_10000_objects", BenchmarkObjects},
                                                               {"instantiate_tree", BenchmarkInstantiate},
                                                               {"rooms_relay", BenchmarkRoomsRelay},
                                                               {"rooms_1000", BenchmarkRooms1000},
                                                               {"spawn_cached", BenchmarkSpawn},
                                                               {"frame_with_pile_of_200", BenchmarkPile},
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
                                                               {"room_guest", BenchmarkRoomGuest}};
    for (auto [name, run] : all) {
        bool wanted = count == 1;
        for (int i = 1; i < count; ++i) wanted |= arguments[i] == name;
        if (wanted) run();
    }
}
