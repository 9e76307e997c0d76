#include "online/session/match/bl_FreeForAll.h"

#include "core/ShownName.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_Extensions.h"
#include "online/session/match/MatchScorePanel.h"

namespace game::TarnwickOnline {

const Player* bl_FreeForAll::GetBestPlayer() const {
    const auto players = bl_Extensions::GetSortPlayerByKills();
    return players.empty() ? nullptr : players.front();
}

bool bl_FreeForAll::isLocalPlayerWinner() const {
    const Player* best = GetBestPlayer();
    return best && best->IsMe();
}

std::string bl_FreeForAll::WinnerName() const {
    const Player* best = GetBestPlayer();
    return best ? ShownName(*best) : "";
}

void bl_FreeForAll::ShowLeader() const {
    const Player* best = GetBestPlayer();
    if (const auto panel = MatchScorePanel::Instance(); panel && best)
        panel->ShowLeader(bl_Extensions::GetKills(*best) > 0 ? ShownName(*best) : "");
}

void bl_FreeForAll::OnPlayerProperties(Player& player, const ValueTable& changed) {
    if (!IsPlayed() || !changed.Has(PropertiesKeys::KillsKey)) return;
    ShowLeader();
    EndRoundAt(bl_Extensions::GetKills(player));
}

}  // namespace game::TarnwickOnline
