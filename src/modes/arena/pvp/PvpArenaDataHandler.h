/*
 * Keeps the arena's saved progress: unlocked fighters, money, battle results and the leaderboard.
 * Readers get const access through Data(), and each change goes through a method of
 * PvpArenaDataHandler, which edits the one record held in _data. Level is stored and not computed
 * on reading, so fighters must be unlocked through UnlockCharacter to keep it current.
 */
#pragma once

#include <string>
#include <vector>

#include "core/JSONDataService.h"
#include "core/StoredRecord.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {

// Made when the first ad for an item is watched or the item is unlocked; no record means locked
// with no ads watched.
struct PvpArenaUnlockItemData {
    std::string Id;  // of the item
    int WatchedAds = 0;
    // May stay false for a fighter earned by ads, as the handler's IsUnlocked also accepts enough
    // WatchedAds.
    bool IsUnlocked = false;

    RECORD_FIELDS(Id, WatchedAds, IsUnlocked)
};

// A row of the leaderboard.
struct PvpArenaPlayerData {
    std::string Nickname;
    int Level = 0;
    int Score = 0;
    bool IsCurrentPlayer = false;

    RECORD_FIELDS(Nickname, Level, Score, IsCurrentPlayer)
};

struct PvpArenaPersistentData {
    std::vector<PvpArenaUnlockItemData> UnlockItemsData;
    int Money = 0;  // copy of PvpArenaHandler::Money
    int Level = 1;
    int Wins = 0;
    int ScorePoints = 0;
    int LeaderboardPosition = 0;                  // 1 is the top; 0: no place yet
    std::vector<PvpArenaPlayerData> PlayersData;  // the rivals, best first

    RECORD_FIELDS(UnlockItemsData, Money, Level, Wins, ScorePoints, LeaderboardPosition, PlayersData)
};

// Stores the player's progress in the arena. Every change is saved at once.
class PvpArenaDataHandler {
public:
    static constexpr int DefaultPlayerLevel = 1;
    // Shared by all handlers; UnlockCharacter raises it only if the level differs from before.
    static inline Static<Event<>> PlayerLevelChanged;

    explicit PvpArenaDataHandler(int defaultCharactersCount)
        : _data(std::make_shared<JSONDataService>(), PersistentDataPath::PvpArenaDataPath),
          _defaultCharactersCount(defaultCharactersCount) {}

    const PvpArenaPersistentData& Data() const { return *_data; }

    // --- Items ---
    bool IsUnlocked(std::string_view id, int adsPrice) const;
    int GetWatchedAds(std::string_view id) const;
    void AddWatchedAd(std::string_view id);
    void UnlockCharacter(std::string_view id);

    // --- Battles ---
    int GetPlayerLevel() const { return Data().Level; }
    int GetWins() const { return Data().Wins; }
    int GetScorePoints() const { return Data().ScorePoints; }
    void AddWins(int wins);
    void AddScorePoints(int points);
    void SaveMoney(int money);

    // --- Leaderboard ---
    int PlayerRank() const { return Data().LeaderboardPosition; }
    const std::vector<PvpArenaPlayerData>& GetPlayersData() const { return Data().PlayersData; }
    void SavePvpArenaPlayerData(std::vector<PvpArenaPlayerData> players);
    void SetPlayerLeaderboardRank(int position);

private:
    // Null if the item has no record; the pointer is valid only until the list of records changes.
    const PvpArenaUnlockItemData* Find(std::string_view id) const;

    StoredRecord<PvpArenaPersistentData> _data;
    // Subtracted from the number of records, so that the fighters everybody owns do not raise the
    // level.
    int _defaultCharactersCount;
};

}  // namespace game
