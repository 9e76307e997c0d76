#include "online/session/hud/NetLimitsDrawer.h"

#include "core/Format.h"
#include "core/GameStatus.h"
#include "engine/base/Clock.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/GameMode.h"
#include "online/session/NetCore.h"
#include "online/session/NetLimits.h"
#include "online/session/NetPlayer.h"
#include "player/RolesConfig.h"

namespace game::TarnwickOnline {

void NetLimitsDrawer::Update() {
    if (!NetPlayer::Instance() || Time().RealNow() < redrawAt) return;
    redrawAt = Time().RealNow() + 0.3;
    _label->SetText(Describe());
}

std::string NetLimitsDrawer::Describe() {
    const GameMode mode = NetCore::LastSelectedRoom().Mode;
    const Room* room = Realtime().CurrentRoom();
    const int players = room ? room->PlayerCount() : 0;
    const bool isFree = NetLimits::HasUnlimitedSpawnLimits();
    const NetPlayer* me = NetPlayer::Instance();
    if (mode == GameMode::RolePlay && me->Role)
        return Format("{0} | Level {1}", me->Role->name, RolesConfig::GetCurrentLevel(me->Role->type) + 1);
    if (mode == GameMode::KillOrDie) {
        const int props = NetLimits::CurrentPropsCount();
        return isFree ? Format("Props: {0} | Players: {1}", props, players)
                      : Format("Props: {0}/{1} | Players: {2}", props, NetLimits::MAX_PROPS_COUNT(), players);
    }
    if (!GameStatus::IsOnline()) return "";
    const bool hasBots = mode == GameMode::KelvaryMod || mode == GameMode::SquidGame || mode == GameMode::SprankMode;
    return Format("{0}Players: {1}", hasBots ? Format("Bots: {0} | ", NetLimits::CurrentActorsCount()) : "", players);
}

}  // namespace game::TarnwickOnline
