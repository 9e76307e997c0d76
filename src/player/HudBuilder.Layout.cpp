// The screen on which the player arranges the controls of the play screen. It is opened from the settings.

#include "player/HudBuilder.h"
#include "core/PlayLayer.h"
#include "core/WindowOverGame.h"
#include "engine/base/World.h"
#include "engine/platform/Platform.h"
#include "menu/SettingsPanel.h"
#include "player/AdjustableUi.h"
#include "player/ControlPlace.h"
#include "player/MainUIManager.h"
#include "player/PanelWidgets.h"

namespace game::HudBuilder {

using namespace Widgets;

namespace {

constexpr const char* always[] = {"Health",         "Fuel",           "WeaponPanel",   "MenuButton",
                                  "EraseMapButton", "SettingsButton", "FreeCamButton", "BinocularsButton"};
// Controls that are hidden on devices with a keyboard.
constexpr const char* forThumbs[] = {
    "MoveStick",        "ShootButton",     "GravyButton",  "KinematicButton",      "JumpButton",
    "AimButton",        "QuickShotButton", "ReloadButton", "GrenadeButton",        "MeleeButton",
    "PlayerKickButton", "CrouchButton",    "RunButton",    "SpecialAttackButton1", "SpecialAttackButton2"};

Button& AddChoice(GameObject& bar, const char* name, const char* text, Color color = ControlColor) {
    auto& button = MakeButton(bar, name, text, color);
    button.GetComponent<CanvasRect>()->SetSizeDelta({150, 64});
    return button;
}

// Adds the current size to the slider's handle, and the smallest and largest beside it.
void AddNumbers(Slider& size) {
    const auto add = [](GameObject& parent, const char* name, Vector2 corner, Vector2 place, Color color) {
        auto& text = Label(parent, name, "", 15);
        text.GetRect().Pin(corner, place, {36, 18});
        text.color = color;
        return Ref<Text>(text);
    };
    auto& numbers = size.gameObject.AddComponent<SliderController>();
    numbers.slider = size;
    numbers.addPersentageSymbol = false;
    numbers.handlerTxt = add(size.handle->gameObject, "Size", middle, {}, OnAccent);
    numbers.minTxt = add(size.gameObject, "Smallest", lowerLeft, {-12, -10}, Color::White);
    numbers.maxTxt = add(size.gameObject, "Largest", lowerRight, {12, -10}, Color::White);
}

void BuildLayoutEditor(Scene& scene) {
    auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen) return;
    Canvas& canvas = CreateCanvas("LayoutEditor", 26);
    GameObject& screen = canvas.gameObject;
    screen.AddComponent<WindowOverGame>();
    auto& group = screen.AddComponent<CanvasGroup>();
    group.alpha = 0;
    auto& shade = Panel(screen, "Shade", {0.1f, 0.11f, 0.17f, 0.72f}, 1);
    shade.GetRect().Stretch();

    auto& glow = Panel(screen, "Glow", Accent.WithAlpha(0.55f), 16);
    glow.GetRect().Pin(middle, {}, {112, 112});
    glow.isTarget = false;
    auto& elements = Place(screen, "Elements");
    elements.Stretch();

    auto& bar = Panel(screen, "Choices");
    bar.GetRect().Pin(middle, {0, 40}, {760, 88});  // in the middle, where no control is
    auto& row = bar.gameObject.AddComponent<HorizontalLayout>();
    row.spacing = Step * 2;
    row.alignment = middle;
    auto& size = MakeSlider(bar.gameObject, "LayoutSizeSlider", 0.5f, 2);
    size.GetComponent<CanvasRect>()->SetSizeDelta({210, 48});
    AddNumbers(size);

    auto& editor = screen.AddComponent<AdjustableUi>([&](AdjustableUi& made) {
        made.elements = elements.gameObject;
        made.glowFx = glow.gameObject;
        made.scaleSlider = size;
        made.mainUi = hud;
        made.canvasGroup = group;
        const auto add = [&](const char* name) {
            if (CanvasRect* control = ControlPlace::Find(*hud, name)) made.controls.emplace_back(control);
        };
        for (const char* name : always) add(name);
        if (Platform().device.kind != DeviceKind::Computer)
            for (const char* name : forThumbs) add(name);
    });
    const Ref<AdjustableUi> self(editor);
    AddChoice(bar.gameObject, "LayoutResetButton", "Reset").OnClick.Add([self] { self->ApplyElementsSettings(true); });
    AddChoice(bar.gameObject, "LayoutSaveButton", "Save", Accent).OnClick.Add([self] { self->SaveElements(false); });
    AddChoice(bar.gameObject, "LayoutCloseButton", "Close").OnClick.Add([self] { self->SwitchActive(false); });
    screen.SetActive(false);

    auto* settings = FindComponent<SettingsPanel>(scene);
    Transform* buttons = settings ? settings->transform.FindChildByName("Doors") : nullptr;
    if (!buttons) return;
    auto& open = MakeButton(buttons->gameObject, "LayoutButton", "Arrange the controls");
    open.GetComponent<CanvasRect>()->SetSizeDelta({280, 64});
    open.OnClick.Add([self, panel = Ref<SettingsPanel>(settings)] {
        panel->Hide();
        self->SwitchActive(true);
    });
}

const PlayLayer layoutEditor(540, "LayoutEditor", BuildLayoutEditor);

}  // namespace

}  // namespace game::HudBuilder
