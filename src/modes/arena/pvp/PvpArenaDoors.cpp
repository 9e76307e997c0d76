/*
 * Leads the player into the arena from the menu's button, from a window in the menu and from a
 * card on the death screen. The Add functions build the widgets and hand them to the components,
 * whose Wake connects the clicks. Both offers share PvpArenaTryPopupUI and differ by _isMenu: the
 * menu's one waits for the daily rewards window to close and then shows itself, while the other is
 * simply part of its screen. All ways end in the loader of PvpArenaHandler.
 */
#include "modes/arena/pvp/PvpArenaDoors.h"

#include "core/Analytics.h"
#include "core/GameStatus.h"
#include "core/Glyphs.h"
#include "economy/daily/DailyRewardsManager.h"
#include "engine/anim/Tween.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Preferences.h"
#include "engine/render/Palette.h"
#include "menu/MenuKit.h"
#include "menu/NewFeatureAlert.h"
#include "modes/arena/pvp/PvpArenaHandler.h"
#include "online/session/AskBeforeLeaving.h"
#include "services/AnalticsManager.h"

namespace game {

using PellionCOnline::Analytics::Analytics;
using QuorvantCOnline::Interface::NewFeatureAlert::NewFeatureAlert;

// --- The menu's button ---

static constexpr const char* clicked = "PvpArenaFirstTime";

bool PvpArenaButton::IsSaveButtonClicked() { return Preferences().GetInt(clicked) == 1; }

void PvpArenaButton::SaveButtonClicked() {
    Preferences().SetInt(clicked, 1);
    Preferences().Save();
}

// The alert is marked as viewed and the click is saved even if there is no arena handler to load
// the map.
void PvpArenaButton::PvpArenaButtonClick() {
    if (auto* arena = PvpArenaHandler::Instance()) arena->PvpArenaLoader->LoadPvpArenaMap(PvpArenaLoader::ArenaMap);
    if (_newFeatureAlert) _newFeatureAlert->SetViewed();
    if (!IsSaveButtonClicked()) SaveButtonClicked();
}

// --- The offer ---

static constexpr const char* offeredInSession = "PvpArenaPopup_Session";

void PvpArenaTryPopupUI::Wake() {
    _tryButton->OnClick.Add(*this, &PvpArenaTryPopupUI::TryButtonClick);
    // The offer on the death screen has no close button.
    if (_closeButton) _closeButton->OnClick.Add(*this, &PvpArenaTryPopupUI::Hide);
}

void PvpArenaTryPopupUI::OnEnable() {
    if (_isMenu) DailyRewardsManager::OnWindowClosed->Add(*this, &PvpArenaTryPopupUI::TryToShow);
}

void PvpArenaTryPopupUI::OnDisable() { DailyRewardsManager::OnWindowClosed->RemoveAll(*this); }

void PvpArenaTryPopupUI::TryToShow() {
    const int session = Analytics::SessionNumber();
    // Session 1 is too early. In session 2 the stored number is below 2, so the offer appears, and
    // Show stores 2; a further close of the rewards window then finds 2 < 2 false until session 3.
    if (session >= 2 && Preferences().GetInt(offeredInSession) < session) StartRoutine(ShowSoon());
}

Routine PvpArenaTryPopupUI::ShowSoon() {
    co_await Seconds(0.2f);
    Show();
}

void PvpArenaTryPopupUI::Show() {
    _bg->SetActive(true);
    _panel->SetActive(true);
    Tweens::Kill(*_canvasGroup);
    _canvasGroup->alpha = 0;
    Tweens::Fade(*_canvasGroup, 1, 0.5f).Ease(Ease::Linear);
    Preferences().SetInt(offeredInSession, Analytics::SessionNumber());
    Preferences().Save();
    AnalticsManager::SendEvent("pvp_arena_popup", "shown");
}

void PvpArenaTryPopupUI::Hide() {
    _bg->SetActive(false);
    Tweens::Kill(*_canvasGroup);
    // The shade goes at once, but the panel must stay active until its fade ends.
    Tweens::Fade(*_canvasGroup, 0, 0.4f).Ease(Ease::Linear).OnComplete([this] { _panel->SetActive(false); });
}

void PvpArenaTryPopupUI::TryButtonClick() {
    TarnwickOnline::AskBeforeLeaving([self = Ref(*this)] {
        // The offer may be gone by the time this runs, so the callback holds a Ref and tests it.
        if (!self) return;
        // On the death screen the fields that Hide uses are empty.
        if (self->_isMenu) self->Hide();
        self->StartPvpArena();
        self->_isMenu ? AnalticsManager::SendEvent("pvp_arena_popup", "try_button")
                      : AnalticsManager::SendEvent("pvp_arena_death_screen", "play_button");
    });
}

void PvpArenaTryPopupUI::StartPvpArena() {
    auto* arena = PvpArenaHandler::Instance();
    if (!arena) return;
    auto& loader = *arena->PvpArenaLoader;
    // Only a player who comes from the death screen of an online room takes the multiplayer way;
    // the menu's offer uses the plain one even while online.
    if (GameStatus::IsOnline() && !_isMenu)
        loader.LoadPvpArenaMapFromMultiplayer(PvpArenaLoader::ArenaMap);
    else
        loader.LoadPvpArenaMap(PvpArenaLoader::ArenaMap);
}

// --- Building the buttons and windows ---

using namespace Widgets;
using namespace MenuKit;

static Color ArenaColor() { return *PaletteColor("orange-"); }

void AddArenaButton(GameObject& home) {
    Button& button = BigButton(home, "PvpArenaButton", "Arena", Glyph("cup"), ArenaColor());
    // 272 is the width of 256 plus a gap of 16, so two steps and the margin of 48 put x at -592.
    RectOf(button).Pin({1, 0}, {-48 - 2 * 272, 132}, {256, 76});  // in the row of buttons that open other modes
    Image& badge = Plate(button.gameObject, "NewBadge", Danger, 14);
    badge.isTarget = false;
    badge.GetRect().Pin({1, 1}, {8, 12}, {68, 36});
    Label(badge.gameObject, "Text", "NEW", 18).GetRect().Stretch(0, 4, 0, 0);
    auto& alert =
        badge.gameObject.AddComponent<NewFeatureAlert>([](NewFeatureAlert& made) { made.SaveKey = "PvpArena"; });
    button.gameObject.AddComponent<PvpArenaButton>()._newFeatureAlert = alert;
}

// Adds two cards that face each other, as a picture of the fight.
static void AddFighters(GameObject& parent, float y, float size) {
    // Everything scales with size: at 110, the cards lie 77 to either side and are 132 high, so
    // from y = -106 they end at about -238, just above the text at -254.
    const auto add = [&](const char* name, const char* color, const char* icon, float x, float turn) {
        Image& card = Plate(parent, name, *PaletteColor(color), 18);
        card.isTarget = false;
        card.GetRect().Pin(Top, {x * size, y}, {size, size * 1.2f});
        card.transform.SetLocalRotation(Quaternion::Euler(0, 0, turn));
        Picture(card.gameObject, "Icon", Glyph(icon)).GetRect().Stretch(size / 5, size / 4, size / 5, size / 6);
    };
    add("Ours", "blue", "shield", -0.7f, 6);
    add("Theirs", "red", "melee", 0.7f, -6);
}

void AddArenaOffer(GameObject& menu) {
    CanvasRect& root = Place(menu, "ArenaOffer");
    root.Stretch();
    Image& shade = Cover(root.gameObject, "Shade");
    Image& plate = Plate(root.gameObject, "Window", Board, 28);
    plate.GetRect().SetSizeDelta({600, 440});
    Title(plate.gameObject, "Title", "Fight in the arena!", 42).GetRect().Pin(Top, {0, -24}, {540, 60});
    AddFighters(plate.gameObject, -106, 110);
    Label(plate.gameObject, "Text", "Place your fighters,\nand beat one opponent after the other.", 22)
        .GetRect()
        .Pin(Top, {0, -254}, {520, 64});
    Button& go = BigButton(plate.gameObject, "ArenaOfferTryButton", "Try it", Glyph("play"), Accent);
    RectOf(go).Pin(Bottom, {0, 26}, {300, 84});
    Button& close = IconButton(plate.gameObject, "ArenaOfferCloseButton", Glyph("close"));
    RectOf(close).Pin(UpperRight, {20, 20}, {68, 68});
    // Wake needs _tryButton and OnEnable needs _isMenu, so the fields are set in this callback and
    // not after AddComponent.
    root.gameObject.AddComponent<PvpArenaTryPopupUI>([&](PvpArenaTryPopupUI& offer) {
        offer._isMenu = true;
        offer._tryButton = go;
        offer._closeButton = close;
        offer._canvasGroup = plate.gameObject.AddComponent<CanvasGroup>();
        offer._panel = plate.gameObject;
        offer._bg = shade.gameObject;
    });
    // Only the children are switched off. The component sits on the root, which stays active and
    // so keeps listening for the rewards window.
    shade.gameObject.SetActive(false);
    plate.gameObject.SetActive(false);
}

void AddArenaOfferToDeathScreen(GameObject& screen) {
    Image& plate = Plate(screen, "ArenaOffer", Board, 28);
    plate.GetRect().Pin({0, 1}, {120, -84}, {360, 360});  // the button lies above the thumb that walks
    Title(plate.gameObject, "Title", "Had enough?", 34).GetRect().Pin(Top, {0, -18}, {330, 48});
    AddFighters(plate.gameObject, -84, 84);
    Label(plate.gameObject, "Text", "Let others fight for you.", 21).GetRect().Pin(Top, {0, -200}, {330, 40});
    Button& go = BigButton(plate.gameObject, "ArenaOfferPlayButton", "To the arena", Glyph("cup"), ArenaColor());
    RectOf(go).Pin(Bottom, {0, 24}, {312, 84});
    // Leaves _isMenu false, so this offer does not subscribe to the rewards window.
    plate.gameObject.AddComponent<PvpArenaTryPopupUI>([&](PvpArenaTryPopupUI& offer) { offer._tryButton = go; });
}

}  // namespace game
