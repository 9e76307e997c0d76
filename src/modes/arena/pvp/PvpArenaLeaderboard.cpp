/*
 * Shows the leaderboard and fills its rows. Each Redraw first updates the rivals and the player's
 * rank, then makes sure that the rows exist, and finally writes the data into them. A player
 * within the listed places is merged into the rivals; otherwise the separate row at the bottom
 * appears. Opening the board hides the arena's default buttons, and closing it brings them back.
 */
#include "modes/arena/pvp/PvpArenaLeaderboard.h"

#include "core/Saves.h"
#include "engine/anim/Tween.h"
#include "engine/base/World.h"
#include "engine/ui/Widgets.h"
#include "modes/arena/pvp/PvpArenaGameUI.h"
#include "modes/arena/pvp/PvpArenaHandler.h"

namespace game {

void PvpArenaLeaderboardItem::Redraw(int rank, const std::string& nickname, int level, int score,
                                     bool isCurrentPlayer) {
    _rankText->SetText(std::to_string(rank));
    _nicknameText->SetText(AsTyped(nickname));
    _levelText->SetText(std::to_string(level));
    _scoreText->SetText(std::to_string(score));
    for (const auto& ground : _backgroundImages)
        ground->color = isCurrentPlayer ? _currentPlayerColor : _defaultPlayerColor;
    // Ranks start at 1, so rank 1 takes the colour at index 0. The number of colours decides how
    // many places get a crown.
    const bool crowned = rank <= int(_crowns.size());
    _crownImage->gameObject.SetActive(crowned);
    if (crowned) _crownImage->color = _crowns[rank - 1];
}

void PvpArenaLeaderboard::Show() {
    if (auto* screens = PvpArenaGameUI::Instance()) screens->HideDefaultButtons();
    _closeButton->gameObject.SetActive(true);
    // Show runs at each opening, so the old handler is removed first; otherwise Hide would be
    // called several times for one click.
    _closeButton->OnClick.Clear();
    _closeButton->OnClick.Add(*this, &PvpArenaLeaderboard::Hide);
    _content->SetActive(true);
    Redraw();
    Tweens::Kill(*_canvasGroup);
    _canvasGroup->alpha = 0;
    Tweens::Fade(*_canvasGroup, 1, 0.4f);
}

void PvpArenaLeaderboard::Hide() {
    if (auto* screens = PvpArenaGameUI::Instance()) screens->ShowDefaultButtons();
    _content->SetActive(false);
}

void PvpArenaLeaderboard::Redraw() {
    // Has to come first, as it fills the rivals and stores the rank that the rows are drawn from.
    RecalculateLeaderboardRanks();
    SpawnLeaderboardItems();
    RedrawLeaderboardItems();
}

void PvpArenaLeaderboard::SpawnLeaderboardItems() {
    // The rows are created once and reused by later redraws.
    if (!_leaderboardItems.empty()) return;
    for (int i = 0; i < _playersVisibleCount; ++i)
        _leaderboardItems.emplace_back(
            Instantiate(*_leaderboardItemPrefab, _itemsContainer.Get()).GetComponent<PvpArenaLeaderboardItem>());
    // The space was in the container before the rows, so it is moved behind them to stay at the
    // end of the list.
    _emptyItemSpace->GetTransform().SetAsLastSibling();
}

void PvpArenaLeaderboard::RedrawLeaderboardItems() {
    const auto& progress = *PvpArenaHandler::Instance()->PvpArenaDataHandler;
    const int place = progress.PlayerRank();
    const PvpArenaPlayerData player{PellionCOnline::Saves::Saves::Current().Nickname, progress.GetPlayerLevel(),
                                    progress.GetScorePoints(), true};
    const bool isVisible = place <= _playersVisibleCount;
    std::vector<PvpArenaPlayerData> rows = _playersData;
    // A player in place 5 goes to index 4 and moves the later rivals down by one. That makes one
    // entry more than there are rows, so the last rival is not drawn.
    if (isVisible) rows.insert(rows.begin() + std::min<size_t>(place - 1, rows.size()), player);
    _emptyItemSpace->SetActive(!isVisible);
    _playerOverlayContainer->SetActive(!isVisible);
    _playerOverlayItem->Redraw(place, player.Nickname, player.Level, player.Score, true);
    for (size_t i = 0; i < _leaderboardItems.size() && i < rows.size(); ++i)
        _leaderboardItems[i]->Redraw(int(i) + 1, rows[i].Nickname, rows[i].Level, rows[i].Score,
                                     rows[i].IsCurrentPlayer);
    // The index is valid because the rank is at least 1 after the recalculation, and at most the
    // number of rows when the player is visible.
    if (_list && isVisible) _list->Show(*_leaderboardItems[place - 1]->GetComponent<CanvasRect>());
}

}  // namespace game
