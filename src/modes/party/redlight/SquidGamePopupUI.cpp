#include "modes/party/redlight/SquidGamePopupUI.h"

#include <algorithm>

#include "core/Analytics.h"
#include "core/Glyphs.h"
#include "core/Saves.h"
#include "economy/daily/DailyRewardsManager.h"
#include "engine/anim/Tween.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Preferences.h"
#include "engine/render/Palette.h"
#include "menu/MenuKit.h"
#include "modes/arena/pvp/PvpArenaDoors.h"
#include "online/lobby/GameMode.h"
#include "online/lobby/MainMenu.h"
#include "online/lobby/MultiplayerWindow.h"

namespace game {

static constexpr const char* offered = "SquidGamePopup";

void SquidGamePopupUI::Wake() {
    _tryButton->OnClick.Add(*this, &SquidGamePopupUI::OnTryButtonClicked);
    _closeButton->OnClick.Add(*this, &SquidGamePopupUI::OnCloseButtonClicked);
}

void SquidGamePopupUI::OnEnable() { DailyRewardsManager::OnWindowClosed->Add(*this, &SquidGamePopupUI::TryToShow); }

void SquidGamePopupUI::OnDisable() { DailyRewardsManager::OnWindowClosed->RemoveAll(*this); }

// Not in the first session, which has enough other windows.
void SquidGamePopupUI::TryToShow() {
    const auto online = TarnwickOnline::MainMenu::Instance();
    if (online && !online->IsMultiplayerEnabled) return;
    const bool isNewcomer = PellionCOnline::Analytics::Analytics::SessionNumber() < 2;
    if (!isNewcomer && Preferences().GetInt(offered) == 0) StartRoutine(ShowSoon());
}

// Gives way to the arena's offer, and waits until the menu opens again.
Routine SquidGamePopupUI::ShowSoon() {
    co_await Seconds(0.25f);
    const auto offers = FindComponents<PvpArenaTryPopupUI>();
    if (std::ranges::any_of(offers, [](const auto* each) { return each->_isMenu && each->_panel->ActiveSelf(); }))
        co_return;
    Show();
}

void SquidGamePopupUI::Show() {
    _bg->SetActive(true);
    _panel->SetActive(true);
    Tweens::Kill(*_canvasGroup);
    _canvasGroup->alpha = 0;
    Tweens::Fade(*_canvasGroup, 1, 0.5f).Ease(Ease::Linear);
    Preferences().SetInt(offered, 1);
    Preferences().Save();
}

void SquidGamePopupUI::Hide() {
    _bg->SetActive(false);
    Tweens::Kill(*_canvasGroup);
    Tweens::Fade(*_canvasGroup, 0, 0.4f).Ease(Ease::Linear).OnComplete([this] { _panel->SetActive(false); });
}

void SquidGamePopupUI::OnTryButtonClicked() {
    Hide();
    PellionCOnline::Saves::Saves::Current().LastLobbyMode = int(GameMode::SquidGame);
    if (const auto window = TarnwickOnline::MultiplayerWindow::Instance()) {
        window->SetSquidMode = true;
        window->Show();
    }
}

using namespace Widgets;
using namespace MenuKit;

void AddSquidGamePopup(GameObject& menu) {
    CanvasRect& root = Place(menu, "SquidGamePopupUI");
    root.Stretch();
    Image& shade = Cover(root.gameObject, "Shade");
    Image& plate = Plate(root.gameObject, "Window", Board, 28);
    plate.GetRect().SetSizeDelta({600, 420});
    Title(plate.gameObject, "Title", "The owl is watching!", 42).GetRect().Pin(Top, {0, -24}, {540, 60});
    for (const bool go : {true, false}) {
        Image& light = Plate(plate.gameObject, go ? "Go" : "Stop", go ? *PaletteColor("green") : Danger, 46);
        light.isTarget = false;
        light.GetRect().Pin(Top, {go ? -70.0f : 70.0f, -110}, {92, 92});
    }
    Label(plate.gameObject, "Text", "Run while its tune plays,\nand stand still when it looks.", 22)
        .GetRect()
        .Pin(Top, {0, -226}, {520, 64});
    Button& go = BigButton(plate.gameObject, "SquidGameTryButton", "Play with friends", Glyph("play"), Accent);
    RectOf(go).Pin(Bottom, {0, 26}, {380, 84});
    Button& close = IconButton(plate.gameObject, "SquidGameCloseButton", Glyph("close"));
    RectOf(close).Pin(UpperRight, {20, 20}, {68, 68});
    root.gameObject.AddComponent<SquidGamePopupUI>([&](SquidGamePopupUI& popup) {
        popup._tryButton = go;
        popup._closeButton = close;
        popup._canvasGroup = plate.gameObject.AddComponent<CanvasGroup>();
        popup._panel = plate.gameObject;
        popup._bg = shade.gameObject;
    });
    shade.gameObject.SetActive(false);
    plate.gameObject.SetActive(false);
}

}  // namespace game
