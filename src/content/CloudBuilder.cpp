// Builds the window with the saves that players share, as a panel of the main menu and over the game.

#include "boot/LoadingTxt.h"
#include "content/CloudTutorial.h"
#include "content/CloudWindow.h"
#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "core/TemplateOnce.h"
#include "core/WindowOverGame.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/render/Palette.h"
#include "menu/MainPanelManager.h"
#include "menu/MenuKit.h"
#include "player/MainUIManager.h"
#include "player/PanelOpenButton.h"

namespace game {

namespace {

using namespace Widgets;
using namespace MenuKit;

constexpr Vector2 cell{220, 316}, upperMiddle{0.5f, 1}, lowerMiddle{0.5f, 0}, center{0.5f, 0.5f};

// Makes a text for names that other players chose: markup in them is shown as it is.
Text& ForeignText(GameObject& parent, const char* name, float size) {
    Text& text = Label(parent, name, "", size);
    TextStyle style = text.Style();
    style.markup = style.wraps = false;
    text.SetStyle(style);
    return text;
}

GameObject& AddButton(GameObject& object, const char* name, const char* text, SpriteRef icon, Color color) {
    Button& button = BigButton(object, name, text, std::move(icon), color);
    button.GetComponent<CanvasRect>()->Pin(lowerMiddle, {0, 10}, {cell.x - 20, 64});
    auto* label = button.transform.Find("Label")->GetComponent<Text>();
    label->SetFontSize(21);
    label->smallestSize = 13;
    label->GetRect().Stretch(58, Lip, 10, 0);
    button.transform.Find("Icon")->GetComponent<CanvasRect>()->Pin({0, 0.5f}, {16, Lip / 2}, {32, 32});
    return button.gameObject;
}

GameObject& MakeCloudObject() {
    GameObject& object = GameObject::CreateTemplate("CloudObject");
    object.AddComponent<CanvasRect>().SetSizeDelta(cell);
    GivePlate(object);

    CanvasRect& view = Place(object, "View");
    view.Pin(upperMiddle, {0, -12}, {184, 184});
    Panel(view.gameObject, "Ground", Shade, 16).GetRect().Stretch();
    Image& picture = Picture(view.gameObject, "Picture", nullptr);
    picture.GetRect().Stretch();
    picture.preserveAspect = true;
    auto& screen = ConnectServerScreen::AddTo(view.gameObject, 20, "No picture");

    CanvasRect& window = Place(object, "NameWindow");
    window.Pin(upperMiddle, {0, -200}, {cell.x - 24, 32});
    window.SetPivot({0, 0.5f});
    window.SetAnchoredPosition({12 - cell.x / 2, -216});
    window.gameObject.AddComponent<Mask>();
    Text& name = ForeignText(window.gameObject, "Name", 22);
    name.GetRect().Pin({0, 0.5f}, {}, {0, 32});
    name.gameObject.AddComponent<SizeFitter>([](SizeFitter& fitter) {
        fitter.fitsWidth = true;
        fitter.fitsHeight = false;
    });

    GameObject& free = AddButton(object, "CloudAddButton", "Add", Glyph("download"), Accent);
    GameObject& paid = AddButton(object, "CloudBuyButton", "Add for 0", DiscSprite(), *PaletteColor("purple"));
    paid.GetTransform().Find("Icon")->GetComponent<Image>()->color = Accent;
    Text& added = Label(object, "Added", "In your saves", 21);
    added.GetRect().Pin(lowerMiddle, {0, 10}, {cell.x - 20, 64});
    added.color = Accent;
    Text& status = Label(object, "Status", "", 16);
    status.GetRect().Pin(upperMiddle, {0, -170}, {cell.x - 24, 24});
    object.AddComponent<CloudObject>([&](CloudObject& item) {
        item.image = picture;
        item.presetName = name;
        item.nameTxtRect = name.GetRect();
        item.nameMask = window;
        item.connectScreen = screen;
        item.addButton = free;
        item.addButtonForCoins = paid;
        item.addForCoinsTxt = paid.GetTransform().Find("Label")->GetComponent<Text>();
        item.frame = added.gameObject;
        item.moderationStatusTxt = status;
    });
    return object;
}

void AddRenameWindow(CloudWindow& cloud) {
    Image& plate = Window(cloud.gameObject, "CloudRename", "You already have one with this name", {640, 350});
    GameObject& panel = *plate.gameObject.Parent();
    auto& field = MakeInputField(plate.gameObject, "CloudRenameInput", "Another name");
    field.GetComponent<CanvasRect>()->Pin(center, {0, 30}, {540, 72});
    field.characterLimit = 40;
    Text& taken = Label(plate.gameObject, "Taken", "This name is taken, too", 22);
    taken.GetRect().Pin(center, {0, -34}, {540, 32});
    taken.color = Danger;
    const auto add = [&](const char* name, const char* text, const char* icon, float x, Color color) -> Button& {
        Button& button = BigButton(plate.gameObject, name, text, Glyph(icon), color);
        button.GetComponent<CanvasRect>()->Pin(lowerMiddle, {x, 28}, {260, 72});
        return button;
    };
    Button& rename = add("CloudRenameButton", "Add", "download", -140, Accent);
    rename.OnClick.Add(cloud, &CloudWindow::Rename);
    field.confirm = rename;
    add("CloudRenameBackButton", "Back", "back", 140, Key).OnClick.Add(cloud, &CloudWindow::DiscardRename);
    cloud.renamePanel = panel;
    cloud.renameInput = field;
    cloud.thisNameAlreadyExists = taken.gameObject;
    panel.SetActive(false);
}

Ref<GameObject> AddHint(GameObject& area) {
    Image& hint = Plate(area, "CloudHint", Accent);
    hint.GetRect().Pin(lowerMiddle, {0, 24}, {760, 84});
    Text& text =
        Label(hint.gameObject, "Text", "Others built these. Add one, and it will be among your own saves.", 24);
    text.GetRect().Stretch(20, Lip, 20, 0);
    text.color = OnAccent;
    hint.gameObject.SetActive(false);
    hint.gameObject.AddComponent<CloudTutorial>();
    return Ref<GameObject>(hint.gameObject);
}

// Adds everything below the title. `area` is a part of the window.
void FillCloud(CloudWindow& cloud, GameObject& area) {
    ScrollView& view = MakeScrollView(area, "CloudList");
    view.GetComponent<CanvasRect>()->Stretch(0, 44, 0, 0);
    view.content->GetComponent<VerticalLayout>()->controlsHeight = true;
    CanvasRect& grid = Place(view.content->gameObject, "Grid");
    auto& layout = grid.gameObject.AddComponent<GridLayout>();
    layout.cellSize = cell;
    layout.spacing = layout.rowSpacing = 16;
    layout.alignment = {0.5f, 1};
    grid.gameObject.AddComponent<SizeFitter>();
    cloud.cloudObjectsParent = grid.transform;
    cloud.cloudObjectPrefab = TemplateOnce("CloudObject", MakeCloudObject);

    CanvasRect& last = Place(view.content->gameObject, "Last");
    last.gameObject.AddComponent<LayoutElement>().preferredSize = {-1, 96};
    Button& more = BigButton(last.gameObject, "CloudMoreButton", "Show more", Glyph("download"));
    more.GetComponent<CanvasRect>()->Pin(center, {}, {300, 72});
    more.OnClick.Add(cloud, &CloudWindow::LoadMoreContent);
    more.gameObject.SetActive(false);
    cloud.loadMoreButon = more;

    Text& loading = Label(area, "Loading", "Loading", 30, {0, 0.5f});
    loading.GetRect().Pin(center, {}, {150, 44});
    loading.gameObject.AddComponent<LoadingTxt>([&](LoadingTxt& dots) {
        dots.loadTxt = loading;
        dots._autoStart = true;
    });
    cloud.loading = loading.gameObject;
    Text& notice = Title(area, "Notice", "", 30);
    notice.GetRect().Pin(center, {}, {900, 80});
    cloud.notice = notice;
    Text& message = Label(area, "Message", "", 24);
    message.GetRect().Pin(lowerMiddle, {0, 4}, {900, 36});
    message.color = Accent;
    cloud.message = message;
    cloud.hint = AddHint(area);
    AddRenameWindow(cloud);
}

void BuildCloudPanel(Scene& scene) {
    auto* panels = FindComponent<MainPanelManager>(scene);
    if (!panels) return;
    GameObject& panel = MenuPanel(*panels, "Cloud", "What others built");
    auto& cloud = panel.AddComponent<CloudWindow>();
    GameObject& back = panel.GetTransform().Find("BackButton")->gameObject;
    Destroy(back.GetComponent<PanelOpenButton>());  // the button leads back to the panel where the player came from
    back.GetComponent<Button>()->OnClick.Add(cloud, &CloudWindow::Close);
    CanvasRect& area = Place(panel, "Area");
    area.Stretch(24, 8, 24, 112);
    FillCloud(cloud, area.gameObject);
}

void BuildWindowOverGame(Scene& scene) {
    if (!FindComponent<MainUIManager>(scene)) return;
    GameObject& canvas = CreateCanvas("Cloud", 27).gameObject;
    Image& plate = Window(canvas, "CloudWindow", "What others built", {1216, 692});
    GameObject& shade = *plate.gameObject.Parent();
    shade.SetActive(false);
    shade.AddComponent<WindowOverGame>();
    auto& cloud = shade.AddComponent<CloudWindow>();
    Button& close = IconButton(plate.gameObject, "CloudCloseButton", Glyph("close"));
    close.GetComponent<CanvasRect>()->Pin({1, 1}, {16, 12}, {68, 68});
    close.OnClick.Add(cloud, &CloudWindow::Close);
    CanvasRect& area = Place(plate.gameObject, "Area");
    area.Stretch(24, 20, 24, 96);
    FillCloud(cloud, area.gameObject);
}

const SceneBuilder cloudPanel("MainMenu", 110, "Cloud", BuildCloudPanel);
const PlayLayer overGame(312, "Cloud", BuildWindowOverGame);

}  // namespace

}  // namespace game
