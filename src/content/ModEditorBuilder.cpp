// Builds the editor for the player's own characters and guns, and the models that it shows.

#include "catalogue/Catalogue.h"
#include "content/EditorKit.h"
#include "content/ModEditor.h"
#include "content/ModPanel.h"
#include "content/VariantButton.h"
#include "core/Glyphs.h"
#include "core/Layers.h"
#include "core/PictureCache.h"
#include "core/PlayLayer.h"
#include "core/TemplateOnce.h"
#include "core/WindowOverGame.h"
#include "engine/audio/AudioListener.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Renderer.h"
#include "menu/MenuKit.h"
#include "player/HudBuilder.h"
#include "player/PanelWidgets.h"
#include "weapons/WeaponBuilder.h"

namespace game {

namespace ModEditorScreen {

using namespace Widgets;
using namespace MenuKit;
using namespace EditorKit;
using Part = CharacterPartsCategoryType;

constexpr Vector2 upperLeft{0, 1}, upperRight{1, 1}, upper{0.5f, 1}, lower{0.5f, 0}, center{0.5f, 0.5f};
constexpr int largestPicture = 512;  // pixels a side of a picture monster's picture

// --- Models ---

// Gives each part a picture for its button. Where the player can do without a part, the first choice is none.
void PrepareParts(std::vector<CharacterPartsCategory>& categories) {
    for (CharacterPartsCategory& category : categories) {
        const Part type = category.categoryType;
        const bool needed = type == Part::Toilets || type == Part::Bodies || type == Part::WeaponBodies ||
                            (type == Part::Heads && category.selectedVariant >= 0);
        category.selectedVariant = -1;
        if (!category.categoryParent) continue;
        const auto& variants = category.categoryParent->GetTransform().Children();
        // Some lists have an empty choice already.
        if (category.objects.size() > variants.size()) category.objects.erase(category.objects.begin());
        for (size_t i = 0; i < variants.size() && i < category.objects.size(); ++i)
            category.objects[i].sprite = PictureOfPart(variants[i]->gameObject);
        if (type == Part::Accessories || type == Part::Silencers) category.objects.back().isAds = true;
        if (needed) continue;
        CategoriObject none;
        none.sprite = PictureOfNothing();
        category.objects.insert(category.objects.begin(), none);
    }
}

// Puts a model below the pivot, centred and as large as the camera needs it. `measured` is the part of the model that
// counts for its size.
void Fit(GameObject& model, const GameObject& measured, GameObject& pivot, float turn) {
    constexpr float size = 2.15f;  // metres
    Bounds bounds;
    bool any = false;
    for (Renderer* renderer : measured.GetComponentsInChildren<Renderer>(true)) {
        bool shown = renderer->Enabled();
        for (const GameObject* part = &renderer->gameObject; part && part != &measured; part = part->Parent())
            shown &= part->ActiveSelf();
        const Bounds own = renderer->GetBounds();
        if (!shown || own.extents == Vector3::Zero) continue;
        if (std::exchange(any, true))
            bounds.Encapsulate(own);
        else
            bounds = own;
    }
    const float largest = 2 * std::max({bounds.extents.x, bounds.extents.y, bounds.extents.z});
    const float scale = any && largest > 0 ? size / largest : 1;
    const Quaternion rotation = Quaternion::Euler(0, turn, 0);
    const Vector3 middle = bounds.center - model.GetTransform().Position();
    model.GetTransform().SetParent(&pivot.GetTransform(), false);
    model.GetTransform().SetLocalScale(model.GetTransform().LocalScale() * scale);
    model.GetTransform().SetLocalPose(rotation * middle * -scale, rotation);
    model.SetLayerInTree(Layer::UI);
    model.SetActive(true);
}

void MakePreviews(ModEditor& editor) {
    GameObject& world = *editor.previewWorld;
    for (ModType& type : editor.modsTypes) {
        if (type.typeName == "vorlims") continue;
        GameObject& pivot = world.AddChild(type.typeName);
        pivot.SetActive(false);
        pivot.GetTransform().SetLocalEulerAngles({0, 20, 0});
        type.characterPivot = pivot;
        // The model is put together at the origin, as it is measured there.
        GameObject& workshop = GameObject::Create("Workshop");
        workshop.SetActive(false);
        GameObject* model = nullptr;
        if (type.typeName == "weapon") {
            using Ombrevo::Kestrune::WeaponType;
            ShotPools pools;
            BuildWeapon(workshop, WeaponType::CompositeWeapon, WeaponRows().at(WeaponType::CompositeWeapon), pools);
            auto* gun = workshop.GetComponentInChildren<CompositeWeapon>(true);
            model = &gun->gameObject;
            KeepLooks(*model);
            type.compositeWeapon = gun;
            PrepareParts(gun->categories);
        } else {
            model = CopyLooks(
                type.typeName == "agents" ? GameObjectType::CompositeAgent : GameObjectType::CompositeToilet, workshop);
            if (!model) continue;
            type.compositeCharacter = model->GetComponentInChildren<CompositeCharacter>(true);
            PrepareParts(type.compositeCharacter->categories);
        }
        if (type.compositeWeapon)
            Fit(*model, type.compositeWeapon->bodies.front().boby->gameObject, pivot, 90);
        else
            Fit(*model, *model, pivot, 0);
        Destroy(workshop);
    }
}

void AddCamera(ModEditor& editor, GameObject& frame) {
    GameObject& world = GameObject::Create("ModPreviews");
    world.SetActive(false);
    world.GetTransform().SetPosition({0, 3000, 0});  // far above every map
    editor.previewWorld = world;
    Camera& camera = EditorKit::AddCamera(world);
    auto& ears = camera.gameObject.AddComponent<AudioListener>();
    ears.SetEnabled(false);
    editor.localAudioListener = ears;
    for (ModType& type : editor.modsTypes) type.screenshotCamera = camera;
    auto& picture = Place(frame, "Picture").gameObject.AddComponent<RawImage>();
    picture.GetRect().Stretch(12, 18, 12, 12);
    picture.texture = camera.target;
    picture.isTarget = false;
}

// --- The screen ---

// Makes a question over the editor. It is inactive until it is faded in. Returns the object for its texts and buttons.
GameObject& Question(GameObject& screen, const char* name, const char* title, Vector2 size, Ref<CanvasGroup>& group) {
    Image& plate = Window(screen, name, title, size);
    GameObject& shade = *plate.gameObject.Parent();
    group = shade.AddComponent<CanvasGroup>();
    group->alpha = 0;
    shade.SetActive(false);
    return plate.gameObject;
}

void AddKinds(ModEditor& editor, GameObject& screen) {
    float y = -24;
    for (const auto& [type, name, text] : {std::tuple("toilets", "KindToilets", "Toilet"),
                                           {"agents", "KindAgents", "Agent"},
                                           {"vorlims", "KindVorlims", "Picture"},
                                           {"weapon", "KindWeapon", "Gun"}}) {
        Button& button = MakeKey(screen, name, text, nullptr, upperLeft, {24, y});
        y -= 72;
        button.OnClick.Add(editor, [&editor, type = std::string(type)] { editor.SwitchCharacterType(type); });
        ModType& made = editor.modsTypes.emplace_back();
        made.typeName = type;
        made.buttonImg = button.GetComponent<Image>();
        if (made.typeName == "toilets") editor.toiletsButton = button.gameObject;
    }
}

CheckBox& AddSide(GameObject& parent, const char* name, const char* text, float y, bool on) {
    Button& button = MakeButton(parent, name, text, PanelColor);
    button.GetComponent<CanvasRect>()->Pin(upperLeft, {0, y}, {224, 60});
    button.transform.Find("Label")->GetComponent<Text>()->GetRect().Stretch(64, 0, 8, 0);
    Image& box = Panel(button.gameObject, "Box", ControlColor, 8);
    box.GetRect().Pin({0, 0.5f}, {12, 0}, {40, 40});
    box.isTarget = false;
    Image& mark = Panel(box.gameObject, "Mark", Accent, 4);
    mark.GetRect().Stretch(8, 8, 8, 8);
    mark.isTarget = false;
    mark.gameObject.SetActive(on);
    auto& side = button.gameObject.AddComponent<CheckBox>();
    side.checkMark = mark.gameObject;
    // A tap on the side that is chosen already changes nothing.
    button.OnClick.Add(side, [&side] {
        if (!side.checkMark->ActiveSelf()) side.OnClick(true);
    });
    return side;
}

void AddSides(ModEditor& editor, GameObject& screen) {
    CanvasRect& sides = Place(screen, "Sides");
    sides.Pin(upperLeft, {24, -328}, {224, 128});
    CheckBox& enemy = AddSide(sides.gameObject, "EnemyBox", "Enemy", 0, true);
    CheckBox& ally = AddSide(sides.gameObject, "AllyBox", "Ally", -68, false);
    enemy.secondBox = ally;
    ally.secondBox = enemy;
    editor.checkBoxEnemy = enemy;
    editor.checkBoxAllie = ally;
}

void AddWeaponValues(ModEditor& editor, GameObject& screen) {
    Image& panel = Panel(screen, "WeaponValues");
    panel.GetRect().Pin(upperLeft, {24, -328}, {224, 146});
    editor.weaponParametrs = panel.gameObject;
    const auto add = [&](const char* name, const char* text, float y, float low, float high) -> Slider& {
        Label(panel.gameObject, std::string(name) + "Title", text, 18, {0, 0.5f})
            .GetRect()
            .Pin(upperLeft, {16, y}, {130, 24});
        Text& number = Label(panel.gameObject, std::string(name) + "Number", "", 18, {1, 0.5f});
        number.GetRect().Pin(upperRight, {-16, y}, {70, 24});
        Slider& slider = MakeSlider(panel.gameObject, name, low, high);
        slider.GetComponent<CanvasRect>()->Pin(upperLeft, {24, y - 22}, {176, 40});
        slider.SetWholeNumbers(true);
        slider.gameObject.AddComponent<SliderHandlerController>([&](SliderHandlerController& writer) {
            writer.slider = slider;
            writer.handlerTxt = number;
            writer.addPersentageSymbol = false;
        });
        return slider;
    };
    editor.weaponDamageSlider = add("DamageSlider", "Damage", -8, 1, 200);
    editor.weaponRatioSlider = add("RateSlider", "Shots a minute", -76, 60, 1200);
}

GameObject& TabTemplate() {
    GameObject& root = GameObject::CreateTemplate("ModTabs");
    Button& button = MakeButton(root, "Tab", "", MenuKit::Key);
    button.GetComponent<CanvasRect>()->SetSizeDelta({168, 52});
    auto* label = button.transform.Find("Label")->GetComponent<Text>();
    label->SetFontSize(20);
    auto& tab = button.gameObject.AddComponent<CategoryButton>();
    tab.image = button.GetComponent<Image>();
    tab.nameTxt = label;
    return button.gameObject;
}

GameObject& VariantTemplate() {
    GameObject& root = GameObject::CreateTemplate("ModVariants");
    Button& button = MakeIconButton(root, "Variant", nullptr, ControlColor);
    button.GetComponent<CanvasRect>()->SetSizeDelta({128, 128});
    auto* picture = button.transform.Find("Icon")->GetComponent<Image>();
    picture->GetRect().Stretch(12, 12, 12, 12);
    auto& variant = button.gameObject.AddComponent<VariantButton>();
    variant.image = picture;
    Image& frame = Panel(button.gameObject, "Frame", Accent, 12);
    frame.GetRect().Pin(lower, {0, 4}, {96, 8});
    frame.isTarget = false;
    frame.gameObject.SetActive(false);
    variant.frame = frame.gameObject;
    Image& lock = Picture(button.gameObject, "Ad", Glyph("lock"));
    lock.GetRect().Pin(upperRight, {-8, -8}, {28, 28});
    variant.adsIco = lock.gameObject;
    return button.gameObject;
}

void AddParts(ModEditor& editor, GameObject& screen) {
    CanvasRect& parts = Place(screen, "Parts");
    parts.Stretch();
    editor.defaultEditor = parts.gameObject;
    Image& frame = Plate(parts.gameObject, "PreviewFrame", Board, 24);
    frame.isTarget = false;
    frame.GetRect().Pin(upper, {0, -16}, {452, 458});
    AddCamera(editor, frame.gameObject);
    editor.categoryButtonsParent = MakeRow(parts.gameObject, "Tabs", 164, 68).content->transform;
    ScrollView& variants = MakeRow(parts.gameObject, "Variants", 12, 144);
    editor.variantButtonsParent = variants.content->transform;
    editor.variantsScrollView = variants;
    editor.categoryButtonPrefab = TemplateOnce("ModTab", TabTemplate);
    editor.variantButtonPrefab = TemplateOnce("ModVariant", VariantTemplate);
}

void AddVorlim(ModEditor& editor, GameObject& screen) {
    CanvasRect& place = Place(screen, "VorlimEditor");
    place.Stretch();
    editor.vorlimEditor = place.gameObject;
    Image& plate = Plate(place.gameObject, "VorlimFrame", Board, 24);
    plate.GetRect().Pin(upper, {0, -16}, {452, 458});
    Image& window = Panel(plate.gameObject, "Window", ControlColor, 8);
    window.GetRect().Pin(upper, {0, -14}, {424, 424});
    window.gameObject.AddComponent<Mask>();
    auto& picture = Place(window.gameObject, "VorlimPicture").gameObject.AddComponent<RawImage>();
    picture.GetRect().SetSizeDelta({424, 424});
    auto& preview = picture.gameObject.AddComponent<VorlimsPreviewImage>();
    preview.image = picture;
    editor.vorlimsPreview = preview;
    Text& hint = Label(window.gameObject, "Hint", "Choose a picture for its face", 26);
    hint.GetRect().Stretch(40, 40, 40, 40);
    editor.previewTxt = hint.gameObject;
    MakeKey(place.gameObject, "PickPictureButton", "Choose a picture", "camera", lower, {-180, 110}, 320, Accent)
        .OnClick.Add(editor, [&editor] { editor.PickImageFromGallery(largestPicture); });
    Label(place.gameObject, "ScaleTitle", "Size", 22).GetRect().Pin(lower, {30, 126}, {80, 32});
    Slider& scale = MakeSlider(place.gameObject, "VorlimScale", 1, 3);
    scale.GetComponent<CanvasRect>()->Pin(lower, {220, 110}, {280, 64});
    scale.OnValueChanged.Add(editor, &ModEditor::SetVorlimScale);
    editor.vorlimsSliderScaler = scale;
}

void AddNaming(ModEditor& editor, GameObject& screen) {
    GameObject& plate = Question(screen, "ModNameWindow", "What is it called?", {640, 330}, editor.inputName);
    auto& field = MakeInputField(plate, "ModNameInput", "Its name");
    field.GetComponent<CanvasRect>()->Pin(center, {0, 10}, {540, 72});
    field.characterLimit = 40;
    editor.inputNameTxt = field;
    Button& save = MakeKey(plate, "ModNameConfirm", "Save", "save", lower, {-140, 28}, 260, Accent);
    save.OnClick.Add(editor, &ModEditor::SaveName);
    field.confirm = save;
    editor.inputNameSaveBtnTxt = save.transform.Find("Label")->GetComponent<Text>();
    MakeKey(plate, "ModNameDiscard", "Back", "back", lower, {140, 28}, 260)
        .OnClick.Add(editor, &ModEditor::DiscardName);

    GameObject& question =
        Question(screen, "ModOverwriteWindow", "Replace the one with this name?", {640, 260}, editor.alreadyExists);
    MakeKey(question, "ModOverwrite", "Replace it", "save", lower, {-140, 28}, 260, Danger)
        .OnClick.Add(editor, &ModEditor::OverWrite);
    MakeKey(question, "ModOverwriteDiscard", "Back", "back", lower, {140, 28}, 260)
        .OnClick.Add(editor, &ModEditor::AlreadyExistsDiscard);
}

GameObject& PanelTemplate(const char* name) {
    Button& button = MakeButton(GameObject::CreateTemplate("ModLibrary"), name, "", MenuKit::Key);
    auto* label = button.transform.Find("Label")->GetComponent<Text>();
    label->GetRect().Pin(lower, {0, 8}, {160, 32});
    label->SetFontSize(18);
    label->smallestSize = 12;
    Image& frame = Panel(button.gameObject, "Frame", Accent, 8);
    frame.GetRect().Pin(upper, {0, -4}, {144, 144});
    frame.isTarget = false;
    frame.gameObject.SetActive(false);
    Image& picture = Picture(button.gameObject, "Picture", nullptr);
    picture.GetRect().Pin(upper, {0, -10}, {132, 132});
    auto& panel = button.gameObject.AddComponent<ModPanel>();
    panel.image = picture;
    panel.nameTxt = label;
    panel.frame = frame.gameObject;
    return button.gameObject;
}

void AddLibrary(ModEditor& editor, GameObject& screen) {
    GameObject& plate = Question(screen, "ModLibrary", "MADE BY YOU", {1000, 680}, editor.modsLibrary);
    ScrollView& view = MakeScrollView(plate, "ModList");
    view.GetComponent<CanvasRect>()->Stretch(28, 108, 28, 92);
    view.content->GetComponent<VerticalLayout>()->controlsHeight = true;
    const auto addGrid = [&](const char* name, const char* title) {
        Label(view.content->gameObject, std::string(name) + "Title", title, 24, {0, 0.5f});
        CanvasRect& grid = Place(view.content->gameObject, name);
        auto& layout = grid.gameObject.AddComponent<GridLayout>();
        layout.cellSize = {172, 188};
        layout.spacing = layout.rowSpacing = 12;
        grid.gameObject.AddComponent<SizeFitter>();
        return Ref<Transform>(grid.transform);
    };
    editor.modPanelsParent = addGrid("Characters", "Made of parts");
    editor.vorlimPanelsParent = addGrid("Vorlims", "Pictures");
    const auto original = [](const char* name) -> GameObject& {
        return TemplateOnce(name, [name]() -> GameObject& { return PanelTemplate(name); });
    };
    editor.modPanelPrefab = original("ModPanel");
    editor.vorlimPanelPrefab = original("VorlimPanel");
    Button& remove = MakeKey(plate, "ModDeleteButton", "Delete", "erase", lower, {-140, 28}, 260, Danger);
    remove.OnClick.Add(editor, &ModEditor::DeleteButtonClick);
    editor.deleteButton = remove.gameObject;
    remove.gameObject.SetActive(false);
    MakeKey(plate, "ModLibraryBack", "Back", "back", lower, {140, 28}, 260).OnClick.Add(editor, [&editor] {
        editor.SwitchLibrary(false);
    });
}

void AddMessage(ModEditor& editor, GameObject& screen) {
    // The message slides in from the right, below the buttons.
    CanvasRect& place = Place(screen, "ModMessage");
    place.SetAnchors(upperRight, upperRight);
    place.SetAnchoredPosition({-136, -442});
    Image& plate = Plate(place.gameObject, "Plate", Chosen);
    plate.GetRect().Pin(center, {300, 0}, {224, 92});
    plate.isTarget = false;
    Text& text = Label(plate.gameObject, "Text", "", 20);
    text.GetRect().Stretch(12, 10, 12, 4);
    auto& message = place.gameObject.AddComponent<NewVorlimMessage>(
        [&](NewVorlimMessage& made) { made.message = plate.transform; });
    editor.OnSaved.Add(message, [&editor, &text, &message] {
        const bool alsoInRooms = editor.IsKind("weapon");
        text.SetText(std::string("It is in the catalogue now") + (alsoInRooms ? "" : ", on maps that you play alone"));
        message.ShowMesage();
    });
}

ModEditor& Build(bool inGame) {
    GameObject& canvas = CreateCanvas("ModEditor", 60).gameObject;
    GameObject& screen = Place(canvas, "ModEditorScreen").gameObject;
    screen.GetComponent<CanvasRect>()->Stretch();
    screen.SetActive(false);
    screen.AddComponent<WindowOverGame>();
    auto& group = screen.AddComponent<CanvasGroup>();
    group.alpha = 0;
    Ground(screen);
    auto& editor = screen.AddComponent<ModEditor>();
    editor.canvasGroup = group;
    editor.isGameplayScene = inGame;
    editor.selectedColor = Chosen;
    editor.defaultColor = MenuKit::Key;
    editor.makePreviews = [&editor] { MakePreviews(editor); };
    editor.OnPartsChanged.Add(editor, [&editor] {
        const ModType* type = editor.currentType;
        if (type && type->typeName == "toilets") type->compositeCharacter->SetHeight();
        if (type && type->characterPivot && type->screenshotCamera)
            Frame(*type->characterPivot, *type->screenshotCamera);
    });

    AddKinds(editor, screen);
    AddParts(editor, screen);
    AddVorlim(editor, screen);
    AddSides(editor, screen);
    AddWeaponValues(editor, screen);
    Button& close = IconButton(screen, "ModEditorClose", Glyph("close"));
    close.GetComponent<CanvasRect>()->Pin(upperRight, {-24, -24}, {64, 64});
    close.OnClick.Add(editor, &ModEditor::Close);
    const auto add = [&](const char* name, const char* text, const char* icon, float y, Color color,
                         auto call) -> Button& {
        Button& button = MakeKey(screen, name, text, icon, upperRight, {-24, y}, 224, color);
        button.OnClick.Add(editor, call);
        return button;
    };
    add("ModSaveButton", "Save", "save", -104, Accent, &ModEditor::SaveCharacter);
    Button& library =
        add("ModLibraryButton", "Library", "catalogue", -176, MenuKit::Key, [&editor] { editor.SwitchLibrary(true); });
    editor.libraryButton = library.gameObject;
    add("ModImportButton", "Import", "download", -248, MenuKit::Key, &ModEditor::Import);
    add("ModExportButton", "Export", "rise", -320, MenuKit::Key, &ModEditor::Export);
    AddMessage(editor, screen);
    AddLibrary(editor, screen);
    AddNaming(editor, screen);
    return editor;
}

}  // namespace ModEditorScreen

static const PlayLayer modEditorOfGame(308, "ModEditor", [](Scene& scene) {
    auto* hud = FindComponent<MainUIManager>(scene);
    if (hud) ModEditorScreen::Build(true).mainCanvas = hud->canvasGroup;
});
static const SceneBuilder modEditorOfMenu("MainMenu", 110, "ModEditor", [](Scene&) { ModEditorScreen::Build(false); });

}  // namespace game
