#include <algorithm>

#include "PlayedRoom.h"
#include "engine/input/Input.h"
#include "modes/arena/SoccerMatchManager.h"
#include "online/lobby/GameMode.h"
#include "online/session/NetPlayer.h"

using namespace game;

// Microseconds a physics step that the ball costs a device while ten players crowd round it, against the 100 that it
// may take. Of the device that moves the ball and another one, the slower counts.
void BenchmarkSoccerBall() {
    PlayedRoom room(10, [] {
        TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::Soccer;
        GetScenes().LoadNow("SoccerPlay", SceneMode::Added);
    });
    for (int i = 0; i < 240; ++i) room.Step();
    constexpr int steps = 600;
    double work[2] = {};
    for (int i = 0; i < steps; ++i) {
        for (size_t player = 0; player < room.worlds.size(); ++player) {
            World::Scope scope(*room.worlds[player]);
            NetPlayer* own = NetPlayer::Instance();
            SoccerBall* ball = SoccerMatchManager::Instance()->Ball();
            const Vector3 place = ball->transform.Position();
            if (own && i % 60 == 0)
                own->MoveTo(place + Quaternion::Euler(0, 36.0f * float(player), 0) * Vector3(0, -0.5f, 1.8f));
            if (own) own->LookAlong(Quaternion::LookRotation((place - own->transform.Position()).WithY(0)));
            Input().Press(Key::W);
            if (player < 2) work[player] += MeasureWork([&] { ball->PhysicsStep(); });
        }
        room.Step();
    }
    const double dearest = 1e6 * std::max(work[0], work[1]) / steps;
    std::printf("soccer_ball %.2f %.2f %.2f\n", dearest, 100.0, dearest / 100);
}
