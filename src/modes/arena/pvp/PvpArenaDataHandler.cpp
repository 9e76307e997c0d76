/*
 * Reads and changes the arena's stored progress. Lookups go through Find, which never adds
 * anything, while changes run as lambdas inside _data.Change and create an item's record on first
 * need. The number of those records in turn sets the player's level, which is recomputed only when
 * a fighter is unlocked.
 */
#include "modes/arena/pvp/PvpArenaDataHandler.h"

#include <algorithm>

namespace game {

// --- Items ---

const PvpArenaUnlockItemData* PvpArenaDataHandler::Find(std::string_view id) const {
    const auto& items = Data().UnlockItemsData;
    const auto found = std::ranges::find(items, id, &PvpArenaUnlockItemData::Id);
    return found == items.end() ? nullptr : &*found;
}

// The reference points into the vector, so use it before another record is added, which may move
// them all.
static PvpArenaUnlockItemData& FindOrAdd(PvpArenaPersistentData& data, const std::string& id) {
    auto& items = data.UnlockItemsData;
    const auto found = std::ranges::find(items, id, &PvpArenaUnlockItemData::Id);
    return found == items.end() ? items.emplace_back(PvpArenaUnlockItemData{id}) : *found;
}

bool PvpArenaDataHandler::IsUnlocked(std::string_view id, int adsPrice) const {
    const auto* item = Find(id);
    // Enough ads unlock without the flag: at a price of 3, the third AddWatchedAd does it. An id
    // without a record stays locked, even at a price of 0.
    return item && (item->IsUnlocked || item->WatchedAds >= adsPrice);
}

int PvpArenaDataHandler::GetWatchedAds(std::string_view id) const {
    const auto* item = Find(id);
    return item ? item->WatchedAds : 0;
}

void PvpArenaDataHandler::AddWatchedAd(std::string_view id) {
    _data.Change([id = std::string(id)](PvpArenaPersistentData& data) { ++FindOrAdd(data, id).WatchedAds; });
}

// The level also counts fighters for which the player has watched some of the ads.
void PvpArenaDataHandler::UnlockCharacter(std::string_view id) {
    const int before = GetPlayerLevel();
    _data.Change([id = std::string(id), ofEverybody = _defaultCharactersCount](PvpArenaPersistentData& data) {
        FindOrAdd(data, id).IsUnlocked = true;
        // With 5 default fighters, 7 records give 7 - 5 + 1 = 3, while 2 records give -2, which
        // max lifts to 1. The cast to int comes before the subtraction because size() is unsigned.
        data.Level = std::max(DefaultPlayerLevel, int(data.UnlockItemsData.size()) - ofEverybody + 1);
    });
    if (GetPlayerLevel() != before) PlayerLevelChanged->Raise();
}

// --- Battles ---

void PvpArenaDataHandler::AddWins(int wins) {
    _data.Change([=](PvpArenaPersistentData& data) { data.Wins += wins; });
}

void PvpArenaDataHandler::AddScorePoints(int points) {
    _data.Change([=](PvpArenaPersistentData& data) { data.ScorePoints += points; });
}

void PvpArenaDataHandler::SaveMoney(int money) {
    _data.Change([=](PvpArenaPersistentData& data) { data.Money = money; });
}

// --- Leaderboard ---

void PvpArenaDataHandler::SavePvpArenaPlayerData(std::vector<PvpArenaPlayerData> players) {
    _data.Change([=](PvpArenaPersistentData& data) { data.PlayersData = players; });
}

void PvpArenaDataHandler::SetPlayerLeaderboardRank(int position) {
    _data.Change([=](PvpArenaPersistentData& data) { data.LeaderboardPosition = position; });
}

}  // namespace game
