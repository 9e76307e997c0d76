// Invents the rivals and their scores, and computes the player's rank.
#include <algorithm>

#include "engine/base/World.h"
#include "modes/arena/pvp/NicknameGenerator.h"
#include "modes/arena/pvp/PvpArenaHandler.h"
#include "modes/arena/pvp/PvpArenaLeaderboard.h"

namespace game {

// Invents the listed rivals, with scores so high that no player reaches them within a week.
std::vector<PvpArenaPlayerData> PvpArenaLeaderboard::GeneratePlayersData() {
    const int reward = PvpArenaHandler::Instance()->Config->WinScorePointsReward;
    std::vector<PvpArenaPlayerData> rivals;
    while (int(rivals.size()) < _playersVisibleCount) {
        PvpArenaPlayerData rival;
        rival.Nickname = NicknameGenerator::GetRandomNickname();
        // Draws again while the nickname is taken, but at most 50 times, so a small stock of names
        // cannot block the loop. After that a duplicate is accepted.
        for (int draws = 0; draws < 50 && std::ranges::count(rivals, rival.Nickname, &PvpArenaPlayerData::Nickname) > 0;
             ++draws)
            rival.Nickname = NicknameGenerator::GetRandomNickname();
        rival.Level = Random().Range(130, 151);
        // With a reward of 10, a rival of level 130 scores at least 2.8 * 1300 = 3640.
        rival.Score = RoundDownToTen(int(Random().Range(2.8f, 3.0f) * float(reward * rival.Level)));
        rivals.push_back(std::move(rival));
    }
    std::ranges::stable_sort(rivals, std::greater(), &PvpArenaPlayerData::Score);
    return rivals;
}

// The score at which the places down to 50 begin. If the last listed rival has 3640, this is 2402.
int PvpArenaLeaderboard::ScoreDifferenseToLastPlace() const { return int(float(LowestVisibleScore()) * 0.66f); }

// The points between two neighbouring unlisted places. With a lowest listed score of 3640, places
// after 50 are 2402 / 200 = 12 apart, and places 21 to 50 are 1237 / 200 = 6 apart. Listed places
// give 0, as they use the rivals' real scores.
int PvpArenaLeaderboard::ScoreDifferenseBetweenHiddenPlaces(int playerRank) const {
    constexpr int steps = _lastPlace - _topScorePlaces;
    if (playerRank > _topScorePlaces) return ScoreDifferenseToLastPlace() / steps;
    return playerRank > _playersVisibleCount ? int(float(LowestVisibleScore()) * 0.34f) / steps : 0;
}

int PvpArenaLeaderboard::GetUpperPlayerScore(int playerRank) const {
    if (playerRank < 2 || _playersData.empty()) return 0;
    // Rank 2 looks at index 0, and rank 21 at index 19, the last listed rival.
    if (playerRank <= _playersVisibleCount + 1)
        return _playersData[std::min(playerRank - 2, int(_playersData.size()) - 1)].Score;
    const int step = ScoreDifferenseBetweenHiddenPlaces(playerRank);
    // With the same numbers, rank 51 needs 2402 and rank 50 needs 2408. Below them, rank 52 needs
    // 199 * 12 = 2388 and rank 250 needs 12, so the needed score rises with each place.
    if (playerRank <= _topScorePlaces + 1)
        return ScoreDifferenseToLastPlace() + step * (_topScorePlaces + 1 - playerRank);
    return std::max(_lastPlace + 1 - playerRank, 1) * step;
}

void PvpArenaLeaderboard::RecalculateLeaderboardRanks() {
    auto& progress = *PvpArenaHandler::Instance()->PvpArenaDataHandler;
    // Rivals are generated once and then saved, so the player meets the same ones at each opening.
    if (progress.GetPlayersData().empty()) progress.SavePvpArenaPlayerData(GeneratePlayersData());
    _playersData = progress.GetPlayersData();
    std::ranges::stable_sort(_playersData, std::greater(), &PvpArenaPlayerData::Score);
    const int known = progress.PlayerRank();
    // Starts from the saved rank, or from the last place if none is known, and only climbs. With
    // steps of 12 and a score of 30, the player passes 250 (12) and 249 (24) and stops at 248,
    // which needs 36.
    int place = known > 0 && known < _lastPlace ? known : _lastPlace;
    while (place >= 2 && progress.GetScorePoints() >= GetUpperPlayerScore(place)) --place;
    progress.SetPlayerLeaderboardRank(place);
}

}  // namespace game
