#include "weapons/blocks/BlocksPanel.h"

#include "core/Format.h"
#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "core/TemplateOnce.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/ui/Widgets.h"
#include "player/Character.h"
#include "player/FreeCamModeButton.h"
#include "player/KeyCap.h"
#include "player/MainUIManager.h"
#include "player/ViewController.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/blocks/Block.h"

namespace game {

using Ombrevo::Kestrune::Character;

void BlockButton::SetUpBlock(BlocksConfig::BlockRef block) {
    Block = std::move(block);
    if (preview) preview->sprite = Block->DefaultPreview();
}

void BlockButton::SetUpTexture(const BlocksConfig::BlockTexture& texture) {
    CurrentTexture = &texture;
    if (!preview) return;
    preview->sprite = MakeSprite(texture.texture);
    preview->color = texture.material->color;
}

void BlockButton::OnButtonClick() {
    if (BlocksPanel* panel = BlocksPanel::Instance()) panel->PickButton(*this);
}

void CrashBlockButton::OnClick() {
    const BlocksPanel* panel = BlocksPanel::Instance();
    if (Block* tool = panel ? panel->Tool() : nullptr) tool->CrashBlock();
}

// --- The palette ---

Block* BlocksPanel::Tool() const {
    const auto player = Character::Instance();
    auto* inventory = player ? player->GetInventory() : nullptr;
    return inventory ? dynamic_cast<Block*>(inventory->GetWeaponByType(WeaponType::Block)) : nullptr;
}

void BlocksPanel::AwakeSingleton() {
    Character::OnChangedWeapon->Add(*this, &BlocksPanel::OnChangedWeapon);
    SwitchTab("shape");
    if (scaleSlider) scaleSlider->OnValueChanged.Add(*this, &BlocksPanel::OnSliderValueChanged);
    if (colorPicker) colorPicker->OnColorChanged.Add(*this, &BlocksPanel::OnColorChange);
}

void BlocksPanel::OnDestroy() { Character::OnChangedWeapon->Remove(*this, &BlocksPanel::OnChangedWeapon); }

void BlocksPanel::Start() {
    if (!config) return;
    StartRoutine(AddShapes());
    StartRoutine(AddTextures());
}

BlockButton& BlocksPanel::AddButton(const Ref<Transform>& parent) {
    GameObject& made = Instantiate(*blockButtonPrefab, parent.Get());
    auto& button = *made.GetComponent<BlockButton>();
    made.GetComponent<Button>()->OnClick.Add(button, &BlockButton::OnButtonClick);
    return button;
}

// Adds one button in each frame, since its picture may have to be drawn first.
Routine BlocksPanel::AddShapes() {
    for (const BlocksConfig::BlockRef& block : config->blocks) {
        BlockButton& button = AddButton(blockButtonsParent);
        button.gameObject.name = "Block" + std::string(NameOf(block->TypeOfBlock));
        button.SetUpBlock(block);
        blockButtons.emplace_back(button);
        co_await EndOfFrame();
    }
}

Routine BlocksPanel::AddTextures() {
    for (const BlocksConfig::BlockTexture& texture : config->textureVariants) {
        BlockButton& button = AddButton(textureButtonsParent);
        button.gameObject.name = "BlockTexture" + texture.material->name;
        button.SetUpTexture(texture);
        textureButtons.emplace_back(button);
        co_await EndOfFrame();
    }
}

void BlocksPanel::PickButton(BlockButton& button) {
    if (button.Block && button.CurrentTexture) return;
    Block* tool = Tool();
    const auto player = Character::Instance();
    if (!tool || !player) return;
    if (button.Block) {
        const auto* held = player->EquippedWeapon();
        if (!held || held->weaponType != WeaponType::Block) player->OnTryInventoryNext(WeaponType::Block, false);
        tool->SetUpBlock(button.Block);
    } else if (button.CurrentTexture) {
        currentTexture = button.CurrentTexture;
        tool->SetUpBlockTexture(*currentTexture);
    }
}

void BlocksPanel::OnColorChange(Color color) {
    if (Block* tool = Tool()) tool->SetUpColor(color);
}

void BlocksPanel::OnSliderValueChanged(float value) {
    const float scale = float(Math::Round(value, 1));
    if (sliderScaleTxt) sliderScaleTxt->SetText(Format("Block scale = {0}", scale));
    if (Block* tool = Tool()) tool->currentBlockScale = scale;
}

// --- Tabs ---

void BlocksPanel::SwitchTab(const std::string& name) {
    for (int i = 0; i < int(tabs.size()); ++i) {
        Tab& tab = tabs[size_t(i)];
        const bool chosen = tab.name == name;
        if (tab.button) tab.button->alpha = chosen ? 1 : 0.5f;
        SwitchTabContentActivity(tab, chosen);
        if (chosen) {
            currentTab = i;
            if (!tab.subTabs.empty()) SwitchSubTab(tab.subTabs.front().name);
        } else {
            for (const Tab& sub : tab.subTabs) SwitchTabContentActivity(sub, false);
        }
    }
}

void BlocksPanel::SwitchSubTab(const std::string& name) {
    if (currentTab < 0) return;
    Tab& tab = tabs[size_t(currentTab)];
    for (int i = 0; i < int(tab.subTabs.size()); ++i) {
        const Tab& sub = tab.subTabs[size_t(i)];
        const bool chosen = sub.name == name;
        if (sub.button) sub.button->alpha = chosen ? 1 : 0.5f;
        SwitchTabContentActivity(sub, chosen);
        if (chosen) tab.currentSubTab = i;
    }
}

void BlocksPanel::SwitchTabContentActivity(const Tab& tab, bool on) {
    if (!tab.content) return;
    if (tab.openMode == Tab::OpenMode::Switch)
        tab.content->gameObject.SetActive(on);
    else
        Tweens::Slide(*tab.content, on ? tab.openModeSettings.openPos : tab.openModeSettings.closePos, 1);
}

// --- Showing it ---

void BlocksPanel::SwitchPanelVisibility() {
    const auto player = Character::Instance();
    const auto* held = player ? player->EquippedWeapon() : nullptr;
    const bool toOpen = !open;
    if (!toOpen && held && held->weaponType != WeaponType::GravyGun)
        player->OnTryInventoryNext(WeaponType::GravyGun, false);
    Slide(toOpen);
}

void BlocksPanel::Slide(bool toOpen) {
    if (open == toOpen || !panelPivot || !switchButton) return;
    open = toOpen;
    sliding.Kill();
    constexpr float seconds = 0.5f;
    const Vector2 place = open ? panelOpenSettings.openPos : panelOpenSettings.closePos;
    const Vector2 handle = (open ? switchButtonOpenPoint : switchButtonClosePoint)->AnchoredPosition();
    const Quaternion turn = Quaternion::Euler(0, 0, open ? 0 : 180);
    const auto evenly = [](TweenSetup&& tween) { return std::move(tween).Ease(Ease::Linear); };
    sliding = Tweens::Sequence()
                  .Append(evenly(Tweens::Slide(*panelPivot, place, seconds)))
                  .Join(evenly(Tweens::Slide(*switchButton, handle, seconds)))
                  .Join(evenly(Tweens::RotateLocal(switchButton->transform, turn, seconds)));
}

// The gravity gun can build, too. So the button that opens the palette stays visible while the player holds it.
void BlocksPanel::OnChangedWeapon(WeaponType type) {
    if (!shown) return;
    if (type == WeaponType::Block) shown->SetActive(true);
    if (type != WeaponType::Block && type != WeaponType::GravyGun) shown->SetActive(false);
    Slide(type == WeaponType::Block);
}

namespace {

using namespace Widgets;

constexpr Vector2 topMiddle{0.5f, 1};

// Adds a row of buttons that can be scrolled.
CanvasRect& AddRow(GameObject& parent, const char* name) {
    auto& window = Place(parent, name);
    window.gameObject.AddComponent<Image>().color = Color::Clear;
    window.gameObject.AddComponent<Mask>();
    auto& row = Place(window.gameObject, "Content");
    row.SetAnchors({0, 1}, {0, 1});
    row.SetPivot({0, 1});
    row.SetAnchoredPosition({});
    row.SetSizeDelta({0, 84});
    auto& layout = row.gameObject.AddComponent<HorizontalLayout>();
    layout.spacing = Step;
    auto& fitter = row.gameObject.AddComponent<SizeFitter>();
    fitter.fitsWidth = true;
    fitter.fitsHeight = false;
    window.gameObject.AddComponent<ScrollView>([&](ScrollView& view) {
        view.content = row;
        view.horizontal = true;
        view.vertical = false;
    });
    return window;
}

// Makes the template of the buttons for shapes and textures.
GameObject& MakeBlockButton() {
    auto& button = MakeIconButton(GameObject::CreateTemplate("Blocks"), "BlockButton", nullptr, ControlColor);
    button.GetComponent<CanvasRect>()->SetSizeDelta({84, 84});
    auto* picture = button.transform.Find("Icon")->GetComponent<Image>();
    picture->GetRect().Stretch(5, 5, 5, 5);
    button.gameObject.AddComponent<BlockButton>().preview = picture;
    return button.gameObject;
}

Ref<CanvasGroup> AddTab(GameObject& parent, const char* name, const char* title, Vector2 place, Vector2 size,
                        std::function<void()> choose) {
    auto& button = MakeButton(parent, name, title);
    button.GetComponent<CanvasRect>()->Pin({0, 1}, place, size);
    button.OnClick.Add(std::move(choose));
    return button.gameObject.AddComponent<CanvasGroup>();
}

// Adds the tabs: one for shapes, and one for paint with a colour and a texture tab.
void AddTabs(BlocksPanel& panel, GameObject& plate) {
    const Ref<BlocksPanel> self(panel);
    const auto choose = [self](const char* name) { return [self, name] { self->SwitchTab(name); }; };
    const auto chooseSub = [self](const char* name) { return [self, name] { self->SwitchSubTab(name); }; };
    const auto place = [](CanvasRect& rect, float left) {
        rect.SetAnchors({0, 1}, {1, 1});
        rect.SetPivot({0, 1});
        rect.SetAnchoredPosition({left, -80});
        rect.SetSizeDelta({-left - Step, 100});
    };
    auto& shapes = AddRow(plate, "Shapes");
    place(shapes, Step);
    panel.blockButtonsParent = shapes.transform.Find("Content");

    auto& paint = Place(plate, "Paint");
    paint.Stretch();
    auto& colors = Place(paint.gameObject, "Colors");
    place(colors, 280);
    ColorPicker& picker = MakeColorPicker(colors.gameObject, "BlockColor");
    picker.GetComponent<CanvasRect>()->Pin({0, 0.5f}, {0, 6}, {380, 96});
    panel.colorPicker = picker;
    auto& textures = AddRow(paint.gameObject, "Textures");
    place(textures, 280);
    panel.textureButtonsParent = textures.transform.Find("Content");

    BlocksPanel::Tab shapeTab, paintTab, colorTab, textureTab;
    shapeTab.name = "shape";
    shapeTab.content = shapes;
    shapeTab.button = AddTab(plate, "BlockShapesTab", "Shapes", {8, -8}, {130, 64}, choose("shape"));
    colorTab.name = "color";
    colorTab.content = colors;
    colorTab.button = AddTab(paint.gameObject, "BlockColorsTab", "Colours", {8, -88}, {128, 64}, chooseSub("color"));
    textureTab.name = "texture";
    textureTab.content = textures;
    textureTab.button =
        AddTab(paint.gameObject, "BlockTexturesTab", "Patterns", {144, -88}, {128, 64}, chooseSub("texture"));
    paintTab.name = "paint";
    paintTab.content = paint;
    paintTab.button = AddTab(plate, "BlockPaintTab", "Paint", {146, -8}, {130, 64}, choose("paint"));
    paintTab.subTabs = {colorTab, textureTab};
    panel.tabs = {shapeTab, paintTab};
}

void AddScale(BlocksPanel& panel, GameObject& plate) {
    auto& slider = MakeSlider(plate, "BlockScaleSlider", 0.5f, 3);
    slider.SetSilently(1);
    slider.GetComponent<CanvasRect>()->Pin({1, 1}, {-16, -12}, {190, 56});
    panel.scaleSlider = slider;
    auto& label = Label(plate, "Scale", "Block scale = 1", 19, {1, 0.5f});
    label.GetRect().Pin({1, 1}, {-216, -12}, {170, 56});
    panel.sliderScaleTxt = label;
}

void BuildBlocksPanel(Scene& scene) {
    const auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen) return;
    auto& place = Place(*hud->mainPlayScreen, "Blocks");
    place.Stretch();
    place.gameObject.AddComponent<BlocksPanel>([&](BlocksPanel& panel) {
        panel.config = Resources().Load<BlocksConfig>("Configs/BlocksConfig");
        panel.blockButtonPrefab = TemplateOnce("BlockButton", MakeBlockButton);
        auto& shown = Place(place.gameObject, "Shown");
        shown.Stretch();
        panel.shown = shown.gameObject;
        auto& plate = Panel(shown.gameObject, "Palette");
        panel.panelOpenSettings = {{48, -94}, {48, 220}};  // below the coins and the guide
        plate.GetRect().Pin(topMiddle, panel.panelOpenSettings.closePos, {680, 176});
        panel.panelPivot = plate.GetRect();
        AddKey(plate.gameObject, "Tab");
        if (Transform* key = plate.transform.Find("Key"))  // the usual corner is taken by the button to get into a car
            key->GetComponent<CanvasRect>()->Pin({1, 1}, {6, 6}, {0, 24});
        AddTabs(panel, plate.gameObject);
        AddScale(panel, plate.gameObject);

        const auto point = [&](const char* name, Vector2 at) {
            auto& rect = Place(shown.gameObject, name);
            rect.Pin(topMiddle, at, {});
            return Ref<CanvasRect>(rect);
        };
        panel.switchButtonOpenPoint = point("Open", {-260, -310});
        panel.switchButtonClosePoint = point("Closed", {-260, -126});
        auto& slide = MakeIconButton(shown.gameObject, "BlocksSwitchButton", Glyph("jump"), PanelColor);
        slide.GetComponent<CanvasRect>()->Pin(topMiddle, {}, {64, 64});
        slide.GetComponent<CanvasRect>()->SetPivot({0.5f, 0.5f});  // the button turns about its centre
        slide.GetComponent<CanvasRect>()->SetAnchoredPosition(panel.switchButtonClosePoint->AnchoredPosition());
        slide.OnClick.Add(panel, &BlocksPanel::SwitchPanelVisibility);
        panel.switchButton = Ref<CanvasRect>(slide.GetComponent<CanvasRect>());

        auto& crash = MakeIconButton(shown.gameObject, "CrashBlockButton", Glyph("erase"), PanelColor);
        crash.GetComponent<CanvasRect>()->Pin({0.5f, 0}, {180, 20}, {64, 64});
        crash.OnClick.Add(crash.gameObject.AddComponent<CrashBlockButton>(), &CrashBlockButton::OnClick);
        crash.gameObject.SetActive(false);
        panel.crashBlockButton = crash.gameObject;
        shown.gameObject.SetActive(false);
    });
    if (auto* view = FindComponent<ViewController>(scene)) view->characterView.emplace_back(place.gameObject);
    if (auto* camera = FindComponent<FreeCamModeButton>(scene)) camera->objectsToSwitch.emplace_back(place.gameObject);
}

const PlayLayer blocksPanel(306, "Blocks", BuildBlocksPanel);

}  // namespace

}  // namespace game
