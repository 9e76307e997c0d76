// Panels above the play screen in team battles and boss fights: time and kills of a round, the countdown to the next
// boss, and the boss's hit points.
#include "core/FixedViews.h"
#include "core/PlayLayer.h"
#include "modes/RoomModeRules.h"
#include "modes/arena/KillOrDieController.h"
#include "modes/arena/KillOrDieUI.h"
#include "modes/arena/TeamKills.h"
#include "online/session/bl_Extensions.h"
#include "player/HudBuilder.h"

namespace game {

namespace {

using namespace Widgets;
using namespace HudBuilder;
using TarnwickOnline::bl_Extensions;
using TarnwickOnline::Team;

constexpr float below = 88;  // offset that leaves room for the coins at the top

Text& AddText(GameObject& parent, const char* name, float size) {
    auto& text = Label(parent, name, "", size);
    text.GetRect().Stretch();
    text.isTarget = false;
    return text;
}

void AddTeamKills(GameObject& screen) {
    auto& area = Place(screen, "TeamKills");
    area.Pin(top, {0, -below}, {328, 52});
    const auto addTeam = [&](const char* name, const char* letter, Team team, float x) {
        auto& panel = Panel(area.gameObject, name, bl_Extensions::GetTeamColor(team));
        panel.isTarget = false;
        panel.GetRect().Pin(middle, {x, 0}, {96, 52});
        auto& outline = Panel(panel.gameObject, "Outline", Color::White);
        outline.sprite = FrameSprite();
        outline.GetRect().Stretch(-3, -3, -3, -3);
        outline.isTarget = false;
        auto& title = Label(panel.gameObject, "Team", letter, 13, {0.5f, 1});
        title.GetRect().Stretch(0, 0, 0, 3);
        title.isTarget = false;
        auto& kills = AddText(panel.gameObject, "Kills", 30);
        kills.GetRect().Stretch(0, 0, 0, 10);
        kills.SetText("0");
        return TeamKills::KillsHolderPreset{kills, outline.gameObject};
    };
    auto& clock = Panel(area.gameObject, "Timer");
    clock.isTarget = false;
    clock.GetRect().Pin(middle, {}, {112, 44});
    GameObject::Create("Team Kills").AddComponent<TeamKills>([&](TeamKills& rounds) {
        rounds._alphaTeamKills = addTeam("Alpha", "Alpha", Team::Team1, -112);
        rounds._deltaTeamKills = addTeam("Delta", "Delta", Team::Team2, 112);
        rounds._timerLabel = AddText(clock.gameObject, "Text", 28);
        rounds.panel = area.gameObject;
    });
    area.gameObject.SetActive(false);
}

void AddBossPanel(GameObject& screen) {
    auto& back = Panel(screen, "BossHealth", {0.1f, 0.1f, 0.16f, 0.85f});
    back.isTarget = false;
    back.GetRect().Pin(top, {0, -below}, {480, 32});
    auto& bar = Picture(back.gameObject, "Bar", nullptr);
    bar.color = Danger;
    bar.GetRect().Stretch(5, 5, 5, 5);
    bar.type = Image::Type::Filled;
    bar.isTarget = false;
    auto& timer = Panel(screen, "BossTimer");
    timer.isTarget = false;
    timer.GetRect().Pin(top, {0, -below}, {260, 72});
    auto& title = Label(timer.gameObject, "Title", "The next boss comes in", 17, {0.5f, 1});
    title.GetRect().Stretch(0, 0, 0, 6);
    title.isTarget = false;
    auto& number = AddText(timer.gameObject, "Text", 34);
    number.GetRect().Stretch(0, 0, 0, 20);
    GameObject& object = GameObject::Create("Kill Or Die UI");
    object.AddComponent<KillOrDieUI>([&](KillOrDieUI& ui) {
        ui.healthbar = bar;
        ui.healthBarBack = back.gameObject;
        ui.timer = timer.gameObject;
        ui.timerTxt = number;
    });
    object.AddComponent<NetworkView>().SetId(FixedView::KillOrDieScreen);
    for (Image* panel : {&back, &timer}) panel->gameObject.SetActive(false);
    GameObject::Create("Kill Or Die").AddComponent<KillOrDieController>();
}

// These panels would lie over the messages to the player.
void LowerMessages(const GameObject& screen) {
    if (Transform* message = screen.GetTransform().Find("Message"))
        message->GetComponent<CanvasRect>()->SetAnchoredPosition({0, -192});
}

void BuildPanels(Scene& scene) {
    const auto* hud = FindComponent<MainUIManager>(scene);
    const bool teams = IsRoomOf(GameMode::Shooter5x5), bosses = IsRoomOf(GameMode::KillOrDie);
    if (!hud || !hud->mainPlayScreen || !(teams || bosses)) return;
    teams ? AddTeamKills(*hud->mainPlayScreen) : AddBossPanel(*hud->mainPlayScreen);
    LowerMessages(*hud->mainPlayScreen);
}

const PlayLayer panels(397, "Battle Panels", BuildPanels);

}  // namespace

}  // namespace game
