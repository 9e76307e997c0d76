/*
 * Plays a made-up search for an opponent and prepares the battle behind it. There are two ways
 * through: for a new map, the loader calls Show and later OnOpponentFound, which spawns the
 * enemies; for the next battle on the same map, SearchOpponent waits, announces the opponent and
 * resets the map itself. Both end in HideDelayed, which closes the window after the opponent has
 * been visible for a while. Build creates the window in code and has to run before any of this.
 */
#include "modes/arena/pvp/PvpArenaLoadingWindow.h"

#include "core/Glyphs.h"
#include "core/Saves.h"
#include "engine/anim/Tween.h"
#include "engine/base/Coroutine.h"
#include "engine/render/Palette.h"
#include "menu/MenuKit.h"
#include "modes/arena/pvp/NicknameGenerator.h"
#include "modes/arena/pvp/PvpArenaArcsMap.h"
#include "modes/arena/pvp/PvpArenaGameUI.h"
#include "modes/arena/pvp/PvpArenaHandler.h"
#include "modes/arena/pvp/PvpArenaParts.h"
#include "modes/arena/pvp/PvpArenaUnitsHandler.h"
#include "modes/arena/pvp/SpawnSpotsHandler.h"
#include "player/Character.h"

namespace game {

using PellionCOnline::Saves::Saves;

void PvpArenaLoadingWindow::Show() {
    const auto& arena = *PvpArenaHandler::Instance();
    // Cancels a pending HideDelayed from the last search, which would otherwise close the window
    // soon after it opens again.
    hiding.Stop();
    _content->SetActive(true);
    _pvpArenaPlayerInfo->RedrawUI(Saves::Current().Nickname, arena.PvpArenaDataHandler->GetPlayerLevel());
    _pvpArenaAreaProgress->RedrawUI(arena.CurrentStage());
    ScaleInObjects();
    _opponentSearchingText->SetActive(true);
    _opponentFoundText->SetActive(false);
}

void PvpArenaLoadingWindow::Hide() {
    for (const auto& part : {_content, _opponentSearchingText, _opponentFoundText}) part->SetActive(false);
}

void PvpArenaLoadingWindow::ScaleInObjects() {
    _opponentInfo->gameObject.SetActive(false);
    _searchingInfo->gameObject.SetActive(true);
    ScaleIn(*_playerInfo, 0);
    ScaleIn(*_vsTransform, 0.25f);
    ScaleIn(*_searchingInfo, 0.4f);
}

void PvpArenaLoadingWindow::ScaleIn(Transform& card, float delay) {
    // An earlier animation of the same card would go on changing the scale, so it is stopped
    // before the card shrinks to zero.
    Tweens::Kill(card);
    card.SetLocalScale(Vector3::Zero);
    Tweens::Scale(card, 1, 0.6f).Ease(_scaleInEase).Delay(delay).RealTime();
}

void PvpArenaLoadingWindow::GenerateRandomOpponentInfo() {
    auto& arena = *PvpArenaHandler::Instance();
    // The opponent gets the player's own level. Name and level are kept in the arena handler, so
    // they remain available after the window is closed.
    arena.CurrentOpponentLevel = arena.PvpArenaDataHandler->GetPlayerLevel();
    arena.CurrentOpponentNickname = NicknameGenerator::GetRandomNickname();
    _pvpArenaOpponentInfo->RedrawUI(arena.CurrentOpponentNickname, arena.CurrentOpponentLevel);
}

// Swaps the search card for a new opponent and starts the countdown to hide. Pass false if the
// caller spawns the enemies itself, as SearchOpponent does after it has reset the spots.
void PvpArenaLoadingWindow::OnOpponentFound(bool spawnEnemies) {
    constexpr float shown = 2.8f;  // seconds
    GenerateRandomOpponentInfo();
    _searchingInfo->gameObject.SetActive(false);
    _opponentInfo->gameObject.SetActive(true);
    ScaleIn(*_opponentInfo, 0);
    _opponentFoundText->SetActive(true);
    _opponentSearchingText->SetActive(false);
    // The enemies get the same 2.8 seconds for which the window remains visible.
    if (auto* units = PvpArenaUnitsHandler::Instance(); units && spawnEnemies) units->SpawnEnemyUnits(shown);
    // Restarts the countdown, so the window closes 2.8 seconds after the latest call.
    hiding.Stop();
    hiding = StartRoutine(HideDelayed(shown));
}

Routine PvpArenaLoadingWindow::HideDelayed(float delay) {
    co_await RealSeconds(delay);
    Hide();
}

void PvpArenaLoadingWindow::StartSearchingCoroutine() {
    // Drops a search that is still running, so that two of them cannot each spawn enemies. This
    // does not open the window; that takes Show.
    searching.Stop();
    searching = StartRoutine(SearchOpponent());
}

Routine PvpArenaLoadingWindow::SearchOpponent() {
    co_await RealSeconds(3);
    // From here the window covers the screen for 2.8 more seconds, while the steps below reset the
    // map without a further wait.
    OnOpponentFound(false);
    if (auto* units = PvpArenaUnitsHandler::Instance()) {
        if (const auto& spots = units->_spawnSpotsHandler) {
            spots->RefreshActiveSpotsForAllPlayers();
            spots->ShowSpotsHolder();
        }
        units->SetDeselectedViewCurrentSpot();
        units->ResetCurrentSpot();
        // Comes after the spots are refreshed and the selection is reset. The delay is 0 here,
        // unlike on a newly loaded map.
        units->SpawnEnemyUnits(0);
    }
    if (const auto map = PvpArenaArcsMap::Instance())
        map->SetArcsForAreaProgress(PvpArenaHandler::Instance()->CurrentStage());
    if (auto* screens = PvpArenaGameUI::Instance()) {
        screens->ShowDefaultButtons();
        screens->ShowAreaProgress();
    }
    if (const auto player = Ombrevo::Kestrune::Character::Instance()) player->SetPosAndRotToSpawnPoint_PvpArena();
}

// --- Building the window ---

namespace {

using namespace Widgets;
using namespace MenuKit;

constexpr Vector2 playerCardSize{340, 300};

GameObject& AddCard(GameObject& parent, const char* name, Color color, float x) {
    Image& card = Plate(parent, name, color, 28);
    // Cards at -280 and 280 are 340 wide, so their inner edges lie 110 from the middle. The plate
    // between them reaches 58 to each side, which leaves gaps of 52.
    card.GetRect().Pin(Middle, {x, -10}, playerCardSize);
    return card.gameObject;
}

PvpArenaPlayerInfo& AddPlayerCard(GameObject& parent, const char* name, const char* color, float x) {
    // The colour must be a name that the palette knows, as the result is used directly.
    GameObject& card = AddCard(parent, name, *PaletteColor(color), x);
    Image& disc = Picture(card, "Disc", DiscSprite());
    disc.GetRect().Pin(Top, {0, -30}, {130, 130});
    disc.color = Color::Black.WithAlpha(0.2f);
    Picture(disc.gameObject, "Icon", Glyph("friends")).GetRect().Stretch(26, 26, 26, 26);
    // The disc ends 30 + 130 = 160 below the top edge, so the name starts just under it, at 172.
    return ArenaParts::AddPlayerInfo(card, 34, -172);
}

Text& AddHeadline(GameObject& parent, const char* name, const char* text) {
    Text& headline = Title(parent, name, text, 52);
    headline.GetRect().Pin(Top, {0, -70}, {1000, 80});
    // Both headlines take the same place, so they start hidden, and Show and OnOpponentFound
    // switch on one at a time.
    headline.gameObject.SetActive(false);
    return headline;
}

}  // namespace

void PvpArenaLoadingWindow::Build() {
    if (Instance()) return;
    Canvas& canvas = CreateCanvas("PvpArenaLoadingWindow", 150);
    GameObject& content = Ground(canvas.gameObject);
    canvas.gameObject.AddComponent<PvpArenaLoadingWindow>([&](PvpArenaLoadingWindow& window) {
        window._content = content;
        window._opponentSearchingText = AddHeadline(content, "Searching", "Looking for an opponent").gameObject;
        window._opponentFoundText = AddHeadline(content, "Found", "Opponent found!").gameObject;
        window._opponentFoundText->GetComponent<Text>()->color = Accent;
        window._pvpArenaPlayerInfo = AddPlayerCard(content, "Player", "blue-", -280);
        window._playerInfo = window._pvpArenaPlayerInfo->transform;
        window._pvpArenaOpponentInfo = AddPlayerCard(content, "Opponent", "red-", 280);
        window._opponentInfo = window._pvpArenaOpponentInfo->transform;
        // Lies exactly where the opponent's card does, as just one of the two is visible at a
        // time.
        GameObject& search = AddCard(content, "Search", Board, 280);
        Spinner(search, "Spinner", 110);
        window._searchingInfo = search.GetTransform();
        Image& versus = Plate(content, "Versus", Accent, 40);
        versus.GetRect().Pin(Middle, {0, -10}, {116, 104});
        Text& letters = Label(versus.gameObject, "Text", "VS", 48);
        letters.GetRect().Stretch(0, Lip, 0, 0);
        letters.color = OnAccent;
        window._vsTransform = versus.transform;
        window._pvpArenaAreaProgress = ArenaParts::AddAreaProgress(content);
        // AddAreaProgress sets the size but no position, so the window pins it to the bottom here.
        window._pvpArenaAreaProgress->GetComponent<CanvasRect>()->Pin(Bottom, {0, 70}, {242, 84});
    });
    // Hides the content alone. The component sits on the canvas object, which stays active, so the
    // window can still be found and can run its coroutines.
    content.SetActive(false);
}

}  // namespace game
