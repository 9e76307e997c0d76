#include "actors/RoomRules.h"

#include "engine/net/RealtimeClient.h"
#include "online/session/NetCore.h"
#include "online/session/RoomInfo.h"

namespace game {

using TarnwickOnline::MultiplayerWindow;

static bool IsPlayed(MultiplayerWindow::GameMode mode) {
    return IsOnline() && TarnwickOnline::LastSelectedRoom().Mode == mode;
}

bool IsOnline() { return TarnwickOnline::NetCore::IsOnline(); }
bool IsTeamShooter() { return IsPlayed(MultiplayerWindow::GameMode::Shooter5x5); }
bool IsKillOrDie() { return IsPlayed(MultiplayerWindow::GameMode::KillOrDie); }
bool IsRoomHost() { return Realtime().IsHost(); }

}  // namespace game
