#pragma once

#include <algorithm>
#include <stdexcept>
#include <string>

#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/base/TypeName.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_RealtimeNetwork.h"
#include "support/TestRoom.h"

namespace game {

// Players on a map of the game, each with his own copy of it.
class MapRoom : public TestRoom {
public:
    MapRoom(std::string sceneName, int players, const engine::RoomOptions& options = {.name = "room"})
        : TestRoom(players), map(std::move(sceneName)) {
        for (int player = 0; player < players; ++player) Prepare(player);
        Join(options);
        for (int player = 0; player < players; ++player) OpenMap(player);
        RunSeconds(4);  // until the players can be hurt
    }
    int ComeLate() {
        const int player = AddPlayer();
        Prepare(player);
        Join();
        OpenMap(player);
        RunSeconds(4);
        return player;
    }
    // The player leaves the room, and after a while he opens the map again.
    void LeaveAndReturn(int player) {
        {
            auto as = As(player);
            Realtime().LeaveRoom();
        }
        RunSeconds(1);
        HoldMessages(player, true);
        Join();
        OpenMap(player);
        RunSeconds(4);
    }
    // The nearest component of this type to the place, which is the same one on all devices. The test fails if there is
    // none.
    template <class T> T& First(int seenBy, Vector3 place = {}) {
        auto as = As(seenBy);
        const auto all = FindComponents<T>(true);
        if (all.empty()) throw std::runtime_error("there is no " + ShortTypeName(typeid(T)) + " on " + map);
        return *std::ranges::min(all, {},
                                 [&](const T* each) { return Vector3::Distance(each->transform.Position(), place); });
    }
    NetPlayer& Own(int player) {
        auto as = As(player);
        return *NetPlayer::Instance();
    }
    void Go(int player, Vector3 place) {
        {
            auto as = As(player);
            NetPlayer::Instance()->MoveTo(place);
        }
        RunSeconds(0.5);
    }
    void Say(int player, uint8_t code, const ValueTable& data) {
        {
            auto as = As(player);
            TarnwickOnline::bl_RealtimeNetwork::SendDataOverNetwork(code, data);
        }
        Settle();
    }

private:
    void Prepare(int player) {
        auto as = As(player);
        SetUpCollisionLayers();
        TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
        GameObject::Create("NetCore").AddComponent<TarnwickOnline::NetCore>();
        Realtime().SetQueuePaused(true);
    }
    void HoldMessages(int player, bool on) {
        auto as = As(player);
        Realtime().SetQueuePaused(on);
    }
    // Loads the map and, a moment later, the play layer, as for every player who has joined. Until then the player gets
    // no messages.
    void OpenMap(int player) {
        {
            auto as = As(player);
            GetScenes().LoadNow(map);
        }
        Step();
        {
            auto as = As(player);
            GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
        }
        HoldMessages(player, false);
    }

    std::string map;
};

}  // namespace game
