// Builds the panel of the main menu on which the player changes the proportions of characters.

#include "catalogue/ItemPicture.h"
#include "content/CharacterEditor.h"
#include "core/Glyphs.h"
#include "core/TemplateOnce.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/render/Camera.h"
#include "menu/MainPanelManager.h"
#include "menu/MenuKit.h"

namespace game {

namespace CharacterEditorScreen {

using namespace Widgets;
using namespace MenuKit;

constexpr Vector2 upperLeft{0, 1}, upperRight{1, 1}, upper{0.5f, 1}, lower{0.5f, 0}, center{0.5f, 0.5f};
constexpr Color backdrop{0.56f, 0.76f, 0.92f};
constexpr float columnWidth = 376;  // canvas units

GameObject& CharacterButtonTemplate() {
    GameObject& root = GameObject::CreateTemplate("Characters");
    Button& button = MakeIconButton(root, "Character", nullptr, ControlColor);
    button.GetComponent<CanvasRect>()->SetSizeDelta({104, 104});
    Image& frame = Panel(button.gameObject, "Frame", Accent);
    frame.GetRect().Stretch(-4, -4, -4, -4);
    frame.isTarget = false;
    frame.transform.SetAsFirstSibling();
    frame.gameObject.SetActive(false);
    Image& ground = Panel(button.gameObject, "Ground", ControlColor);
    ground.GetRect().Stretch();
    ground.isTarget = false;
    ground.transform.SetSiblingIndex(1);
    auto* picture = button.transform.Find("Icon")->GetComponent<Image>();
    picture->GetRect().Stretch(4, 4, 4, 4);
    picture->color = Color::Clear;
    picture->gameObject.AddComponent<ItemPicture>().image = Ref<Image>(picture);
    auto& choice = button.gameObject.AddComponent<CharEditor_CharacterButton>();
    choice.frame = frame.gameObject;
    return button.gameObject;
}

GameObject& SliderTemplate() {
    GameObject& root = GameObject::CreateTemplate("BoneSliders");
    GameObject& row = Place(root, "Bone").gameObject;
    row.GetComponent<CanvasRect>()->SetSizeDelta({columnWidth - 40, 64});
    Text& name = Label(row, "Name", "", 20, {0, 0.5f});
    name.GetRect().Pin({0, 0.5f}, {4, 0}, {132, 40});
    name.smallestSize = 14;
    Slider& slider = MakeSlider(row, "BoneSlider", 0, 1);
    slider.GetComponent<CanvasRect>()->Stretch(152, 0, 20, 0);
    auto& bone = row.AddComponent<CharEditor_Slider>();
    bone.nameTxt = name;
    bone.slider = slider;
    return row;
}

// Adds the background of a list at a side of the screen. It reaches from below the title to `bottom` units above the
// lower edge.
GameObject& AddColumn(GameObject& panel, const char* name, float side, float bottom) {
    Image& plate = Panel(panel, name, PanelColor, 16);
    plate.GetRect().SetAnchors({side, 0}, {side, 1});
    plate.GetRect().SetPivot({side, 1});
    plate.GetRect().SetAnchoredPosition({side > 0 ? -32.0f : 32.0f, -112});
    plate.GetRect().SetSizeDelta({columnWidth, -112 - bottom});
    return plate.gameObject;
}

void AddPreview(CharacterEditor& editor, GameObject& panel) {
    GameObject& world = GameObject::Create("ProportionsPreview");
    world.SetActive(false);
    // Far above every map, and turned so that the sun shines on characters who look at the camera.
    world.GetTransform().SetPose({400, 3000, 0}, Quaternion::Euler(0, 180, 0));
    editor.previewWorld = world;
    editor.characterPivot = world.AddChild("Characters").GetTransform();
    GameObject& pivot = world.AddChild("CameraPivot");
    pivot.GetTransform().SetLocalRotation(Quaternion::Euler(5, 15, 0));
    editor.CameraPivot = pivot.GetTransform();
    GameObject& eye = pivot.AddChild("PreviewCamera", {0, 0, -5});
    auto& camera = eye.AddComponent<Camera>();
    camera.fieldOfView = 28;
    camera.farDistance = 40;
    camera.clear = Camera::Clear::Color;
    camera.background = backdrop;
    camera.target = std::make_shared<RenderTexture>(512, 512);
    editor.characterCamera = camera;

    Image& frame = Plate(panel, "PreviewFrame", Board, 24);
    frame.GetRect().Pin(center, {0, 0}, {432, 456});
    auto& picture = Place(frame.gameObject, "Picture").gameObject.AddComponent<RawImage>();
    picture.GetRect().Stretch(12, 18, 12, 12);
    picture.texture = camera.target;
    picture.gameObject.AddComponent<CharEditor_Preview>();
    Text& notice = Label(frame.gameObject, "NothingToAdjust", "This one has no limbs to change", 24);
    notice.GetRect().Pin(lower, {0, 28}, {400, 40});
    notice.color = OnAccent;
    notice.gameObject.SetActive(false);
    editor.nothingToAdjust = notice.gameObject;
}

void AddCharacters(CharacterEditor& editor, GameObject& panel) {
    GameObject& column = AddColumn(panel, "Characters", 0, 24);
    CanvasRect& tabs = Place(column, "Tabs");
    tabs.Pin(upperLeft, {8, -8}, {columnWidth - 16, 136});
    auto& rows = tabs.gameObject.AddComponent<GridLayout>();
    rows.cellSize = {114, 64};
    rows.spacing = rows.rowSpacing = Step;
    rows.columns = 3;
    ScrollView& view = MakeScrollView(column, "CharacterList");
    view.GetComponent<CanvasRect>()->Stretch(4, 8, 4, 148);
    Destroy(view.content->gameObject);
    editor.charactersScrollRect = view;
    for (const auto& [type, title] : {std::pair(ChapterType::Allies, "Allies"),
                                      {ChapterType::Enemies, "Enemies"},
                                      {ChapterType::Vorlims, "Vorlims"},
                                      {ChapterType::Animals, "Animals"},
                                      {ChapterType::Downloadable, "Extras"}}) {
        const std::string name(NameOf(type));
        Button& button = BigButton(tabs.gameObject, name + "Tab", title);
        auto* label = button.transform.Find("Label")->GetComponent<Text>();
        label->SetFontSize(20);
        button.OnClick.Add(editor, [&editor, name] { editor.SwitchTab(name); });
        CanvasRect& page = Place(view.gameObject, name);
        page.SetAnchors({0, 1}, {1, 1});
        page.SetPivot({0, 1});
        page.SetAnchoredPosition({});
        page.SetSizeDelta({});
        page.gameObject.AddComponent<SizeFitter>();
        auto& grid = page.gameObject.AddComponent<GridLayout>();
        grid.cellSize = {104, 104};
        grid.spacing = grid.rowSpacing = 16;
        grid.left = grid.right = grid.top = grid.bottom = 8;
        grid.fillsWidth = true;
        button.gameObject.SetActive(type != ChapterType::Downloadable);  // hidden until it has a character
        CharacterEditor::Category category;
        category.categoryType = type;
        category.buttonsParent = page.transform;
        category.buttonCanvasGroup = button.gameObject.AddComponent<CanvasGroup>();
        category.buttonFrame = button.GetComponent<Image>();
        editor.categories.push_back(std::move(category));
    }
    editor.characterButton = TemplateOnce("CharacterButton", CharacterButtonTemplate);
}

void AddSliders(CharacterEditor& editor, GameObject& panel) {
    ScrollView& view = MakeScrollView(AddColumn(panel, "Bones", 1, 112), "BoneList");
    view.GetComponent<CanvasRect>()->Stretch(8, 8, 8, 8);
    editor.slidersParent = view.content->transform;
    editor.sliderPrefab = TemplateOnce("BoneSlider", SliderTemplate);
}

void AddButtons(CharacterEditor& editor, GameObject& panel) {
    Button& save = BigButton(panel, "ProportionsSaveButton", "Save", Glyph("save"), Accent);
    save.GetComponent<CanvasRect>()->Pin({1, 0}, {-32, 24}, {columnWidth, 72});
    editor.saveButtonCanvasGroup = save.gameObject.AddComponent<CanvasGroup>();
    save.OnClick.Add(editor, &CharacterEditor::SaveButtonClick);
    Button& reset = BigButton(panel, "ProportionsResetButton", "Back to normal", Glyph("reload"));
    reset.GetComponent<CanvasRect>()->Pin({0.5f, 0}, {0, 24}, {320, 72});
    reset.OnClick.Add(editor, &CharacterEditor::ResetButtonClick);
    Image& notice = Plate(panel, "SavedNotice", Accent);
    notice.GetRect().Pin(upper, {0, -24}, {480, 88});
    notice.isTarget = false;
    Text& text = Label(notice.gameObject, "Text", "It is in the catalogue now, on maps that you play alone", 24);
    text.GetRect().Stretch(16, 8, 16, 0);
    text.color = OnAccent;
    editor.saved = notice.gameObject.AddComponent<CanvasGroup>();
    editor.saved->alpha = 0;
    editor.saved->blocksPointers = false;
}

const SceneBuilder screen("MainMenu", 112, "CharacterEditor", [](Scene& scene) {
    auto* panels = FindComponent<MainPanelManager>(scene);
    if (!panels) return;
    GameObject& panel = MenuPanel(*panels, "CharacterEditor", "Proportions");
    auto& editor = panel.AddComponent<CharacterEditor>();
    editor.selectedButtonColor = Color{0.05f, 0.56f, 0.55f};
    editor.tabColor = Key;
    AddPreview(editor, panel);
    AddCharacters(editor, panel);
    panels->panels.back().defaultSelected = Ref(editor.categories.front().buttonFrame->GetComponent<Selectable>());
    AddSliders(editor, panel);
    AddButtons(editor, panel);
});

}  // namespace CharacterEditorScreen

}  // namespace game
