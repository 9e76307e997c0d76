#include <algorithm>

#include "PlayedRoom.h"
#include "engine/input/Input.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ui/Pointer.h"
#include "online/play/Map.h"
#include "online/play/SpawnArea.h"
#include "online/session/NetPlayer.h"
#include "player/ShootButton.h"

using namespace game;

namespace {

constexpr int playerCount = 20;

void MakeMap() {
    GameObject& ground = GameObject::Create("Ground");
    ground.GetTransform().SetPosition({0, -0.5f, 0});
    ground.AddComponent<BoxCollider>().SetSize({4000, 1, 4000});
    GameObject& map = GameObject::Create("Map");
    auto& area = map.AddComponent<TarnwickOnline::SpawnArea>();
    area.bounds = {{0, 0.5f, 0}, {20, 0, 20}};
    map.AddComponent<TarnwickOnline::Map>().Spawner = area;
}

// Players on level ground who run in circles and shoot all the time.
class Melee : public PlayedRoom {
public:
    Melee() : PlayedRoom(playerCount, MakeMap) {
        for (int i = 0; i < 120; ++i) Step();
        for (int i = 0; i < playerCount; ++i) {
            World::Scope scope(*worlds[size_t(i)]);
            if (NetPlayer* player = NetPlayer::Instance()) player->ChangeWeapon(i % 2);
            Input().Press(i % 3 ? Key::W : Key::D);
            Pointer finger;
            if (ShootButton* fire = ShootButton::Instance()) fire->OnPointerDown(finger);
        }
        for (int i = 0; i < 60; ++i) Step();
    }

    // Median microseconds of a frame of the first player.
    double Run() {
        std::vector<double> frames;
        for (int i = 0; i < 600; ++i) frames.push_back(1e6 * Step()[0]);
        std::ranges::nth_element(frames, frames.begin() + 300);
        return frames[300];
    }
};

}  // namespace

// A frame of a game in which 20 players run and shoot, against the 2 ms that it may take.
void BenchmarkPlayers() {
    Melee melee;
    const double frame = melee.Run();
    std::printf("players_20 %.2f %.2f %.2f\n", frame, 2000.0, frame / 2000);
}
