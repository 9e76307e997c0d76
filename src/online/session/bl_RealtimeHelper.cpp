#include "online/session/bl_RealtimeHelper.h"

#include "engine/net/RealtimeClient.h"
#include "online/session/bl_Extensions.h"

namespace game::TarnwickOnline {

bool bl_RealtimeHelper::isMine() const { return View().IsMine(); }

bool bl_RealtimeHelper::isConnected() { return Realtime().IsConnected(); }

bool bl_RealtimeHelper::isRoomReady() { return Realtime().InRoom(); }

GameModeSettings::GameMode bl_RealtimeHelper::GetGameMode() {
    const Room* room = Realtime().CurrentRoom();
    return room ? bl_Extensions::GetGameMode(*room) : GameModeSettings::GameMode::FFA;
}

Team bl_RealtimeHelper::myTeam() { return bl_Extensions::GetPlayerTeam(Realtime().Me()); }

Team bl_RealtimeHelper::GetTeamEnum(const Player& player) {
    const Team team = bl_Extensions::GetPlayerTeam(player);
    return team == Team::None ? Team::All : team;
}

GameObject* bl_RealtimeHelper::FindPlayerRoot(int viewId) {
    NetworkView* view = FindPlayerView(viewId);
    return view ? &view->gameObject : nullptr;
}

NetworkView* bl_RealtimeHelper::FindPlayerView(int viewId) { return Realtime().FindView(viewId); }

}  // namespace game::TarnwickOnline
