#pragma once

#include "engine/base/Scenes.h"
#include "game/online/OnlineWorld.h"
#include "modes/arena/SoccerMatchManager.h"
#include "online/lobby/GameMode.h"
#include "online/session/NetPlayer.h"
#include "support/TestRoom.h"

namespace game {

// Players of a room on the soccer pitch.
class SoccerRoom : public TestRoom {
public:
    explicit SoccerRoom(int players) : TestRoom(players) {
        for (int player = 0; player < players; ++player) Prepare(player);
        Join({.name = "room", .properties = {{"GameMode", "Soccer"}}});
        for (int player = 0; player < players; ++player) Enter(player);
    }
    int ComeLate() {
        const int player = AddPlayer();
        Prepare(player);
        Join();
        Enter(player);
        RunSeconds(2);
        return player;
    }
    void Leave(int player) {
        {
            auto as = As(player);
            Realtime().LeaveRoom();
        }
        RunSeconds(0.5);
    }

    SoccerMatchManager& Match(int player) {
        auto as = As(player);
        return *SoccerMatchManager::Instance();
    }
    SoccerBall& Ball(int player) {
        auto as = As(player);
        return *SoccerMatchManager::Instance()->Ball();
    }
    Vector3 BallPlace(int player) { return Ball(player).transform.Position(); }
    // The player whose device moves the ball; -1 when nobody's does.
    int BallMover() {
        for (int player = 0; player < Players(); ++player) {
            auto as = As(player);
            if (Realtime().InRoom() && SoccerMatchManager::Instance()->Ball()->IsAuthoritative()) return player;
        }
        return -1;
    }
    // Throws the ball from this place, on the device that moves it.
    void Throw(Vector3 from, Vector3 velocity) {
        const int mover = BallMover();
        auto as = As(mover);
        SoccerBall& ball = *SoccerMatchManager::Instance()->Ball();
        ball.transform.SetPosition(from);
        ball.GetComponent<Body>()->SetVelocity(velocity);
    }
    // Phase and score as this player sees them, such as "P1:0".
    std::string Seen(int player) {
        const SoccerMatchManager& match = Match(player);
        return std::string(1, "WPGF"[int(match.State())]) + std::to_string(match.TeamAScore()) + ":" +
               std::to_string(match.TeamBScore());
    }
    Vector3 PlaceOf(int player) {
        auto as = As(player);
        const NetPlayer* own = NetPlayer::Instance();
        return own ? own->transform.Position() : Vector3(NAN, 0, 0);
    }

private:
    void Prepare(int player) {
        auto as = As(player);
        SetUpCollisionLayers();
        TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
        GameObject::Create("NetCore").AddComponent<TarnwickOnline::NetCore>();
        TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::Soccer;
        TarnwickOnline::NetCore::LastSelectedRoom().MapName = "SoccerPlay";
        Realtime().SetQueuePaused(true);
    }
    void Enter(int player) {
        {
            auto as = As(player);
            GetScenes().LoadNow("SoccerPlay", SceneMode::Added);
        }
        Step();
        auto as = As(player);
        GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
        Realtime().SetQueuePaused(false);
    }
};

}  // namespace game
