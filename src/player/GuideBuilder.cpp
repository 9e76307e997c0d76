// Help for new players: a guide through the catalogue to the first fight, and a hint on maps where no actor is awake.

#include "catalogue/KelvaryButton.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "engine/base/World.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Widgets.h"
#include "player/BinocularsButton.h"
#include "player/BouncingUI.h"
#include "player/CircularUiMover.h"
#include "player/FreeCamModeButton.h"
#include "player/MainUIManager.h"
#include "player/MapStartTutorial_UI.h"
#include "player/Tutorial.h"
#include "player/ViewController.h"

namespace game {

using namespace Widgets;

namespace {

bool HasKeys() { return Platform().device.kind == DeviceKind::Computer; }

void AddSigns(GameObject& screen, Tutorial& guide) {
    auto& circle = Picture(screen, "GuideCircle", Glyph("ring"));
    circle.GetRect().Pin({0.5f, 0.5f}, {}, {92, 92});
    circle.color = Accent;
    circle.isTarget = false;
    circle.gameObject.AddComponent<BouncingUI>();
    guide.lightCircle = circle.GetRect();
    auto& finger = Place(screen, "GuideFinger");
    finger.SetSizeDelta({});
    auto& hand = Picture(finger.gameObject, "Hand", RimmedGlyph("hand"));
    hand.GetRect().Pin({0.5f, 0.5f}, {0, -58}, {64, 64});
    hand.isTarget = false;
    hand.gameObject.AddComponent<CircularUiMover>([](CircularUiMover& mover) {
        mover._radius = 8;
        mover._baseSpeed = 5;
    });
    guide.finger = finger;
}

void AddText(GameObject& screen, Tutorial& guide) {
    auto& rim = Panel(screen, "GuideText", Accent, 14);
    // Beside the coins, and above the line in which the catalogue names the chosen item.
    rim.GetRect().Pin({0.5f, 1}, {114, -4}, {480, 50});
    rim.isTarget = false;
    auto& plate = Panel(rim.gameObject, "Plate", PanelColor.WithAlpha(1));
    plate.GetRect().Stretch(3, 3, 3, 3);
    plate.isTarget = false;
    auto& text = Label(plate.gameObject, "Text", "", 24, {0, 0.5f});
    text.GetRect().Stretch(20, 0, 132, 0);
    text.smallestSize = 16;
    guide.text = text;
    auto& skip = MakeButton(plate.gameObject, "GuideSkipButton", "Skip", Color::Clear);
    // The button is larger than it looks, to be easy to hit with a thumb.
    skip.GetComponent<CanvasRect>()->Pin({1, 0.5f}, {-3, 0}, {116, 64});
    auto& face = Panel(skip.gameObject, "Face", ControlColor);
    face.GetRect().Stretch(0, 12, 0, 12);
    face.transform.SetAsFirstSibling();
    face.isTarget = false;
    skip.graphic = face;
    skip.OnClick.Add(guide, &Tutorial::Leave);
}

void BuildGuide(MainUIManager& hud, MainKelvaryPanel& panel) {
    const auto control = [&](Component& root, const char* name) {
        Transform* found = root.transform.FindChildByName(name);
        return Ref<CanvasRect>(found ? found->GetComponent<CanvasRect>() : nullptr);
    };
    const Chapter* enemies = panel.FindChapter(ChapterType::Enemies);
    if (!enemies || !enemies->content || !enemies->button) return;
    Component& window = *panel.transform.Parent();
    const auto items = enemies->content->GetComponentsInChildren<ChooseButton>(true);
    const Ref<CanvasRect> tab(enemies->button->GetComponent<CanvasRect>());
    const Ref<CanvasRect> open = control(hud, "SpawnPanelButton"), close = control(window, "SpawnPanelCloseButton");
    // The fire button is hidden on devices with a keyboard.
    const Ref<CanvasRect> fire = HasKeys() ? control(hud, "Crosshair") : control(hud, "ShootButton");
    // The guide scrolls the page until this item is visible.
    const Ref<CanvasRect> somebody(
        items.empty() ? nullptr : items[std::min<size_t>(37, items.size() - 1)]->GetComponent<CanvasRect>());

    Canvas& canvas = CreateCanvas("Guide", 24);
    // An open catalogue covers the controls of the game, so it has to be closed first.
    if (open)
        if (auto* button = open->GetComponent<KelvaryButton>()) button->cloudTutorial = canvas.gameObject;
    canvas.gameObject.AddComponent<Tutorial>([&](Tutorial& guide) {
        using Action = Tutorial::Action;
        guide.enemiesChapter = enemies->content;
        guide.signs = canvas.gameObject.AddComponent<CanvasGroup>();
        guide.playScreen = hud.canvasGroup;
        guide.steps = {
            {Action::OpenCatalogue, {open}, "Open the catalogue", "SpawnPanelButton", "Q"},
            {Action::ChooseSomebody, {somebody, tab, open}, "Choose somebody"},
            {Action::CloseCatalogue, {close}, "Close the catalogue", "SpawnPanelCloseButton", "Q"},
            {Action::PlaceSomebody, {close, fire}, "Place him here", "ShootButton", "click"},
            {Action::TakeWeapon, {close, control(hud, "WeaponButton1")}, "Take a weapon", "WeaponButton1", "1"},
            {Action::WakeSomebody, {close, fire}, "Wake him and fight", "ShootButton", "click"},
        };
        AddSigns(canvas.gameObject, guide);
        AddText(canvas.gameObject, guide);
    });
}

GameObject& BuildHint(GameObject& screen) {
    auto& holder = Place(screen, "MapStartHint");
    holder.Pin({0.5f, 1}, {114, -58}, {480, 32});  // right below the guide's text
    holder.gameObject.AddComponent<CanvasGroup>();
    auto& plate = Panel(holder.gameObject, "Content");
    plate.GetRect().Stretch();
    plate.isTarget = false;
    auto& text = Label(plate.gameObject, "Text", "Place somebody from the catalogue, and wake him with a shot", 15);
    text.GetRect().Stretch(8, 0, 8, 0);
    text.smallestSize = 12;
    auto& hint = holder.gameObject.AddComponent<MapStartTutorial_UI>();
    hint._content = plate.gameObject;
    hint._canvasGroup = plate.gameObject.AddComponent<CanvasGroup>();
    hint._canvasGroup->blocksPointers = false;
    return holder.gameObject;
}

void BuildGuides(Scene& scene) {
    auto* hud = FindComponent<MainUIManager>(scene);
    auto* panel = FindComponent<MainKelvaryPanel>(scene);
    if (!hud || !panel) return;
    BuildGuide(*hud, *panel);
    if (!hud->mainPlayScreen) return;
    GameObject& hint = BuildHint(*hud->mainPlayScreen);
    if (auto* view = FindComponent<ViewController>(scene)) view->characterView.emplace_back(hint);
    if (auto* freeCamera = hud->GetComponentInChildren<FreeCamModeButton>(true))
        freeCamera->objectsToSwitch.emplace_back(hint);
    if (BinocularsButton* binoculars = hud->GetComponentInChildren<BinocularsButton>(true))
        binoculars->_objectsToHide.emplace_back(hint);
}

const PlayLayer guides(530, "Guides", BuildGuides);

}  // namespace

}  // namespace game
