#include "modes/arena/pvp/PvpArenaDataHandler.h"

#include <algorithm>

namespace game {

PvpArenaDataHandler::PvpArenaDataHandler(int defaultCharactersCount) : _defaultCharactersCount(defaultCharactersCount) {
    bool isNew = false;
    PvpArenaPersistentData =
        _persistentDataService.LoadData<game::PvpArenaPersistentData>(PersistentDataPath::PvpArenaDataPath, isNew);
}

void PvpArenaDataHandler::SaveData() {
    _persistentDataService.SaveData(PersistentDataPath::PvpArenaDataPath, PvpArenaPersistentData);
}

// --- Items ---

const PvpArenaUnlockItemData* PvpArenaDataHandler::Find(std::string_view id) const {
    const auto& items = PvpArenaPersistentData.UnlockItemsData;
    const auto found = std::ranges::find(items, id, &PvpArenaUnlockItemData::Id);
    return found == items.end() ? nullptr : &*found;
}

PvpArenaUnlockItemData& PvpArenaDataHandler::FindOrAdd(std::string_view id) {
    if (const auto* known = Find(id)) return const_cast<PvpArenaUnlockItemData&>(*known);
    return PvpArenaPersistentData.UnlockItemsData.emplace_back(PvpArenaUnlockItemData{std::string(id)});
}

bool PvpArenaDataHandler::IsUnlocked(std::string_view id, int adsPrice) const {
    const auto* item = Find(id);
    return item && (item->IsUnlocked || item->WatchedAds >= adsPrice);
}

int PvpArenaDataHandler::GetWatchedAds(std::string_view id) const {
    const auto* item = Find(id);
    return item ? item->WatchedAds : 0;
}

void PvpArenaDataHandler::AddWatchedAd(std::string_view id) {
    ++FindOrAdd(id).WatchedAds;
    SaveData();
}

void PvpArenaDataHandler::UnlockCharacter(std::string_view id) {
    FindOrAdd(id).IsUnlocked = true;
    UpdatePlayerLevel();
    SaveData();
}

// Items that the player has only begun to earn count too.
void PvpArenaDataHandler::UpdatePlayerLevel() {
    const int items = int(PvpArenaPersistentData.UnlockItemsData.size());
    const int level = std::max(DefaultPlayerLevel, items - _defaultCharactersCount + 1);
    if (std::exchange(PvpArenaPersistentData.Level, level) != level) PlayerLevelChanged->Raise();
}

// --- Battles ---

void PvpArenaDataHandler::AddWins(int wins) {
    PvpArenaPersistentData.Wins += wins;
    SaveData();
}

void PvpArenaDataHandler::AddScorePoints(int points) {
    PvpArenaPersistentData.ScorePoints += points;
    SaveData();
}

void PvpArenaDataHandler::SaveMoney(int money) {
    PvpArenaPersistentData.Money = money;
    SaveData();
}

// --- Leaderboard ---

void PvpArenaDataHandler::SavePvpArenaPlayerData(std::vector<PvpArenaPlayerData> players) {
    PvpArenaPersistentData.PlayersData = std::move(players);
    SaveData();
}

void PvpArenaDataHandler::SetPlayerLeaderboardRank(int position) {
    PvpArenaPersistentData.LeaderboardPosition = position;
    SaveData();
}

}  // namespace game
