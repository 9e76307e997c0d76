// The screens for roles in the role-play city: the window where the player chooses one, the role's title on the play
// screen with the buttons beside it, and the offer of another profession.

#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "core/TemplateOnce.h"
#include "core/WindowOverGame.h"
#include "economy/CoinsCounter.h"
#include "menu/MenuButton.h"
#include "menu/MenuKit.h"
#include "modes/RoomModeRules.h"
#include "modes/roleplay/ChangeProfessionPopup.h"
#include "modes/roleplay/ChangeRoleButtonTutor.h"
#include "modes/roleplay/ProfessionPanel.h"
#include "modes/roleplay/RPStartWindow.h"
#include "modes/roleplay/RoleplayWorkStateButton.h"
#include "player/HudBuilder.h"
#include "player/KeyCap.h"
#include "player/PanelWidgets.h"
#include "player/PlatedText.h"
#include "scene/AlphaSwitcher.h"

namespace game {

namespace {

using namespace Widgets;
using namespace HudBuilder;

// --- The window ---

constexpr Vector2 panelSize{208, 222};
constexpr float gap = 16;

void AddCoin(GameObject& parent, Vector2 place, float size) {
    Image& coin = Picture(parent, "Coin", DiscSprite());
    coin.GetRect().Pin({0, 0.5f}, place, {size, size});
    coin.isTarget = false;
    Image& star = Picture(coin.gameObject, "Star", Glyph("star"));
    star.GetRect().Stretch(4, 4, 4, 4);
    star.color = Accent;
    coin.color = OnAccent;
}

GameObject& MakeProfessionPanel() {
    GameObject& object = GameObject::CreateTemplate("Profession");
    object.AddComponent<CanvasRect>();
    Image& plate = MenuKit::Plate(object, "Plate");
    plate.GetRect().Stretch();
    Image& ground = Panel(plate.gameObject, "Ground", MenuKit::Key, 14);
    ground.GetRect().Pin(top, {0, -10}, {188, 124});
    ground.isTarget = false;
    Image& picture = Picture(ground.gameObject, "Picture", nullptr);
    picture.GetRect().Pin({0.5f, 0}, {0, 0}, {124, 124});
    picture.isTarget = false;
    Text& title = Label(plate.gameObject, "Title", "", 22);
    title.GetRect().Pin(top, {0, -136}, {188, 30});
    title.smallestSize = 14;
    Image& price = Panel(plate.gameObject, "Price", Accent, 10);
    price.GetRect().Pin({0.5f, 0}, {0, 14}, {140, 38});
    price.isTarget = false;
    AddCoin(price.gameObject, {10, 0}, 26);
    Text& text = Label(price.gameObject, "Text", "", 22);
    text.GetRect().Stretch();
    text.color = OnAccent;
    Image& frame = Picture(object, "Frame", FrameSprite());
    frame.GetRect().Stretch(-4, -4, -4, -4);
    frame.type = Image::Type::Sliced;
    frame.preserveAspect = false;
    frame.color = Accent;
    frame.isTarget = false;
    Image& check = Picture(frame.gameObject, "Check", Glyph("check"));
    check.GetRect().Pin({0.5f, 0}, {0, 18}, {40, 40});
    check.color = Accent;
    check.isTarget = false;
    frame.gameObject.SetActive(false);
    object.AddComponent<Button>().graphic = plate;
    object.AddComponent<ProfessionPanel>([&](ProfessionPanel& made) {
        made.picture = picture;
        made.title = title;
        made.buttonTxt = text;
        made.coin = price.transform.Find("Coin")->gameObject;
        made.selectFrame = frame.gameObject;
        made.selectButton = price.gameObject;
    });
    return object;
}

void BuildWindow() {
    Canvas& canvas = CreateCanvas("Roles", 22);
    Image& shade = MenuKit::Cover(canvas.gameObject, "RoleWindow", {0.086f, 0.094f, 0.18f, 0.88f});
    GameObject& window = shade.gameObject;
    window.SetActive(false);
    window.AddComponent<CanvasGroup>();
    window.AddComponent<WindowOverGame>();
    auto& fade = window.AddComponent<AlphaSwitcher>();
    MenuKit::Title(window, "Title", "Who do you want to be?").GetRect().Pin(top, {0, -22}, {640, 60});
    CoinsCounter::Build(window).GetComponent<CanvasRect>()->Pin(upperRight, {-24, -20}, {180, 64});
    Button& back = MenuKit::IconButton(window, "RoleBackButton", Glyph("back"));
    back.GetComponent<CanvasRect>()->Pin(upperLeft, {24, -16}, {72, 72});
    back.gameObject.AddComponent<Online::MenuButton>();
    // Covers the back button while the player changes his role. It has a name of its own, so that the key that cancels
    // the change can't leave the room when the player chooses his first role.
    Image& wayBackToPlay = Panel(back.gameObject, "RoleKeepButton", Color::Clear);
    wayBackToPlay.GetRect().Stretch();
    wayBackToPlay.gameObject.SetActive(false);

    CanvasRect& panels = Place(window, "Professions");
    panels.Pin(top, {0, -104}, {5 * panelSize.x + 4 * gap, 2 * panelSize.y + gap});
    auto& grid = panels.gameObject.AddComponent<GridLayout>();
    grid.cellSize = panelSize;
    grid.spacing = grid.rowSpacing = gap;
    grid.columns = 5;
    grid.alignment = top;

    Text& warning = Label(window, "Warning", "", 24);
    warning.GetRect().Pin({0.5f, 0}, {0, 104}, {900, 36});
    warning.color = Accent;
    warning.gameObject.SetActive(false);
    Button& go = MenuKit::BigButton(window, "RoleContinueButton", "Continue", Glyph("play"), Accent);
    go.GetComponent<CanvasRect>()->Pin({0.5f, 0}, {0, 22}, {320, 76});
    auto& made = canvas.gameObject.AddComponent<RPStartWindow>([&](RPStartWindow& start) {
        start.professionPanelsParent = panels.transform;
        start.professionPanelPrefab = TemplateOnce("ProfessionPanel", MakeProfessionPanel);
        start.warning = warning;
        start.backgroundSwitcher = fade;
        start.wayBackToPlay = wayBackToPlay.gameObject;
    });
    go.OnClick.Add(made, &RPStartWindow::OnContinueButtonClick);
}

// --- The play screen ---

// Shows the button for changing the role, with its glow, only while the player may do so.
class RoleButton : public Component {
public:
    Ref<GameObject> buttonAndGlow;

    void Update() override {
        const bool shown = RPStartWindow::MayChangeRole();
        if (buttonAndGlow->ActiveSelf() != shown) buttonAndGlow->SetActive(shown);
    }
};

constexpr float titleAt = -156;  // below the player's health, the fuel and the messages

// Adds the title with the player's role. The room's line of text says the same and is moved into it.
void AddTitle(MainUIManager& hud, GameObject& screen) {
    Image& plate = Panel(screen, "RoleTitle");
    plate.GetRect().Pin(upperLeft, {100, titleAt}, {248, 48});
    plate.isTarget = false;
    Image& icon = Picture(plate.gameObject, "Icon", nullptr);
    icon.GetRect().Pin({0, 0.5f}, {4, 0}, {44, 44});
    icon.isTarget = false;
    Transform* line = screen.GetTransform().FindChildByName("NetLimits");
    Text& name = line ? *line->GetComponent<Text>() : Label(plate.gameObject, "Name", "", 18, {0, 0.5f});
    if (auto* plated = name.GetComponent<PlatedText>()) plated->plate = Color::Clear;
    name.transform.SetParent(&plate.transform);
    name.GetRect().Stretch(54, 0, 8, 0);
    name.smallestSize = 12;
    hud.roleTitle.icon = icon;
    hud.roleTitle.name = name;
}

void AddRoleButton(GameObject& screen) {
    CanvasRect& place = Place(screen, "ChangeRole");
    place.Pin(upperLeft, {356, titleAt}, {56, 48});
    CanvasRect& both = Place(place.gameObject, "ButtonAndGlow");
    both.Stretch();
    Image& glow = Picture(both.gameObject, "Glow", DiscSprite());
    glow.GetRect().Stretch(-16, -20, -16, -20);
    glow.color = Accent.WithAlpha(0.4f);
    glow.isTarget = false;
    glow.gameObject.SetActive(false);
    Button& button = MakeIconButton(both.gameObject, "RoleButton", Glyph("shirt"));
    button.GetComponent<CanvasRect>()->Stretch();
    AddKey(button.gameObject, "F3");
    auto& tutor = place.gameObject.AddComponent<ChangeRoleButtonTutor>();
    tutor._glowFx = glow.gameObject;
    button.OnClick.Add(tutor, &ChangeRoleButtonTutor::OnClick);
    button.OnClick.Add([] {
        if (RPStartWindow* window = RPStartWindow::Instance()) window->ShowWindow();
    });
    place.gameObject.AddComponent<RoleButton>().buttonAndGlow = both.gameObject;
}

void AddWorkButton(GameObject& screen) {
    Button& button = MakeIconButton(screen, "WorkStateButton", Glyph("clock"));
    button.GetComponent<CanvasRect>()->Pin(upperLeft, {420, titleAt}, {56, 48});
    AddKey(button.gameObject, "F8");
    auto* icon = button.transform.Find("Icon")->GetComponent<Image>();
    icon->GetRect().Pin({0.5f, 0}, {-6, 4}, {24, 24});  // leaves room for the key's name
    Text& text = Label(button.gameObject, "State", "", 13);
    text.GetRect().Pin(top, {0, -2}, {52, 18});
    auto& state = button.gameObject.AddComponent<RoleplayWorkStateButton>([&](RoleplayWorkStateButton& made) {
        made.stateText = text;
        made.stateIcon = icon;
        made.workStateSprite = Glyph("clock");
        made.restStateSprite = Glyph("moon");
        made.workStateLabel = "At work";  // "Work" would ask for a press, which ends the job offers
        made.restStateLabel = "Resting";
    });
    button.OnClick.Add(state, &RoleplayWorkStateButton::ToggleWorkRestState);
}

void AddOfferOfProfession(GameObject& screen) {
    UIOffer& offer = UIOffer::Build(screen, "ProfessionOffer", nullptr, "", "", "Yes");
    GameObject& plate = offer._canvasGroup->gameObject;
    const auto line = [&](const char* name, const char* text) -> Text& {
        Text& made = Label(plate, name, text, 19, {0, 0.5f});
        made.GetRect().Pin(upperLeft, {16, -68}, {348, 48});
        made.smallestSize = 13;
        return made;
    };
    Text& known = line("Known", "You know this profession. Take it now?");
    Text& price = line("Price", "");
    Text& poor = line("NotEnough", "Not enough coins");
    poor.GetRect().Pin(upperLeft, {80, -52}, {284, 20});
    poor.color = Danger;
    auto& notice = poor.gameObject.AddComponent<CanvasGroup>();
    notice.alpha = 0;
    offer.gameObject.AddComponent<ChangeProfessionPopup>([&](ChangeProfessionPopup& popup) {
        popup._popup = offer;
        popup.picture = plate.GetTransform().Find("Icon")->GetComponent<Image>();
        popup.title = plate.GetTransform().Find("Title")->GetComponent<Text>();
        popup.price = price;
        popup._confirmUI = known.gameObject;
        popup._purchaseUI = price.gameObject;
        popup._notEnoughCoins = notice;
    });
}

// Moves the chat below the pop-ups of the city. When it is open it covers them, but not the player's role.
void MoveChat(GameObject& screen) {
    Transform* chat = screen.GetTransform().Find("QuickChat");
    auto* size = chat ? chat->GetComponent<ScaleSwitcher>() : nullptr;
    if (!size) return;
    size->closedScale = {360, 88};  // room for three lines
    size->openScale = {440, 300};
    auto* rect = chat->GetComponent<CanvasRect>();
    rect->SetPivot({0, 0});
    rect->SetAnchoredPosition({100, -512});
    rect->SetSizeDelta(size->openScale);
    chat->GetComponent<Image>()->color = PanelColor.WithAlpha(0.9f);
}

void BuildRoles(Scene& scene) {
    auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen || !IsRoomOf(GameMode::RolePlay)) return;
    GameObject& screen = *hud->mainPlayScreen;
    AddTitle(*hud, screen);
    AddRoleButton(screen);
    AddWorkButton(screen);
    AddOfferOfProfession(screen);
    MoveChat(screen);
    BuildWindow();
}

const PlayLayer roles(430, "Roles", BuildRoles);

}  // namespace

}  // namespace game
