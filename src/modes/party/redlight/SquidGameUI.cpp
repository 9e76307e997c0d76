#include "modes/party/redlight/SquidGameUI.h"

#include <utility>

#include "core/PlayLayer.h"
#include "engine/base/World.h"
#include "engine/render/Palette.h"
#include "modes/RoomModeRules.h"
#include "modes/party/redlight/SquidGameHandler_GreenRedLightRoom.h"
#include "modes/party/redlight/SquidGameRoomHelper.h"
#include "player/ChangeWeaponPanel.h"
#include "player/HudBuilder.h"
#include "player/Tutorial.h"

namespace game {

// Hides the beginners' guide, which would point at buttons that appear only later.
void SquidGameUI::Start() {
    if (auto* guide = FindComponent<Tutorial>(true)) guide->gameObject.SetActive(false);
    const auto* weapons = ChangeWeaponPanel::Instance();
    if (!weapons || IsRoomOf(GameMode::BuildBattle)) return;
    for (const auto& tool : {weapons->gravyGunButton, weapons->toolsButton})
        if (tool) _objectsToHide.emplace_back(tool->gameObject);
}

void SquidGameUI::Update() {
    using State = GreenRedLightGameState;
    const auto handler = SquidGameHandler_GreenRedLightRoom::Instance();
    if (!handler) return;
    for (const auto& [timer, state] :
         {std::pair(_prepareTimer, State::Preparation), {_gameTimer, State::Game}, {_breakTimer, State::Break}}) {
        timer->SetActive(handler->Is(state));
        if (handler->Is(state)) timer->RedrawTimer(int(handler->TimeLeft()));
    }
    // Players who have reached the finish may move as they like.
    const bool isThere = handler->LocalPlayer && handler->LocalPlayer->CrossedFinishLine();
    _goal->SetText(isThere ? "You made it!" : "Reach the owl's nest!");
    _greenLight->SetActive(handler->Is(State::Game) && !handler->RedLightEnabled() && !isThere);
    _redLight->SetActive(handler->RedLightEnabled() && !isThere);
    // Shows the buttons only once, when the break begins: some of them are hidden again when the player drives.
    const bool shows = handler->Is(State::Break), hasShown = std::exchange(showsButtons, shows);
    for (const auto& each : _objectsToHide)
        if (each && !(shows && hasShown)) each->SetActive(shows);
}

namespace {

using namespace Widgets;

TimerUI& AddTimer(GameObject& parent, const char* name, const char* title) {
    auto& panel = Panel(parent, name, PanelColor);
    panel.isTarget = false;
    panel.GetRect().Pin(HudBuilder::top, {0, -34}, {230, 72});
    auto& heading = Label(panel.gameObject, "Title", title, 17, {0.5f, 1});
    heading.GetRect().Stretch(0, 0, 0, 6);
    heading.isTarget = false;
    auto& time = Label(panel.gameObject, "Time", "", 34);
    time.GetRect().Stretch(0, 0, 0, 20);
    time.isTarget = false;
    panel.gameObject.SetActive(false);
    return panel.gameObject.AddComponent<TimerUI>([&](TimerUI& timer) { timer._timeText = time; });
}

GameObject& AddLight(GameObject& parent, const char* name, const char* word, Color color) {
    auto& light = Panel(parent, name, color);
    light.isTarget = false;
    light.GetRect().Pin(HudBuilder::top, {0, -112}, {150, 44});
    auto& text = Label(light.gameObject, "Text", word, 24);
    text.GetRect().Stretch();
    text.isTarget = false;
    light.gameObject.SetActive(false);
    return light.gameObject;
}

void BuildScreen(Scene& scene) {
    const auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen || !SquidGameRoomHelper::IsSquidGameMode()) return;
    GameObject& screen = *hud->mainPlayScreen;
    auto& area = Place(screen, "SquidGameUI");
    area.Stretch();
    area.gameObject.AddComponent<SquidGameUI>([&](SquidGameUI& made) {
        made._prepareTimer = AddTimer(area.gameObject, "PrepareTimer", "The run begins in");
        made._gameTimer = AddTimer(area.gameObject, "GameTimer", "");
        made._goal = made._gameTimer->transform.Find("Title")->GetComponent<Text>();
        made._breakTimer = AddTimer(area.gameObject, "BreakTimer", "Time to build");
        made._greenLight = AddLight(area.gameObject, "GreenLight", "RUN!", *PaletteColor("green"));
        made._redLight = AddLight(area.gameObject, "RedLight", "STOP!", Danger);
        if (const Transform* catalogue = screen.GetTransform().FindChildByName("Catalogue"))
            made._objectsToHide.emplace_back(catalogue->gameObject);
    });
}

const PlayLayer layer(395, "Red And Green Light", BuildScreen);

}  // namespace

}  // namespace game
