#include "modes/arena/pvp/SpawnSpotsHandler.h"

#include <algorithm>

#include "modes/arena/pvp/PvpArenaHandler.h"
#include "modes/arena/pvp/PvpArenaUnitsHandler.h"

namespace game {

static int PlayerLevel() {
    const auto* arena = PvpArenaHandler::Instance();
    return arena ? arena->PvpArenaDataHandler->GetPlayerLevel() : PvpArenaDataHandler::DefaultPlayerLevel;
}

void SpawnSpotsHandler::OnEnable() {
    PvpArenaDataHandler::PlayerLevelChanged->Add(*this, &SpawnSpotsHandler::OnPlayerLevelChanged);
}

void SpawnSpotsHandler::OnDisable() { PvpArenaDataHandler::PlayerLevelChanged->RemoveAll(*this); }

void SpawnSpotsHandler::OnPlayerLevelChanged() {
    RefreshPlayerActiveSpots(PlayerLevel());
    if (auto* units = PvpArenaUnitsHandler::Instance()) units->SelectAddedSpot();
}

void SpawnSpotsHandler::RefreshActiveSpotsForAllPlayers() {
    ActivePlayerSpots.clear();
    ActiveEnemySpots.clear();
    RefreshPlayerActiveSpots(PlayerLevel());
    RefreshActiveSpots(EnemySpots, ActiveEnemySpots, PlayerLevel());
}

void SpawnSpotsHandler::RefreshPlayerActiveSpots(int playerLevel) {
    RefreshActiveSpots(PlayerSpots, ActivePlayerSpots, playerLevel);
}

void SpawnSpotsHandler::RefreshActiveSpots(const Spots& allSpots, Spots& activeSpots, int level) const {
    // One extra spot from level 10 on, and another one for every ten levels.
    const int spare = int(allSpots.size()) - _defaultSpots;
    const int extra = spare > 0 && level >= 10 ? 1 + std::min((level - std::min(level, 19) + 9) / 10, spare - 1) : 0;
    if (extra > 0) ReplaceNewSpots(allSpots, 2, std::min(extra, _defaultSpots));
    if (extra > _defaultSpots) ReplaceNewSpots(allSpots, 3, extra - _defaultSpots);
    for (int i = 0; i < int(allSpots.size()); ++i) {
        const auto& spot = allSpots[i];
        if (i >= _defaultSpots + extra) {
            spot->Hide();
            continue;
        }
        spot->Show();
        if (!std::ranges::count(activeSpots, spot)) activeSpots.push_back(spot);
    }
}

// Centres a row that is not full.
void SpawnSpotsHandler::ReplaceNewSpots(const Spots& allSpots, int row, int newSpots) const {
    const int end = std::min(_defaultSpots * row, int(allSpots.size())), first = _defaultSpots * (row - 1);
    const float z = allSpots[end - 1]->transform.LocalPosition().z;
    for (int k = 0; k < newSpots && first + k < end; ++k) {
        const float fromMiddle = float(k) - float(newSpots - 1) / 2;
        allSpots[first + k]->transform.SetLocalPosition({fromMiddle * _distanceBetweenSpots, 0, z});
    }
}

}  // namespace game
