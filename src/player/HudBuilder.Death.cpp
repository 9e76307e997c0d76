// The death screen: statistics of the life that ended, and buttons to go on.

#include "player/HudBuilder.h"

#include "core/Glyphs.h"
#include "engine/base/World.h"
#include "modes/arena/pvp/PvpArenaDoors.h"
#include "modes/party/maze/MazeSpawner.h"
#include "player/DeathObject.h"
#include "player/DeathScreenMain.h"
#include "player/GamePlayStatsTracker.h"
#include "player/KeyCap.h"
#include "player/NewQuestion.h"
#include "player/RespawnButton.h"

namespace game::HudBuilder {

using namespace Widgets;

namespace {

InfoStatDisplay& AddFigure(GameObject& list, const char* name, const char* title, InfoStatDisplay::StatType type) {
    auto& row = Place(list, name);
    row.SetSizeDelta({400, 44});
    Label(row.gameObject, "Title", title, 24, {0, 0.5f}).GetRect().Stretch(16, 0, 0, 0);
    auto& value = Label(row.gameObject, "Value", "0", 28, {1, 0.5f});
    value.GetRect().Stretch(0, 0, 16, 0);
    value.color = Accent;
    auto& figure = row.gameObject.AddComponent<InfoStatDisplay>();
    figure._type = type;
    figure._value = value;
    return figure;
}

// Adds a button for mazes: the player goes on at the place of death, and the monsters of the maze sleep, too.
void AddSleepForMaze(GameObject& window, DeathObject* body) {
    auto& button = MakeButton(window, "ContinueWithBazookaButton", "Go on while everyone sleeps", ControlColor);
    button.GetComponent<CanvasRect>()->Pin(top, {0, -256}, {400, 68});
    auto& ad = Picture(button.gameObject, "Ad", Glyph("play"));
    ad.GetRect().Pin({0, 0.5f}, {16, 0}, {32, 32});
    auto& go = button.gameObject.AddComponent<ContinueWithBazookaButton>();
    go.deathObject = body;
    button.OnClick.Add(go, &ContinueWithBazookaButton::Click);
}

}  // namespace

void AddDeathScreen(Hud& hud, GamePlayStatsTracker& stats, DeathObject* body, bool inRoom) {
    auto& screen = Panel(hud.main.gameObject, "DeathScreen", {0.12f, 0.02f, 0.03f, 0.5f}, 1);
    screen.GetRect().Stretch();
    AddMenuButton(screen.gameObject, inRoom);
    auto& window = Panel(screen.gameObject, "Window");
    const bool inMaze = body && FindComponent<MazeSpawner>(true);
    const float lift = inMaze ? 80 : 0;  // room for one more button
    window.GetRect().Pin({1, 1}, {-120, -84}, {480, 480 + lift});
    auto& title = Label(window.gameObject, "Title", "You died", 44);
    title.GetRect().Pin(top, {0, -20}, {440, 60});
    title.color = Danger;
    auto& list = Panel(window.gameObject, "Figures", {0, 0, 0, 0.2f});
    list.GetRect().Pin({0.5f, 0}, {0, 24}, {400, 200});
    list.gameObject.AddComponent<VerticalLayout>().spacing = 4;
    // A gamepad begins to choose at the largest control. That must not be a button: the player may still be jumping.
    list.gameObject.AddComponent<Selectable>().pressedScale = 1;
    using enum InfoStatDisplay::StatType;
    auto& info = window.gameObject.AddComponent<GamePlayInfoUI>();
    info._aliveTime = AddFigure(list.gameObject, "AliveTime", "Time alive", Time);
    info._killedEnemies = AddFigure(list.gameObject, "KilledEnemies", "Enemies beaten", Value);
    info._spawnedItems = AddFigure(list.gameObject, "SpawnedItems", "Things placed", Value);
    info._bulletsShot = AddFigure(list.gameObject, "BulletsShot", "Shots fired", Value);
    stats._ui = info;

    // The buttons lie above the places where thumbs fire, aim and jump.
    const auto respawn = [&](const char* name, const char* text, Color color, float y, bool withBazooka) {
        auto& button = MakeButton(window.gameObject, name, text, color);
        button.GetComponent<CanvasRect>()->Pin(top, {0, y}, {400, 68});
        auto& made = button.gameObject.AddComponent<RespawnButton>();
        made.deathObject = body;
        made.withBazooka = withBazooka;
        button.OnClick.Add(made, &RespawnButton::Click);
        return Ref<GameObject>(button.gameObject);
    };
    const char* startAgain = inRoom ? "Start again" : "Clear the map and start again";
    const auto start = respawn("RespawnButton", startAgain, Accent, -96, false);
    if (body || inRoom) respawn("RespawnWithBazookaButton", "Go on with a rocket launcher", ControlColor, -176, true);
    AddKey(*start, "Enter");
    if (inMaze) AddSleepForMaze(window.gameObject, body);
    if (inRoom) AddArenaOfferToDeathScreen(screen.gameObject);
    NewQuestion::Add(screen.gameObject);  // one of the buttons clears the map
    hud.main.deathScreen = screen.gameObject.AddComponent<DeathScreenMain>();
    screen.gameObject.SetActive(false);
}

}  // namespace game::HudBuilder
