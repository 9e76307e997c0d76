#pragma once

#include "engine/base/Scenes.h"
#include "game/online/OnlineWorld.h"
#include "online/play/Map.h"
#include "online/play/SpawnArea.h"
#include "online/session/NetPlayer.h"
#include "support/TestRoom.h"

namespace game {

// Players of a room with all that a match has, and a body for each of them. They stand on level ground, in a row along
// x with three metres between them, and look north.
class MatchRoom : public TestRoom {
public:
    explicit MatchRoom(int players, const engine::RoomOptions& options = {.name = "room"},
                       room_server::Settings settings = {}, GameMode mode = {})
        : TestRoom(players, std::move(settings)), mode(mode) {
        for (int player = 0; player < players; ++player) Furnish(player);
        Join(options);
        for (int player = 0; player < players; ++player) Enter(player);
        RunSeconds(1);
    }
    // `prepare` runs on the new player's device before he joins.
    int ComeLate(const std::function<void()>& prepare = {}) {
        const int player = AddPlayer();
        Furnish(player);
        if (auto as = As(player); prepare) prepare();
        HoldMessages(player, true);  // until the map is loaded
        Join();
        Enter(player);
        HoldMessages(player, false);
        RunSeconds(1);
        return player;
    }

    // The body of `player` as it is on the device of `by`.
    NetPlayer& Seen(int player, int by) {
        auto as = As(by);
        return *NetPlayer::Of(player + 1);
    }
    NetPlayer& Own(int player) { return Seen(player, player); }

protected:
    void Furnish(int player) {
        auto as = As(player);
        PlayOnline();
        TarnwickOnline::NetCore::LastSelectedRoom().Mode = mode;
        GameObject& map = GameObject::Create("Map");
        map.GetTransform().SetPosition({player * 3.0f, 0, 0});
        map.AddComponent<TarnwickOnline::Map>().Spawner = map.AddComponent<TarnwickOnline::SpawnArea>();
        map.GetComponent<TarnwickOnline::SpawnArea>()->bounds = {{player * 3.0f, 0.5f, 0}, {}};
    }
    void HoldMessages(int player, bool on) {
        auto as = As(player);
        Realtime().SetQueuePaused(on);
    }
    void Enter(int player) {
        auto as = As(player);
        GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
    }

private:
    const GameMode mode;
};

}  // namespace game
