#include "actors/RoomRules.h"

#include "engine/net/RealtimeClient.h"
#include "modes/ModeRules.h"
#include "online/session/NetCore.h"

namespace game {

bool IsOnline() { return TarnwickOnline::NetCore::IsOnline(); }
bool IsTeamShooter() { return ModeRules::Current().FightsInTeams(); }
bool IsKillOrDie() { return ModeRules::Current().FightsBosses(); }
bool IsRoomHost() { return Realtime().IsHost(); }

}  // namespace game
