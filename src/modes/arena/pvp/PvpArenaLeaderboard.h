#pragma once

#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "modes/arena/pvp/PvpArenaDataHandler.h"

namespace game {

class PvpArenaLeaderboardItem : public Component {
public:
    Ref<Text> _rankText, _nicknameText, _levelText, _scoreText;
    std::vector<Ref<Image>> _backgroundImages;
    Color _defaultPlayerColor, _currentPlayerColor;
    Ref<Image> _crownImage;
    std::vector<Color> _crowns;  // colours for the first places

    void Redraw(int rank, const std::string& nickname, int level, int score, bool isCurrentPlayer);
};

// Ranks the player among invented rivals. The best ones are listed; a player below them has a separate row at the
// bottom. The player's rank never gets worse.
class PvpArenaLeaderboard : public Component {
public:
    Ref<GameObject> _content;
    Ref<CanvasGroup> _canvasGroup;
    Ref<Button> _closeButton;
    Ref<GameObject> _emptyItemSpace;  // between the list and the player's own row
    Ref<PvpArenaLeaderboardItem> _playerOverlayItem;
    Ref<GameObject> _playerOverlayContainer;
    Ref<Transform> _itemsContainer;
    Ref<ScrollView> _list;
    Ref<GameObject> _leaderboardItemPrefab;

    void Show();
    void Hide();
    void Redraw();

    // --- Places (PvpArenaLeaderboard.Ranks.cpp) ---
    void RecalculateLeaderboardRanks();
    static std::vector<PvpArenaPlayerData> GeneratePlayersData();
    // The score that the player needs to move up from this rank.
    int GetUpperPlayerScore(int playerRank) const;

private:
    static constexpr int _playersVisibleCount = 20;
    static constexpr int _lastPlace = 250;
    static constexpr int _topScorePlaces = 50;

    void SpawnLeaderboardItems();
    void RedrawLeaderboardItems();
    int LowestVisibleScore() const { return _playersData.empty() ? 0 : _playersData.back().Score; }
    int ScoreDifferenseToLastPlace() const;
    int ScoreDifferenseBetweenHiddenPlaces(int playerRank) const;
    static int RoundDownToTen(int value) { return value / 10 * 10; }

    std::vector<Ref<PvpArenaLeaderboardItem>> _leaderboardItems;
    std::vector<PvpArenaPlayerData> _playersData;  // the rivals, best first
};

}  // namespace game
