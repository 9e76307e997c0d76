// Builds the player's jobs on the play screen, at the left below the title of his role: offers and results, which share
// their place with all pop-ups of the city, and a line for each accepted job.

#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "modes/RoomModeRules.h"
#include "modes/roleplay/quests/QuestManager.h"
#include "modes/roleplay/quests/QuestsScreen.h"
#include "online/session/chat/OverChat.h"
#include "player/HudBuilder.h"
#include "player/KeyCap.h"
#include "player/NewQuestion.h"
#include "player/PlatedText.h"
#include "player/PointerManager.h"
#include "player/PositionSwitcher.h"

namespace game {

namespace {

using namespace Widgets;
using namespace HudBuilder;

constexpr Vector2 popUpPlace{100, -212}, popUpSize{380, 192};

PositionSwitcher& AddPanel(GameObject& parent, const char* name) {
    CanvasRect& place = Place(parent, name);
    place.Pin(upperLeft, popUpPlace, popUpSize);
    place.gameObject.SetActive(false);
    return place.gameObject.AddComponent<PositionSwitcher>([&](PositionSwitcher& mover) {
        mover.openPos = popUpPlace;
        mover.closedPos = {-popUpSize.x - 8, popUpPlace.y};
    });
}

QuestsScreen::QuestPopUp AddPlate(GameObject& panel, const char* name, Color stripe, float lineHeight) {
    Image& plate = Panel(panel, name, PanelColor.WithAlpha(0.94f));
    plate.GetRect().Stretch();
    Image& edge = Panel(plate.gameObject, "Edge", stripe, 4);
    edge.GetRect().Pin(upperLeft, {8, -16}, {8, 48});
    Image& icon = Picture(plate.gameObject, "Icon", nullptr);
    icon.GetRect().Pin(upperLeft, {24, -16}, {48, 48});
    Text& title = Label(plate.gameObject, "Title", "", 24, {0, 0.5f});
    title.GetRect().Pin(upperLeft, {80, -16}, {192, 48});
    title.smallestSize = 14;
    Image& coin = Picture(plate.gameObject, "Coin", DiscSprite());
    coin.GetRect().Pin({1, 1}, {-68, -24}, {32, 32});
    coin.color = Accent;
    Image& rim = Picture(coin.gameObject, "Rim", Glyph("star"));
    rim.GetRect().Stretch(5, 5, 5, 5);
    rim.color = OnAccent;
    Text& reward = Label(plate.gameObject, "Reward", "", 24, {0, 0.5f});
    reward.GetRect().Pin({1, 1}, {-8, -16}, {56, 48});
    reward.smallestSize = 14;
    Text& description = Label(plate.gameObject, "Text", "", 19, {0, 0.5f});
    description.GetRect().Pin(upperLeft, {16, -68}, {348, lineHeight});
    description.smallestSize = 13;
    for (Graphic* part : plate.GetComponentsInChildren<Graphic>(true)) part->isTarget = false;
    return {icon, title, description, reward, plate.gameObject};
}

void AddOffer(GameObject& parent, QuestsScreen& screen) {
    PositionSwitcher& panel = AddPanel(parent, "RPTaskPopup");
    auto& offer = screen.suggestQuestPopUp;
    offer.positionSwitcher = panel;
    offer.popUp = AddPlate(panel.gameObject, "Plate", Accent, 52);
    GameObject& plate = *offer.popUp.pivot;

    Button& yes = MakeButton(plate, "OfferYesButton", "Take it", Accent);
    yes.GetComponent<CanvasRect>()->Pin(lowerRight, {-16, 16}, {200, 52});
    Image& time = Picture(yes.gameObject, "Time", nullptr);
    time.GetRect().Stretch(12, 5, 12, 42);
    time.type = Image::Type::Filled;
    time.color = OnAccent;
    time.isTarget = false;
    offer.confirmBtnFill = time;
    yes.transform.Find("Label")->GetComponent<Text>()->color = OnAccent;
    AddKey(yes.gameObject, "F1");
    Button& no = MakeButton(plate, "OfferNoButton", "No");
    no.GetComponent<CanvasRect>()->Pin(lowerLeft, {16, 16}, {132, 52});
    AddKey(no.gameObject, "F2");
    NewQuestion::Add(plate);
    yes.OnClick.Add(screen, [&screen] { screen.ConfirmOrRejectQuest(true); });
    no.OnClick.Add(screen, [&screen] { screen.ConfirmOrRejectQuest(false); });
}

void AddResult(GameObject& parent, QuestsScreen& screen) {
    PositionSwitcher& panel = AddPanel(parent, "RPTaskResult");
    auto& result = screen.questFinishedPopUp;
    result.positionSwitcher = panel;
    result.questComplitedPopUp = AddPlate(panel.gameObject, "Done", Color::Hex(0x5BE03A), 52);
    result.questFailedPopUp = AddPlate(panel.gameObject, "Failed", Danger, 52);
    const auto write = [](const QuestsScreen::QuestPopUp& popUp, const char* text, Color color) {
        Text& verdict = Label(*popUp.pivot, "Verdict", text, 28);
        verdict.GetRect().Pin({0.5f, 0}, {0, 16}, {348, 44});
        verdict.color = color;
        verdict.isTarget = false;
    };
    write(result.questComplitedPopUp, "Job done", Color::Hex(0x5BE03A));
    write(result.questFailedPopUp, "Job failed", Danger);
}

void AddLines(GameObject& parent, QuestsScreen& screen) {
    CanvasRect& lines = Place(parent, "RPTaskLines");
    lines.Pin(upperLeft, popUpPlace, {420, 160});
    auto& column = lines.gameObject.AddComponent<VerticalLayout>();
    column.left = 10;
    column.spacing = 4;
    screen.objectivesTxtsParent = lines;
    Text& line = PlatedText::Add(lines.gameObject, "Line", 21, {0, 0.5f});
    line.GetRect().SetSizeDelta({410, 32});
    line.gameObject.SetActive(false);
    screen.objectivesTxtPrefab = line;
}

const PlayLayer jobs(432, "Jobs", [](Scene& scene) {
    const auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen || !IsRoomOf(GameMode::RolePlay)) return;
    CanvasRect& place = Place(*hud->mainPlayScreen, "QuestsScreen");
    place.Stretch();
    place.gameObject.AddComponent<TarnwickOnline::OverChat>();
    CanvasRect& tasks = Place(place.gameObject, "RPTaskPopupCont");
    tasks.Stretch();
    // The open chat covers the lines of the jobs, but not the offers, as the time to answer them is limited.
    CanvasRect& lines = Place(*hud->mainPlayScreen, "RPTaskLinesCont");
    lines.Stretch();
    lines.transform.SetAsFirstSibling();
    auto& screen = place.gameObject.AddComponent<QuestsScreen>([&](QuestsScreen& made) {
        AddLines(lines.gameObject, made);
        AddResult(tasks.gameObject, made);
        AddOffer(tasks.gameObject, made);  // lies over results, as the time to answer is limited
    });
    GameObject::Create("Quest Manager").AddComponent<QuestManager>([&](QuestManager& manager) {
        manager.questsScreen = screen;
        manager.pointerManager = Ref<PointerManager>(FindComponent<PointerManager>(scene));
    });
});

}  // namespace

}  // namespace game
