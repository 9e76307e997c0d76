// Puts the play screen together: what the player touches, what he reads, and the screen of his death.

#include "catalogue/GravyButton.h"
#include "catalogue/KelvaryButton.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/Glyphs.h"
#include "core/Layers.h"
#include "core/OnScreenButtonCustom.h"
#include "core/PauseManager.h"
#include "core/UserInputManager.h"
#include "core/menu/MainMenu.h"
#include "core/menu/SettingsPanel.h"
#include "core/scene/SimpleCameraController.h"
#include "engine/base/World.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Widgets.h"
#include "player/ChangeWeaponPanel.h"
#include "player/CharacterHealth.h"
#include "player/CrosshairController.h"
#include "player/DamageDirection.h"
#include "player/DeathObject.h"
#include "player/DeathObjectBuilder.h"
#include "player/EraseMapButton.h"
#include "player/GamePlayStatsTracker.h"
#include "player/HealthBar.h"
#include "player/HudDamageManager.h"
#include "player/InCarButton.h"
#include "player/JumpButton.h"
#include "player/KeyCap.h"
#include "player/LookJoystick.h"
#include "player/MainUIManager.h"
#include "player/MessageOnTheScreen.h"
#include "player/MoveJoystick.h"
#include "player/PlayerMobileInput.h"
#include "player/PlayerMorphHandler.h"
#include "player/PointerManager.h"
#include "player/RespawnButton.h"
#include "player/UiTimer.h"
#include "player/ViewController.h"
#include "player/WeaponInHand.h"
#include "services/GameMapEventsSender.h"
#include "weapons/MissileExplosiveButton.h"
#include "weapons/WeaponPicture.h"

namespace game {

namespace {

using namespace Widgets;
using Ombrevo::Kestrune::WeaponType;

constexpr Vector2 lowerLeft{0, 0}, lowerRight{1, 0}, upperLeft{0, 1}, upperRight{1, 1}, top{0.5f, 1},
    middle{0.5f, 0.5f};

bool IsComputer() { return Platform().device.kind == DeviceKind::Computer; }

// The play screen under construction.
struct Hud {
    MainUIManager& main;
    GameObject& screen;  // all but the death screen
    ViewController& view;
};

void At(Component& control, Vector2 corner, Vector2 center, float size) {
    auto* rect = control.GetComponent<CanvasRect>();
    rect->SetAnchors(corner, corner);
    rect->SetPivot(middle);
    rect->SetAnchoredPosition(center);
    rect->SetSizeDelta({size, size});
}

// --- Moving, looking, acting ---

// A round control over the look area, so that the finger that holds it can look round as well.
template <class T> T& AddRound(GameObject& area, const char* name, const char* glyph, Vector2 center, float size) {
    auto& disc = Panel(area, name, PanelColor, size / 2);
    At(disc, lowerRight, center, size);
    auto& icon = Picture(disc.gameObject, "Icon", Glyph(glyph));
    icon.GetRect().Stretch(size * 0.24f, size * 0.24f, size * 0.24f, size * 0.24f);
    return disc.gameObject.AddComponent<T>();
}

void AddAction(GameObject& area, const char* name, const char* glyph, Vector2 center, const char* control) {
    AddRound<OnScreenButtonCustom>(area, name, glyph, center, 70).controlPath = control;
}

GravyButton& AddGravyButton(Hud& hud, GameObject& area, const Ref<CanvasRect>& crosshair) {
    auto& button = AddRound<GravyButton>(area, "GravyButton", "grab", {-275, 100}, 104);
    auto& glow = Picture(button.gameObject, "Glow", Glyph("ring"));
    glow.GetRect().Stretch(-8, -8, -8, -8);
    glow.color = Color::White.WithAlpha(0);
    button.glowImg = glow;
    button.crossHair = crosshair;
    button.layerMask = ~Layer::Mask(Layer::IgnoreRaycast, Layer::UI, Layer::PlayerParts, Layer::Character);

    // With a keyboard the other controls are hidden, and this one stands beside the weapons.
    GameObject& parent = IsComputer() ? hud.screen : area;
    auto& freeze = MakeIconButton(parent, "KinematicButton", Glyph("freeze"), PanelColor);
    IsComputer() ? At(freeze, {0.5f, 0}, {180, 52}, 64) : At(freeze, lowerRight, {-420, 195}, 66);
    AddKey(freeze.gameObject, "Alt");
    freeze.OnClick.Add(button, &GravyButton::KinematicButtonClick);
    button.kinematicButton = freeze.gameObject.AddComponent<CanvasGroup>();
    button.kinematicButton->alpha = 0;
    return button;
}

GravyButton& AddTouchControls(Hud& hud, const Ref<CanvasRect>& crosshair) {
    auto& controls = Place(hud.screen, "TouchControls");
    controls.Stretch();
    auto& group = controls.gameObject.AddComponent<CanvasGroup>();
    if (IsComputer()) group.alpha = 0;  // keys and mouse press them

    auto& stick = Place(controls.gameObject, "MoveJoystick");
    stick.SetAnchors({0, 0}, {0.38f, 0.7f});
    stick.SetPivot(lowerLeft);
    stick.SetSizeDelta({});
    stick.gameObject.AddComponent<Image>().color = Color::Clear;
    auto& back = Panel(stick.gameObject, "Background", PanelColor.WithAlpha(0.45f), 90);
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

    auto& shoot = AddRound<ShootButton>(area, "ShootButton", "fire", {-130, 140}, 130);
    shoot.gameObject.SetTag("ShootButton");
    GravyButton& gravity = AddGravyButton(hud, area, crosshair);
    AddRound<JumpButton>(area, "JumpButton", "jump", {-95, 275}, 90);
    AddAction(area, "AimButton", "aim", {-215, 245}, "<Gamepad>/leftTrigger");
    AddAction(area, "ReloadButton", "reload", {-330, 205}, "<Keyboard>/r");
    AddAction(area, "GrenadeButton", "grenade", {-385, 100}, "<Keyboard>/g");
    AddAction(area, "MeleeButton", "melee", {-300, 310}, "<Keyboard>/v");
    AddAction(area, "CrouchButton", "crouch", {-50, 380}, "<Keyboard>/c");
    AddAction(area, "RunButton", "run", {-50, 470}, "<Keyboard>/leftShift");

    hud.screen.AddComponent<PlayerMobileInput>().joystick = joystick;
    hud.main.InputPanel = group;
    hud.view.characterView.push_back(controls.gameObject);
    return gravity;
}

// --- What the player reads ---

GameObject& AddCrosshairKind(GameObject& list, const char* name, int bars, float gap, float length) {
    auto& rect = Place(list, name);
    rect.Pin(middle, {}, {60, 60});
    auto& shape = rect.gameObject.AddComponent<CrosshairShape>();
    shape.isTarget = false;
    shape.bars = bars;
    shape.gap = gap;
    shape.length = length;
    return rect.gameObject;
}

Ref<CanvasRect> AddCrosshair(Hud& hud) {
    auto& rect = Place(hud.screen, "Crosshair");
    rect.Pin(middle, {}, {60, 60});
    auto& kinds = Place(rect.gameObject, "Kinds");
    kinds.gameObject.SetActive(false);
    GameObject& guns = AddCrosshairKind(kinds.gameObject, "Guns", 4, 8, 11);
    GameObject& tools = AddCrosshairKind(kinds.gameObject, "Tools", 0, 0, 0);
    tools.GetComponent<CrosshairShape>()->dot = 8;
    auto& content = Place(rect.gameObject, "Content");
    content.Pin(middle, {}, {60, 60});
    Instantiate(guns, &content.transform);
    rect.gameObject.AddComponent<CrosshairController>([&](CrosshairController& crosshair) {
        crosshair._content = content.gameObject;
        crosshair.List = {guns, tools};
        CrosshairData forGuns{"Guns", guns, {}}, forTools{"Tools", tools, {}};
        for (int i = 0; i < Ombrevo::Kestrune::WeaponTypeCount; ++i) {
            const auto type = WeaponType(i);
            const bool tool = type == WeaponType::GravyGun || type == WeaponType::ToolGun ||
                              type == WeaponType::Crowbar || type == WeaponType::None || type >= WeaponType::SprayPaint;
            (tool ? forTools : forGuns).WeaponTypes.push_back(type);
        }
        crosshair._crosshairConfig.crosshairs = {forGuns, forTools};
    });
    hud.main.crossHair = rect.gameObject;
    return rect;
}

void AddHealth(Hud& hud) {
    auto& panel = Panel(hud.screen, "Health");
    panel.isTarget = false;
    panel.GetRect().Pin(upperLeft, {92, -20}, {236, 56});
    auto& heart = Picture(panel.gameObject, "Icon", Glyph("heart"));
    heart.GetRect().Pin({0, 0.5f}, {12, 0}, {32, 32});
    heart.color = Danger;
    auto& bar = MakeBar(panel.gameObject, "Bar", Danger);
    bar.GetComponent<CanvasRect>()->Pin({0, 0.5f}, {54, 0}, {118, 16});
    auto& number = Label(panel.gameObject, "Number", "100", 24, {0.5f, 0.5f});
    number.GetRect().Pin({1, 0.5f}, {-8, 0}, {48, 40});
    hud.main.healthTmp = {number};
    panel.gameObject.AddComponent<HealthBar>().bar = bar;
}

// The jetpack finds the bar by its name.
void AddFuel(Hud& hud) {
    auto& panel = Panel(hud.screen, "Fuel");
    panel.isTarget = false;
    panel.GetRect().Pin(upperLeft, {92, -84}, {182, 32});
    auto& icon = Picture(panel.gameObject, "Icon", Glyph("jetpack"));
    icon.GetRect().Pin({0, 0.5f}, {14, 0}, {24, 24});
    auto& track = Panel(panel.gameObject, "Track", ControlColor, 5);
    track.GetRect().Pin({0, 0.5f}, {54, 0}, {118, 10});
    track.isTarget = false;
    auto& bar = Picture(track.gameObject, "JetpackFuel", nullptr);
    bar.GetRect().Stretch();
    bar.type = Image::Type::Filled;
    bar.color = Accent;
}

void AddDamage(Hud& hud) {
    auto& rect = Place(hud.screen, "Damage");
    rect.Stretch();
    rect.transform.SetAsFirstSibling();  // what has to be read lies above
    auto& group = rect.gameObject.AddComponent<CanvasGroup>();
    group.alpha = 0;
    group.blocksPointers = false;
    rect.gameObject.AddComponent<DamageRim>().isTarget = false;
    auto& direction = Place(hud.screen, "DamageDirection");
    direction.Pin(middle, {}, {320, 320});
    direction.transform.SetAsFirstSibling();
    direction.gameObject.AddComponent<DamageDirection>().isTarget = false;
    hud.screen.AddComponent<HudDamageManager>([&](HudDamageManager& damage) {
        damage.m_canvasGroup = group;
        damage.ShakeObject = hud.screen.GetTransform().Find("Health")->gameObject;
        damage.ShakeIntensity = 5;  // canvas units
        damage.ShakeDecay = 0.35f;
        damage.ShakeAmount = 0.002f;
    });
}

void AddMessage(Hud& hud) {
    auto& window = Place(hud.screen, "Message");
    window.Pin(top, {0, -124}, {640, 56});
    window.SetPivot(middle);  // the text comes to rest there
    window.gameObject.AddComponent<Mask>();
    auto& back = Panel(window.gameObject, "Back", PanelColor.WithAlpha(0));
    back.GetRect().Stretch();
    back.isTarget = false;
    auto& text = Label(window.gameObject, "Text", "", 24);
    text.GetRect().Pin(middle, {0, 64}, {620, 56});
    text.smallestSize = 14;
    window.gameObject.AddComponent<MessageOnTheScreen>([&](MessageOnTheScreen& message) {
        message.message = text;
        message.back = back;
    });
}

void AddTimer(Hud& hud) {
    auto& panel = Panel(hud.screen, "Timer");
    panel.GetRect().Pin(top, {0, -160}, {320, 112});
    panel.isTarget = false;
    auto& timer = hud.main.gameObject.AddComponent<UiTimer>();  // it goes on while the player is dead
    timer.timerObject = panel.gameObject;
    const auto line = [&](const char* name, float size, float y) -> Text& {
        auto& label = Label(panel.gameObject, name, "", size);
        label.GetRect().Pin(top, {0, y}, {304, size * 1.3f});
        return label;
    };
    timer.titleTxt = line("Title", 20, -6);
    timer.timerTxt = line("Time", 34, -32);
    timer.additionalMessageTxt = line("Text", 18, -80);
    panel.gameObject.SetActive(false);
    hud.main.uiTimer = timer;
}

// The quests of the role-play city show their targets with it.
void AddPointers(Hud& hud) {
    auto& area = Place(hud.screen, "Pointers");
    area.Stretch(64, 104, 64, 128);
    auto& original = Place(area.gameObject, "Pointer");
    original.SetSizeDelta({48, 48});
    original.gameObject.SetActive(false);
    auto& manager = area.gameObject.AddComponent<PointerManager>();
    manager.pointerPrefab = original.gameObject.AddComponent<PointerIcon>([&](PointerIcon& pointer) {
        pointer.mainIcon = Picture(original.gameObject, "Icon", nullptr);
        pointer.mainIcon->GetRect().Stretch();
        pointer.distanceTxt = Label(original.gameObject, "Distance", "", 20);
        pointer.distanceTxt->GetRect().Pin({0.5f, 0}, {0, -26}, {80, 26});
    });
}

// --- Buttons ---

Button& AddWeapon(GameObject& row, ChangeWeaponPanel& panel, int number, void (ChangeWeaponPanel::*onClick)()) {
    const std::string digit = std::to_string(number);
    auto& button = MakeIconButton(row, "WeaponButton" + digit, nullptr, PanelColor);
    button.transform.Find("Icon")->GetComponent<CanvasRect>()->Stretch(2, 2, 2, 2);  // their pictures have a free edge
    AddKey(button.gameObject, digit);
    button.OnClick.Add(panel, onClick);
    return button;
}

// Above the row: what is left in the magazine, and the grenades.
void AddCounter(ChangeWeaponPanel& panel) {
    GameObject& row = panel.gameObject;
    auto& back = Panel(row, "WeaponCounter");
    back.gameObject.AddComponent<LayoutElement>().ignoresLayout = true;
    back.isTarget = false;
    back.GetRect().Pin({0.5f, 0}, {0, 76}, {228, 44});
    const auto icon = [&](const char* glyph, float x) {
        Picture(back.gameObject, "Icon", Glyph(glyph)).GetRect().Pin({0, 0.5f}, {x, 0}, {24, 24});
    };
    const auto number = [&](const char* name, float x, float width, float size, float side) -> Text& {
        auto& label = Label(back.gameObject, name, "", size, {side, 0.5f});
        label.GetRect().Pin({0, 0.5f}, {x, 0}, {width, 40});
        return label;
    };
    icon("bullet", 12);
    icon("grenade", 164);
    auto& counter = row.AddComponent<WeaponInHand>();
    counter.panel = panel;
    counter.counter = back.gameObject;
    counter.rounds = number("Rounds", 36, 54, 28, 1);
    counter.magazine = number("Magazine", 96, 60, 20, 0);
    counter.magazine->color = Color::White.WithAlpha(0.75f);
    counter.grenades = number("Grenades", 190, 32, 24, 0);
    back.gameObject.SetActive(false);
}

void AddWeapons(Hud& hud, GravyButton& gravity) {
    auto& row = Place(hud.screen, "WeaponPanel");
    row.Pin({0.5f, 0}, {0, 20}, {460, 68});
    auto& layout = row.gameObject.AddComponent<HorizontalLayout>();
    layout.spacing = Step;
    layout.alignment = middle;
    auto& panel = row.gameObject.AddComponent<ChangeWeaponPanel>();
    panel.mainGunButton = AddWeapon(row.gameObject, panel, 1, &ChangeWeaponPanel::MainGunButtn_OnClick);
    panel.gravyGunButton = AddWeapon(row.gameObject, panel, 2, &ChangeWeaponPanel::GravyGun_OnClick);
    panel.toolsButton = AddWeapon(row.gameObject, panel, 3, &ChangeWeaponPanel::ToolsOnClick);
    panel.portalGunButton = AddWeapon(row.gameObject, panel, 4, &ChangeWeaponPanel::PortalGunOnClick);
    panel.emptyHands = AddWeapon(row.gameObject, panel, 5, &ChangeWeaponPanel::SetEmptyHands);
    panel.crowbarHands = AddWeapon(row.gameObject, panel, 6, &ChangeWeaponPanel::SetCrownar);
    panel.currentWeaponImage = panel.mainGunButton->transform.Find("Icon")->GetComponent<Image>();
    panel.gravyButton = gravity;
    const auto show = [](const Ref<Button>& button, WeaponType type) {
        button->transform.Find("Icon")->GetComponent<Image>()->sprite = WeaponPicture(type);
    };
    show(panel.gravyGunButton, WeaponType::GravyGun);
    show(panel.toolsButton, WeaponType::ToolGun);
    show(panel.crowbarHands, WeaponType::Crowbar);
    panel._shootButton = hud.screen.GetComponentInChildren<ShootButton>(true)->gameObject;
    hud.view.characterView.push_back(row.gameObject);
    AddCounter(panel);
}

Button& AddCorner(Hud& hud, const char* name, const char* glyph, const char* key, Vector2 corner, Vector2 place,
                  Color color = PanelColor) {
    auto& button = MakeIconButton(hud.screen, name, Glyph(glyph), color);
    button.GetComponent<CanvasRect>()->Pin(corner, place, {56, 56});
    AddKey(button.gameObject, key);
    return button;
}

void AddCatalogueButton(Hud& hud) {
    auto& glow = Picture(hud.screen, "CatalogueGlow", DiscSprite());
    At(glow, upperRight, {-58, -58}, 12);
    glow.color = Accent.WithAlpha(0.35f);
    auto& button = AddCorner(hud, "SpawnPanelButton", "catalogue", "Q", upperRight, {-20, -20}, Accent);
    button.GetComponent<CanvasRect>()->SetSizeDelta({76, 76});
    auto* icon = button.transform.Find("Icon")->GetComponent<Image>();
    icon->color = OnAccent;
    auto& hand = Picture(hud.screen, "CatalogueHand", Glyph("hand"));
    At(hand, upperRight, {-58, -140}, 64);
    hand.gameObject.SetActive(false);
    auto& opener = button.gameObject.AddComponent<KelvaryButton>([&](KelvaryButton& made) {
        made.pivot = icon->transform;
        made.lightFx = glow.transform;
        made._tutorialHand = hand.gameObject;
    });
    button.OnClick.Add(opener, &KelvaryButton::Click);
}

void AddButtons(Hud& hud) {
    AddCorner(hud, "MenuButton", "menu", "Esc", upperLeft, {20, -20}).gameObject.AddComponent<MenuButton>();
    auto& eraser = AddCorner(hud, "EraseMapButton", "erase", "Del", upperRight, {-112, -20});
    hud.main.eraseMapButton = eraser.gameObject.AddComponent<EraseMapButton>();
    eraser.OnClick.Add(*hud.main.eraseMapButton, &EraseMapButton::Click);

    AddCorner(hud, "SettingsButton", "settings", "O", upperLeft, {20, -84}).OnClick.Add([] {
        if (SettingsPanel* settings = SettingsPanel::Instance()) settings->Show();
    });

    AddCatalogueButton(hud);

    auto& enter = MakeIconButton(hud.screen, "InCarButton", Glyph("enter"), Accent);
    enter.transform.Find("Icon")->GetComponent<Image>()->color = OnAccent;
    enter.GetComponent<CanvasRect>()->Pin({1, 0.5f}, {-200, 60}, {84, 84});
    AddKey(enter.gameObject, "F");
    hud.main.inCarButton =
        enter.gameObject.AddComponent<InCarButton>([&](InCarButton& button) { button.button = enter; });
    enter.gameObject.SetActive(false);

    auto& leave = MakeIconButton(hud.screen, "VehicleExitButton", Glyph("leave"), Accent);
    leave.transform.Find("Icon")->GetComponent<Image>()->color = OnAccent;
    leave.GetComponent<CanvasRect>()->Pin({1, 0.5f}, {-20, 60}, {84, 84});
    AddKey(leave.gameObject, "F");
    leave.OnClick.Add(leave.gameObject.AddComponent<VehicleExitButton>(), &VehicleExitButton::ExitCar);
    leave.gameObject.SetActive(false);
    hud.view.vehicleView.push_back(leave.gameObject);
}

// --- A guided missile ---

// Its camera lies over that of the player, who looks round with the same area.
void AddMissileView(Hud& hud) {
    GameObject& eyes = GameObject::Create("MissileCamera");
    eyes.SetActive(false);
    auto& camera = eyes.AddComponent<Camera>();
    camera.depth = 50;
    camera.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    auto& rig = eyes.AddComponent<CameraRig>();
    hud.view.missileCameraController = eyes.AddComponent<SimpleCameraController>([&](SimpleCameraController& made) {
        made.camera = camera;
        made.virtualCam = rig;
    });

    auto& controls = Place(hud.screen, "MissileControls");
    controls.Stretch();
    controls.transform.SetAsFirstSibling();
    auto& look = Place(controls.gameObject, "MissileLookJoystick");
    look.Stretch();
    look.gameObject.AddComponent<Image>().color = Color::Clear;
    hud.view.lookJoysticks.emplace_back(look.gameObject.AddComponent<LookJoystick>());
    auto& explode = MakeIconButton(controls.gameObject, "MissileExplosiveButton", Glyph("fire"), Danger);
    explode.GetComponent<CanvasRect>()->Pin(lowerRight, {-60, 60}, {120, 120});
    AddKey(explode.gameObject, "Click");
    explode.OnClick.Add(explode.gameObject.AddComponent<MissileExplosiveButton>(), &MissileExplosiveButton::Click);
    controls.gameObject.SetActive(false);
    hud.view.missileView = controls.gameObject;
}

// --- Death ---

InfoStatDisplay& AddFigure(GameObject& list, const char* name, const char* title, InfoStatDisplay::StatType type) {
    auto& row = Place(list, name);
    row.SetSizeDelta({400, 44});
    Label(row.gameObject, "Title", title, 24, {0, 0.5f}).GetRect().Stretch(16, 0, 0, 0);
    auto& value = Label(row.gameObject, "Value", "0", 28, {1, 0.5f});
    value.GetRect().Stretch(0, 0, 16, 0);
    value.color = Accent;
    auto& figure = row.gameObject.AddComponent<InfoStatDisplay>();
    figure._type = type;
    figure._value = value;
    return figure;
}

void AddDeathScreen(Hud& hud, GamePlayStatsTracker& stats, DeathObject& body) {
    auto& screen = Panel(hud.main.gameObject, "DeathScreen", {0.12f, 0.02f, 0.03f, 0.5f}, 1);
    screen.GetRect().Stretch();
    auto& window = Panel(screen.gameObject, "Window");
    window.GetRect().Pin({1, 0.5f}, {-120, 0}, {480, 480});
    auto& title = Label(window.gameObject, "Title", "You died", 44);
    title.GetRect().Pin(top, {0, -20}, {440, 60});
    title.color = Danger;
    auto& list = Place(window.gameObject, "Figures");
    list.Pin(top, {0, -96}, {400, 200});
    list.gameObject.AddComponent<VerticalLayout>().spacing = 4;
    using enum InfoStatDisplay::StatType;
    auto& info = window.gameObject.AddComponent<GamePlayInfoUI>();
    info._aliveTime = AddFigure(list.gameObject, "AliveTime", "Time alive", Time);
    info._killedEnemies = AddFigure(list.gameObject, "KilledEnemies", "Enemies beaten", Value);
    info._spawnedItems = AddFigure(list.gameObject, "SpawnedItems", "Things placed", Value);
    info._bulletsShot = AddFigure(list.gameObject, "BulletsShot", "Shots fired", Value);
    stats._ui = info;

    const auto respawn = [&](const char* name, const char* text, Color color, float y, bool withBazooka) {
        auto& button = MakeButton(window.gameObject, name, text, color);
        button.GetComponent<CanvasRect>()->Pin({0.5f, 0}, {0, y}, {400, 68});
        auto& made = button.gameObject.AddComponent<RespawnButton>();
        made.deathObject = body;
        made.withBazooka = withBazooka;
        button.OnClick.Add(made, &RespawnButton::Click);
        return Ref<GameObject>(button.gameObject);
    };
    const auto start = respawn("RespawnButton", "Start again", Accent, 104, false);
    respawn("RespawnWithBazookaButton", "Go on with a rocket launcher", ControlColor, 24, true);
    AddKey(*start, "Enter");
    hud.main.deathScreen = screen.gameObject.AddComponent<DeathScreenMain>();
    screen.gameObject.SetActive(false);
}

void BuildHud(Scene&) {
    Canvas& canvas = CreateCanvas("Hud", 10);
    auto& screen = Place(canvas.gameObject, "PlayScreen");
    screen.Stretch();
    GameObject& services = GameObject::Create("PlayServices");
    services.AddComponent<UserInputManager>();
    services.AddComponent<GameMapEventsSender>();
    services.AddComponent<PlayerMorphHandler>();
    if (!PauseManager::Instance()) GameObject::Create("PauseManager").AddComponent<PauseManager>();
    auto& stats = services.AddComponent<GamePlayStatsTracker>();

    Hud hud{canvas.gameObject.AddComponent<MainUIManager>(), screen.gameObject,
            services.AddComponent<ViewController>()};
    hud.main.mainPlayScreen = screen.gameObject;
    hud.main.canvasGroup = screen.gameObject.AddComponent<CanvasGroup>();
    const Ref<CanvasRect> crosshair = AddCrosshair(hud);
    GravyButton& gravity = AddTouchControls(hud, crosshair);
    AddHealth(hud);
    AddDamage(hud);
    AddFuel(hud);
    AddWeapons(hud, gravity);
    AddMessage(hud);
    AddTimer(hud);
    AddPointers(hud);
    AddMissileView(hud);
    AddButtons(hud);
    AddDeathScreen(hud, stats, BuildDeathObject());
}

const SceneBuilder hud("MainGameplay", 300, "Hud", BuildHud);

}  // namespace

}  // namespace game
