// Touch controls to move, look and act. On devices with a keyboard they exist but are invisible.

#include "player/HudBuilder.h"

#include "core/Glyphs.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/platform/Platform.h"
#include "player/GravyButton.h"
#include "player/JumpButton.h"
#include "player/KeyCap.h"
#include "player/LookJoystick.h"
#include "player/MoveJoystick.h"
#include "player/OnScreenButtonCustom.h"
#include "player/PlayerKickButton.h"
#include "player/PlayerMobileInput.h"
#include "player/QuickShotButton.h"
#include "player/RotateButtonsManager.h"
#include "player/SceneVisibility.h"

namespace game::HudBuilder {

using namespace Widgets;

namespace {

bool IsComputer() { return Platform().device.kind == DeviceKind::Computer; }

// A round control over the look area, so that the finger that holds it can look round as well.
template <class T> T& AddRound(GameObject& area, const char* name, const char* glyph, Vector2 center, float size) {
    auto& disc = Panel(area, name, PanelColor, size / 2);
    At(disc, lowerRight, center, size);
    auto& icon = Picture(disc.gameObject, "Icon", Glyph(glyph));
    icon.GetRect().Stretch(size * 0.24f, size * 0.24f, size * 0.24f, size * 0.24f);
    return disc.gameObject.AddComponent<T>();
}

OnScreenButtonCustom& AddAction(GameObject& area, const char* name, const char* glyph, Vector2 center,
                                const char* control) {
    auto& button = AddRound<OnScreenButtonCustom>(area, name, glyph, center, 70);
    button.controlPath = control;
    return button;
}

// Adds a touch button for an action that has a key. On a computer it is hidden, as it would only be in the way.
void AddKeyAction(GameObject& area, const char* name, const char* glyph, Vector2 center, const char* key) {
    AddAction(area, name, glyph, center, key).gameObject.AddComponent<HideObjectOnPC>();
}

// Adds the arrows that turn the object in the gravity gun.
void AddTurnArrows(GameObject& area) {
    auto& middleOfAll = Place(area, "TurnArrows");
    middleOfAll.Pin(lowerRight, {-455, 325}, {});
    auto& arrows = middleOfAll.gameObject.AddComponent<RotateButtonsManager>();
    struct Arrow {
        const char* name;
        float turn;
        Vector3 axis;
    };
    const Arrow all[] = {{"TurnUp", -90, {-1, 0, 0}},
                         {"TurnRight", 180, {0, -1, 0}},
                         {"TurnDown", 90, {1, 0, 0}},
                         {"TurnLeft", 0, {0, 1, 0}}};
    for (size_t i = 0; i < arrows.buttons.size(); ++i) {
        auto& disc = Panel(middleOfAll.gameObject, all[i].name, PanelColor, 28);
        disc.GetRect().Pin(middle, {}, {56, 56});
        auto& icon = Picture(disc.gameObject, "Icon", Glyph("back"));
        icon.GetRect().Stretch(14, 14, 14, 14);
        icon.transform.SetLocalRotation(Quaternion::Euler(0, 0, all[i].turn));
        disc.gameObject.AddComponent<RotateButton>().dir = all[i].axis;
        arrows.buttons[i] = disc.GetRect();
    }
}

GravyButton& AddGravyButton(Hud& hud, GameObject& area, const Ref<CanvasRect>& crosshair) {
    auto& button = AddRound<GravyButton>(area, "GravyButton", "grab", {-275, 100}, 104);
    auto& glow = Picture(button.gameObject, "Glow", Glyph("ring"));
    glow.GetRect().Stretch(-8, -8, -8, -8);
    glow.color = Color::White.WithAlpha(0);
    button.glowImg = glow;
    button.crossHair = crosshair;
    // The ray goes through the part that is being built, so that another part behind it can be taken.
    button.layerMask =
        ~Layer::Mask(Layer::IgnoreRaycast, Layer::UI, Layer::PlayerParts, Layer::Character, Layer::Buildings);

    // On a computer the other controls are hidden, and this button stands beside the weapons.
    GameObject& parent = IsComputer() ? hud.screen : area;
    auto& freeze = MakeIconButton(parent, "KinematicButton", Glyph("freeze"), PanelColor);
    IsComputer() ? At(freeze, {0.5f, 0}, {180, 52}, 64) : At(freeze, lowerRight, {-420, 195}, 66);
    AddKey(freeze.gameObject, "Alt");
    freeze.OnClick.Add(button, &GravyButton::KinematicButtonClick);
    button.kinematicButton = freeze.gameObject.AddComponent<CanvasGroup>();
    button.kinematicButton->alpha = 0;
    freeze.gameObject.SetActive(false);  // drags over its place look round
    return button;
}

}  // namespace

GravyButton& AddTouchControls(Hud& hud, const Ref<CanvasRect>& crosshair) {
    auto& controls = Place(hud.screen, "TouchControls");
    controls.Stretch();
    auto& group = controls.gameObject.AddComponent<CanvasGroup>();
    if (IsComputer()) group.alpha = 0;  // invisible, but keys and mouse still press them

    auto& stick = Place(controls.gameObject, "MoveJoystick");
    stick.SetAnchors({0, 0}, {0.38f, 0.7f});
    stick.SetPivot(lowerLeft);
    stick.SetSizeDelta({});
    stick.gameObject.AddComponent<Image>().color = Color::Clear;
    auto& back = Panel(stick.gameObject, "MoveStick", PanelColor.WithAlpha(0.45f), 90);
    At(back, lowerLeft, {140, 150}, 180);
    auto& handle = Panel(back.gameObject, "Handle", Color(1, 1, 1, 0.85f), 38);
    At(handle, middle, {}, 76);
    back.isTarget = handle.isTarget = false;
    auto& joystick = stick.gameObject.AddComponent<MoveJoystick>([&](MoveJoystick& made) {
        made.background = back.GetRect();
        made.handle = handle.GetRect();
    });

    auto& look = Place(controls.gameObject, "LookJoystick");
    look.SetAnchors({0.38f, 0}, {1, 1});
    look.SetPivot(lowerRight);
    look.SetSizeDelta({});
    look.gameObject.AddComponent<Image>().color = Color::Clear;
    GameObject& area = look.gameObject;
    hud.view.lookJoysticks = {area.AddComponent<LookJoystick>()};

    auto& hands = Place(area, "Hands");
    hands.Stretch();
    GameObject& fight = hands.gameObject;
    auto& shoot = AddRound<ShootButton>(fight, "ShootButton", "fire", {-130, 140}, 130);
    shoot.gameObject.SetTag("ShootButton");
    GravyButton& gravity = AddGravyButton(hud, fight, crosshair);
    AddTurnArrows(fight);
    auto& jump = AddRound<JumpButton>(area, "JumpButton", "jump", {-95, 275}, 90);
    jump.jetpackSound = jump.gameObject.AddComponent<AudioSource>([](AudioSource& jet) {
        jet.clip = MakeSound("engine.jet");
        jet.loop = true;
        jet.volume = 0;
    });
    AddAction(fight, "AimButton", "aim", {-215, 245}, "<Gamepad>/leftTrigger");
    AddKeyAction(fight, "ReloadButton", "reload", {-330, 205}, "<Keyboard>/r");
    AddKeyAction(fight, "GrenadeButton", "grenade", {-385, 100}, "<Keyboard>/g");
    AddKeyAction(fight, "MeleeButton", "melee", {-300, 310}, "<Keyboard>/v");
    auto& kick = AddRound<ButtonExtended>(fight, "PlayerKickButton", "kick", {-205, 350}, 70);
    kick.gameObject.AddComponent<PlayerKickButton>()._button = kick;
    AddKeyAction(area, "CrouchButton", "crouch", {-50, 380}, "<Keyboard>/c");
    AddKeyAction(area, "RunButton", "run", {-50, 470}, "<Keyboard>/leftShift");

    hud.screen.AddComponent<PlayerMobileInput>().joystick = joystick;
    hud.main.InputPanel = stick.gameObject.AddComponent<CanvasGroup>();
    hud.view.characterView.push_back(controls.gameObject);
    return gravity;
}

// A box with six buttons. It stays closed until its button is tapped, so that it is not in the way.
void AddRareActions(Hud& hud) {
    if (IsComputer()) return;
    auto& onFoot = Place(hud.screen, "RareActionsOnFoot");
    onFoot.Stretch();
    hud.view.characterView.emplace_back(onFoot.gameObject);
    auto& box = Panel(onFoot.gameObject, "RareActions", PanelColor, 14);
    box.GetRect().Pin(upperLeft, {96, -308}, {418, 124});
    constexpr std::pair<const char*, const char*> actions[] = {
        {"Put away", "<Keyboard>/h"},    {"Lower", "<Keyboard>/l"},         {"Laser", "<Keyboard>/t"},
        {"Look at it", "<Keyboard>/f2"}, {"Lean left", "<Keyboard>/comma"}, {"Lean right", "<Keyboard>/period"}};
    for (int i = 0; const auto& [name, key] : actions) {
        auto& plate = Panel(box.gameObject, name, ControlColor, 10);
        plate.GetRect().Pin(upperLeft, {8.0f + 136 * float(i % 3), -8.0f - 56 * float(i / 3)}, {130, 50});
        Label(plate.gameObject, "Label", name, 20).GetRect().Stretch();
        plate.gameObject.AddComponent<OnScreenButtonCustom>().controlPath = key;
        ++i;
    }
    box.gameObject.SetActive(false);
    AddCorner(onFoot.gameObject, "RareActionsButton", "hand", "", upperLeft, {20, -308}).OnClick.Add(box, [&box] {
        box.gameObject.SetActive(!box.gameObject.ActiveSelf());
    });
}

void AddQuickShot(Hud& hud) {
    Transform& hands = *hud.screen.GetTransform().FindChildByName("Hands");
    auto& trigger = *hands.Find("ShootButton")->GetComponent<ShootButton>();
    auto& shot = AddRound<QuickShotButton>(hands.gameObject, "QuickShotButton", "aim", {-215, 245}, 70);
    shot.trigger = trigger;
    auto& leave = MakeIconButton(hands.gameObject, "AimCloseButton", Glyph("close"), PanelColor);
    At(leave, lowerRight, {-300, 310}, 64);
    leave.OnClick.Add(trigger, &ShootButton::CancelAim);
    leave.gameObject.SetActive(false);
    trigger._aimType = AimStatus::On;
    trigger.aimButton = shot.gameObject;
    trigger._aimShootButton = shot.GetComponent<CanvasRect>();
    trigger._aimCloseButton = leave.gameObject;
    hands.gameObject.AddComponent<QuickShotSwitch>().button = shot.gameObject;
}

}  // namespace game::HudBuilder
