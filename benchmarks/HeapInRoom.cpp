#include <algorithm>
#include <cstdio>
#include <stdexcept>

#include "PlayedRoom.h"
#include "catalogue/GameObjectManager.h"
#include "engine/net/RealtimeClient.h"
#include "vehicles/CarController.h"

using namespace game;

// Frames of the host and of another player in the ten seconds after a third player has left 400 cars in one spot,
// against the 50 ms that a frame may take: the longest of both, and the median of the slower one.
void BenchmarkHeapInRoom() {
    constexpr size_t cars = 400;
    PlayedRoom room(3, [] { GetScenes().LoadNow("Flatgrass"); });
    {
        World::Scope scope(*room.worlds.back());
        for (size_t i = 0; i < cars; ++i) {
            GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(GameObjectType::WhiteCar, {0, 0.5f, 15}, {},
                                                                           false, false, "");
            room.Step();
        }
    }
    for (int i = 0; i < 60; ++i) room.Step();
    std::vector<double> host, friends;
    for (int i = 0; i < 600; ++i) {
        const std::vector<double> seconds = room.Step();
        host.push_back(1e6 * seconds[0]);
        friends.push_back(1e6 * seconds[1]);
    }
    for (auto& world : room.worlds) {
        World::Scope scope(*world);
        if (!Realtime().InRoom()) throw std::runtime_error("a player has been dropped");
        if (FindComponents<Trundor::CarController>().size() < cars) throw std::runtime_error("some cars are missing");
    }
    std::ranges::sort(host);
    std::ranges::sort(friends);
    const double middle = std::max(host[300], friends[300]), longest = std::max(host.back(), friends.back());
    std::printf("heap_in_room %.2f %.2f %.2f\n", middle, 50000.0, middle / 50000);
    std::printf("heap_in_room_longest %.2f %.2f %.2f\n", longest, 50000.0, longest / 50000);
}
