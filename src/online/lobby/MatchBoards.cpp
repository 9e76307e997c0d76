// The windows over the play screen of a match: the leaderboard, the choice of a team, votes, and the score.

#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "core/WindowOverGame.h"
#include "modes/RoomModeRules.h"
#include "modes/arena/TeamBattle.h"
#include "online/lobby/Leaderboard.h"
#include "online/lobby/TeamSelector.h"
#include "online/session/bl_Extensions.h"
#include "online/session/level/bl_DeathZone.h"
#include "online/session/match/MatchScorePanel.h"
#include "online/session/match/bl_KickVotation.h"
#include "online/session/match/bl_KickVotationUI.h"
#include "online/session/match/bl_ScoreboardPopUpMenu.h"
#include "player/HudBuilder.h"
#include "player/KeyCap.h"
#include "player/NewQuestion.h"

namespace game::TarnwickOnline {

namespace {

using namespace Widgets;
using namespace HudBuilder;

constexpr Vector2 left{0, 0.5f}, right{1, 0.5f}, bottom{0.5f, 0};
constexpr float rowHeight = 36;

// A window that stays open when the player dies.
class LastingWindow : public Component {
public:
    void OnEnable() override { Input().CoverGame(true); }
    void OnDisable() override { Input().CoverGame(false); }
};

// Adds a screen that covers the game, so that keys and fingers only reach what lies on it.
template <class T> GameObject& AddScreen(GameObject& parent, const char* name) {
    auto& screen = Panel(parent, name, {0.1f, 0.11f, 0.17f, 0.6f}, 1);
    screen.GetRect().Stretch();
    screen.gameObject.SetActive(false);
    screen.gameObject.AddComponent<T>();
    return screen.gameObject;
}

Text& AddText(GameObject& parent, const char* name, std::string_view text, float size, Vector2 corner, Vector2 place,
              Vector2 area, Vector2 alignment = middle) {
    auto& label = Label(parent, name, text, size, alignment);
    label.GetRect().Pin(corner, place, area);
    label.smallestSize = 12;
    label.isTarget = false;
    return label;
}

Button& AddChoice(GameObject& parent, const char* name, const char* text, Vector2 place, Vector2 size, Color color) {
    auto& button = MakeButton(parent, name, text, color);
    button.GetComponent<CanvasRect>()->Pin(bottom, place, size);
    return button;
}

// Lets a gamepad select this text. Its selection begins at the largest control, and while the player can only wait,
// that must not be the button to the menu: he may still be pressing the button for jumping.
void MakeSelectable(GameObject& text) {
    text.GetComponent<Text>()->isTarget = true;
    text.AddComponent<Selectable>();
}

// --- The leaderboard ---

// Places of the figures in a row, from its right edge.
constexpr float killsAt = -88, deathsAt = -12;

GameObject& AddRow(GameObject& parent) {
    auto& button = MakeButton(parent, "LeaderboardItem", "");
    GameObject& row = button.gameObject;
    button.GetComponent<CanvasRect>()->SetSizeDelta({0, rowHeight});
    auto& item = row.AddComponent<LeaderboardItem>();
    item._background = row.GetComponent<Image>();
    item._rankLabel = AddText(row, "Rank", "", 20, left, {8, 0}, {36, rowHeight});
    item._nicknameLabel = button.transform.Find("Label")->GetComponent<Text>();
    item._nicknameLabel->GetRect().Stretch(56, 0, 168, 0);
    item._nicknameLabel->SetAlignment(left);
    item._nicknameLabel->SetFontSize(20);
    item._nicknameLabel->smallestSize = 12;
    const auto figure = [&](const char* name, float x) -> Text& {
        auto& holder = Panel(row, name, {0, 0, 0, 0.25f}, 8);
        holder.isTarget = false;
        holder.GetRect().Pin(right, {x, 0}, {64, rowHeight - 8});
        item._labelHolders.emplace_back(holder);
        auto& text = Label(holder.gameObject, "Text", "", 20);
        text.GetRect().Stretch();
        text.isTarget = false;
        return text;
    };
    item._killsLabel = figure("Kills", killsAt);
    item._deathsLabel = figure("Deaths", deathsAt);
    row.SetActive(false);
    return row;
}

// Adds a list with a headline that begins `below` canvas units under the top of `parent`. Returns the parent of the
// rows.
GameObject& AddColumn(GameObject& parent, float width, float below) {
    auto& line = Place(parent, "Headline");
    line.Pin(top, {0, -below}, {width, 24});
    AddText(line.gameObject, "Kills", "Kills", 16, right, {killsAt, 0}, {64, 24});
    AddText(line.gameObject, "Deaths", "Deaths", 16, right, {deathsAt, 0}, {64, 24});
    auto& list = MakeScrollView(parent, "Items");
    list.GetComponent<CanvasRect>()->Stretch(16, 16, 16, below + 28);
    return list.content->gameObject;
}

Leaderboard::TeamsRootPreset AddTeam(GameObject& window, const char* name, float x) {
    constexpr float width = 460;
    auto& area = Panel(window, name);
    area.GetRect().Pin(top, {x, -72}, {width + 32, 420});
    auto& header = Panel(area.gameObject, "Header", ControlColor);
    header.GetRect().Pin(top, {0, -8}, {width, 48});
    AddText(header.gameObject, "Name", name, 26, left, {16, 0}, {240, 48}, left);
    auto& holder = Panel(header.gameObject, "TeamKills", ControlColor, 8);
    holder.GetRect().Pin(right, {-8, 0}, {84, 40});
    auto& kills = AddText(holder.gameObject, "Text", "0", 28, middle, {}, {84, 40});
    return {AddColumn(area.gameObject, width, 60), header, holder, kills};
}

void AddLeaderboard() {
    Canvas& canvas = CreateCanvas("Leaderboard", 23);
    auto& board = canvas.gameObject.AddComponent<Leaderboard>();
    const auto addClose = [&](GameObject& window, const char* name) -> Button& {
        auto& close = MakeIconButton(window, name, Glyph("close"));
        close.GetComponent<CanvasRect>()->Pin(upperRight, {-8, -8}, {56, 56});
        close.OnClick.Add(board, &Leaderboard::Hide);
        return close;
    };

    constexpr float width = 620;
    board._defaultWindow = AddScreen<WindowOverGame>(canvas.gameObject, "Players");
    auto& list = Panel(*board._defaultWindow, "Window");
    list.GetRect().Pin(middle, {}, {width + 32, 560});
    AddText(list.gameObject, "Title", "Players", 30, top, {0, -12}, {400, 48});
    board._defaultItemsRoot = AddColumn(list.gameObject, width, 64);
    addClose(list.gameObject, "LeaderboardCloseButton");

    board._teamsWindow = AddScreen<LastingWindow>(canvas.gameObject, "Teams");
    auto& teams = Place(*board._teamsWindow, "Window");
    teams.Pin(middle, {}, {1040, 640});
    board._teamsAlphaRoot = AddTeam(teams.gameObject, "Alpha", -256);
    board._teamsDeltaRoot = AddTeam(teams.gameObject, "Delta", 256);
    board._teamCloseButton = addClose(teams.gameObject, "TeamsCloseButton");
    board._teamFinishTitle = AddText(teams.gameObject, "Title", "", 38, top, {0, -4}, {800, 60});
    board._teamFinishTitle->color = Accent;
    teams.gameObject.AddComponent<CanvasGroup>();
    board._teamFinishTitle->gameObject.AddComponent<NewQuestion>();
    board._teamFinishTitle->gameObject.SetActive(false);

    constexpr Vector2 wide{320, 64};
    auto& restart = AddChoice(teams.gameObject, "TeamRestartButton", "", {160, 52}, wide, Accent);
    const auto look = [&](const char* text) {
        auto& label = AddText(restart.gameObject, text, text, 24, middle, {}, wide);
        label.color = OnAccent;
        return Ref<GameObject>(label.gameObject);
    };
    board._teamRestartButtonDefault = look("Next round");
    board._teamRestartButtonWait = look("Wait for the host");
    MakeSelectable(*board._teamRestartButtonWait);
    restart.OnClick.Add(board, &Leaderboard::TeamRestart);
    board._teamRestartButton = restart;
    auto& finish = AddChoice(teams.gameObject, "TeamFinishButton", "Main menu", {-160, 52}, {280, 64}, ControlColor);
    finish.OnClick.Add([] { Leaderboard::GoToMenu(); });
    auto& track = Panel(finish.gameObject, "Track", {0, 0, 0, 0.35f}, 4);
    track.GetRect().Pin(bottom, {0, 6}, {248, 8});
    track.isTarget = false;
    board._menuTimer = Picture(track.gameObject, "MenuTimer", nullptr);
    board._menuTimer->GetRect().Stretch();
    board._menuTimer->type = Image::Type::Filled;
    board._menuTimer->color = Accent;
    board._teamFinishButton = finish;
    for (const auto& button : {board._teamFinishButton, board._teamRestartButton}) button->gameObject.SetActive(false);

    auto& loader = Panel(canvas.gameObject, "Loader");
    loader.GetRect().Pin(middle, {}, {360, 80});
    AddText(loader.gameObject, "Text", "The next round begins", 24, middle, {}, {340, 60});
    board._teamsRestartLoader = loader.gameObject;
    loader.gameObject.SetActive(false);
    board.itemTemplate = AddRow(canvas.gameObject);
}

void AddPlayerMenu() {
    Canvas& canvas = CreateCanvas("PlayerMenu", 25);
    auto& window = Panel(canvas.gameObject, "Window", {0.1f, 0.11f, 0.17f, 0.97f});
    window.GetRect().Pin(middle, {}, {280, 176});
    auto& menu = canvas.gameObject.AddComponent<bl_ScoreboardPopUpMenu>();
    menu.content = window.gameObject;
    menu.nameText = AddText(window.gameObject, "Name", "", 22, top, {0, -8}, {256, 36});
    auto& kick = AddChoice(window.gameObject, "KickVoteButton", "Vote to remove", {0, 72}, {248, 52}, Danger);
    kick.OnClick.Add([self = Ref(menu)] { self->OnOptionClicked(0); });
    menu.options.push_back({.OptionButton = kick});
    auto& close = AddChoice(window.gameObject, "PlayerMenuCloseButton", "Back", {0, 12}, {248, 52}, ControlColor);
    close.OnClick.Add([self = Ref(menu)] { self->SetActive(false); });
    window.gameObject.SetActive(false);
    window.gameObject.AddComponent<WindowOverGame>();
}

// --- Teams ---

void AddTeamSelector() {
    Canvas& canvas = CreateCanvas("TeamSelector", 22);
    auto& selector = canvas.gameObject.AddComponent<TeamSelector>();
    selector.panel = AddScreen<LastingWindow>(canvas.gameObject, "Teams");
    GameObject& screen = *selector.panel;
    AddText(screen, "Title", "Choose your team", 44, top, {0, -90}, {720, 64});
    const auto addLine = [&](const char* name, const char* text) -> Text& {
        Text& line = AddText(screen, name, text, 26, top, {0, -160}, {720, 40});
        line.color = Accent;
        return line;
    };
    selector._waitTitle = addLine("Wait", "The host chooses first");
    MakeSelectable(selector._waitTitle->gameObject);
    selector.timeLeft = addLine("TimeLeft", "");
    const auto add = [&](const char* name, const char* text, TeamType team, Team color, float x) {
        auto& button = MakeButton(screen, name, text, bl_Extensions::GetTeamColor(color));
        button.GetComponent<CanvasRect>()->Pin(middle, {x, 0}, {300, 180});
        button.transform.Find("Label")->GetComponent<Text>()->SetFontSize(40);
        button.OnClick.Add([self = Ref(selector), team] { self->SetTeam(team); });
        selector.choices.emplace_back(button);
    };
    add("TeamAlphaButton", "Alpha", TeamType::Alpha, Team::Team1, -170);
    add("TeamDeltaButton", "Delta", TeamType::Delta, Team::Team2, 170);
    auto& leave = AddChoice(screen, "TeamLeaveButton", "Main menu", {0, 84}, {280, 64}, ControlColor);
    leave.OnClick.Add([] { TeamSelector::Leave(); });
    auto& track = Panel(leave.gameObject, "Track", {0, 0, 0, 0.35f}, 4);
    track.GetRect().Pin(bottom, {0, 6}, {248, 8});
    track.isTarget = false;
    selector._menuTimer = Picture(track.gameObject, "MenuTimer", nullptr);
    selector._menuTimer->GetRect().Stretch();
    selector._menuTimer->type = Image::Type::Filled;
    selector._menuTimer->color = Accent;
}

// --- Votes ---

// The window for votes lies above the other boards, and dead players can vote, too.
void AddVote() {
    GameObject& screen = CreateCanvas("KickVote", 24).gameObject;
    auto& window = Panel(screen, "Window", PanelColor.WithAlpha(0.97f));
    window.GetRect().Pin(top, {0, -88}, {320, 148});
    window.isTarget = false;
    auto& ui = screen.AddComponent<bl_KickVotationUI>();
    ui.Window = window.gameObject;
    ui.TitleText = AddText(window.gameObject, "Title", "", 16, top, {0, -6}, {300, 24});
    ui.VotingText = AddText(window.gameObject, "Question", "", 22, top, {0, -30}, {300, 34});
    ui.YesText = AddText(window.gameObject, "Yes", "0", 26, top, {-80, -64}, {80, 30});
    ui.YesText->color = {0.45f, 0.85f, 0.4f};
    ui.NoText = AddText(window.gameObject, "No", "0", 26, top, {80, -64}, {80, 30});
    ui.NoText->color = Danger;
    ui.VoteConfirmation = AddText(window.gameObject, "Confirmation", "", 20, bottom, {0, 10}, {300, 32});
    auto& buttons = Place(window.gameObject, "Buttons");
    buttons.Pin(bottom, {0, 6}, {300, 44});
    ui.KeyInfoUI = buttons.gameObject;
    NewQuestion::Add(buttons.gameObject);
    const auto add = [&](const char* name, const char* text, const char* key, float x, bool yes) {
        auto& button = AddChoice(buttons.gameObject, name, text, {x, 0}, {140, 44}, ControlColor);
        AddKey(button.gameObject, key);
        button.OnClick.Add([yes] {
            if (const auto vote = bl_KickVotation::Instance()) vote->Vote(yes);
        });
    };
    add("VoteYesButton", "Yes", "F1", -76, true);
    add("VoteNoButton", "No", "F2", 76, false);
    window.gameObject.SetActive(false);
}

// --- The score ---

// The leader's panel is drawn at twice its size, so its font size is small.
void AddScore(GameObject& screen) {
    auto& area = Place(screen, "MatchScore");
    area.Pin(top, {0, -34}, {320, 56});
    auto& score = area.gameObject.AddComponent<MatchScorePanel>();
    auto& leader = Panel(area.gameObject, "Leader", Color::White.WithAlpha(0.8f), 5);
    leader.GetRect().Pin(top, {}, {110, 26});
    leader.transform.SetLocalScale(Vector3::One * 2);
    leader.isTarget = false;
    score.ScoreText = Label(leader.gameObject, "Text", "", 7);
    score.ScoreText->GetRect().Stretch(4, 1, 4, 1);
    score.ScoreText->color = ControlColor;
    score.leader = leader.gameObject;
    auto& teams = Place(area.gameObject, "Teams");
    teams.Stretch();
    const auto add = [&](const char* name, Team team, float x) -> Text& {
        auto& panel = Panel(teams.gameObject, name, bl_Extensions::GetTeamColor(team));
        panel.GetRect().Pin(top, {x, 0}, {88, 52});
        panel.isTarget = false;
        auto& text = Label(panel.gameObject, "Text", "0", 32);
        text.GetRect().Stretch();
        return text;
    };
    score.Team1ScoreText = add("Team1", Team::Team1, -50);
    score.Team2ScoreText = add("Team2", Team::Team2, 50);
    score.teams = teams.gameObject;
    for (const auto& part : {score.leader, score.teams}) part->SetActive(false);
}

void AddKillZoneWarning(GameObject& screen) {
    auto& panel = Panel(screen, "KillZone", {0.3f, 0.03f, 0.03f, 0.85f});
    panel.GetRect().Pin(middle, {0, 130}, {400, 96});
    panel.isTarget = false;
    auto& warning = screen.AddComponent<KillZoneWarning>();
    warning.text = Label(panel.gameObject, "Text", "", 24);
    warning.text->GetRect().Stretch(8, 4, 8, 4);
    warning.content = panel.gameObject;
    panel.gameObject.SetActive(false);
}

void BuildBoards(Scene& scene) {
    const auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen) return;
    GameObject& screen = *hud->mainPlayScreen;
    AddLeaderboard();
    AddPlayerMenu();
    AddVote();
    AddKillZoneWarning(screen);
    if (IsRoomOf(GameMode::Shooter5x5))
        AddTeamSelector();
    else if (!IsRoomOf(GameMode::Soccer))  // in soccer only goals count
        AddScore(screen);
    AddCorner(screen, "LeaderboardButton", "cup", "F4", upperRight, {-104, -20}).OnClick.Add([] {
        if (const auto board = Leaderboard::Instance()) board->Show();
    });
}

const PlayLayer boards(395, "Match Boards", BuildBoards);

}  // namespace

}  // namespace game::TarnwickOnline
