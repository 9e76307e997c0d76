#include "online/session/ZarvekPlayer.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/PropertiesKeys.h"

namespace game::TarnwickOnline {

ZarvekPlayer ZarvekPlayer::BuildFromView(NetworkView& view) {
    ZarvekPlayer player;
    player.ActorView = Ref<NetworkView>(view);
    player.Actor = player.AimPosition = Ref<Transform>(view.transform);
    if (const Player* owner = player.GetNetworkPlayer()) player.Name = owner->Nickname();
    const ValueList& data = view.InstantiationData();
    const auto team = data.empty() ? std::nullopt : data.front().To<int>();
    if (team && !NameOf(game::TarnwickOnline::Team(*team)).empty()) player.Team = game::TarnwickOnline::Team(*team);
    return player;
}

int ZarvekPlayer::ActorNumber() const { return ActorView && ActorView->Owner() > 0 ? ActorView->Owner() : -1; }

Player* ZarvekPlayer::GetNetworkPlayer() const {
    const Room* room = Realtime().CurrentRoom();
    return room ? room->Find(ActorNumber()) : nullptr;
}

int ZarvekPlayer::GetPlayerPropertie(std::string_view key) const {
    using Keys = PropertiesKeys;
    if (key != Keys::KillsKey && key != Keys::DeathsKey && key != Keys::ScoreKey) {
        Log::Warning("Property " + std::string(key) + " has not been setup yet.");
        return 0;
    }
    const Player* player = GetNetworkPlayer();
    return player ? player->Get<int>(key) : 0;
}

}  // namespace game::TarnwickOnline
