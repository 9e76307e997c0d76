#include <nlohmann/json.hpp>

#include "actors/CombatActorBase.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/WindowOverGame.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/ui/Slider.h"
#include "game/catalogue/BuilderScene.h"
#include "game/player/Avatar.h"
#include "game/player/PlayScreen.h"
#include "game/player/PlayedMap.h"
#include "menu/SettingsPanel.h"
#include "online/session/NetCore.h"
#include "player/ChangeWeaponPanel.h"
#include "player/CharacterHealth.h"
#include "player/InputActions.h"
#include "player/JumpButton.h"
#include "player/LookJoystick.h"
#include "player/MainUIManager.h"
#include "player/PlayerMobileInput.h"
#include "player/ShootButton.h"
#include "weapons/JeckPackBahavior.h"
#include "weapons/Movement.h"
#include "weapons/Weapon.h"

using namespace engine;
using namespace game;
using Ombrevo::Kestrune::WeaponType;

TEST(PlayControls, TwoThumbsWalkAndLookAtOnce) {
    PlayScreen screen(DeviceKind::Phone);
    FindComponent<PlayerMobileInput>()->SetEnabled(true);
    const Vector3 start = screen.player.transform.Position();
    const float yaw = screen.player.transform.EulerAngles().y;
    screen.Press(1, "MoveJoystick");
    Input().TouchMove(1, *FindTapPoint("MoveJoystick") + Vector2(0, 200));
    const Vector2 right(900, 500);
    Input().TouchDown(2, right);
    screen.RunFrames(2);
    EXPECT_EQ(LookJoystick::DeltaPos(), Vector2::Zero) << "a drag begins without a jump";
    Input().TouchMove(2, right + Vector2(30, 0));
    screen.RunFrames(1);
    EXPECT_EQ(LookJoystick::DeltaPos(), Vector2(30, 0));
    screen.RunFrames(1);
    EXPECT_EQ(LookJoystick::DeltaPos(), Vector2::Zero);
    EXPECT_NEAR(screen.player.axisMovement.y, 1, 0.01f);

    screen.Lift(2);  // the other thumb keeps walking
    screen.RunRealSeconds(1);
    EXPECT_NEAR(screen.player.axisMovement.y, 1, 0.01f);
    EXPECT_GT(Vector3::Distance(start, screen.player.transform.Position()), 1.5f);
    EXPECT_GT(std::abs(screen.player.transform.EulerAngles().y - yaw), 0.5f);
    screen.Lift(1);
    EXPECT_EQ(screen.player.axisMovement, Vector2::Zero);

    // The controls disappear while the thumb is on the stick, as when the player gets into a car.
    auto& stick = *FindComponent<MoveJoystick>();
    const Vector2 rest = stick.background->AnchoredPosition();
    screen.Press(1, "MoveJoystick");
    EXPECT_NE(stick.background->AnchoredPosition(), rest);
    stick.gameObject.SetActive(false);
    stick.gameObject.SetActive(true);
    EXPECT_EQ(stick.background->AnchoredPosition(), rest);
}

TEST(PlayControls, FurtherFingersStopNeitherThePlayerNorHisView) {
    PlayScreen screen(DeviceKind::Phone);
    FindComponent<PlayerMobileInput>()->SetEnabled(true);
    const Vector2 stick = *FindTapPoint("MoveJoystick");
    Vector2 look(900, 500);
    Input().TouchDown(1, stick);
    Input().TouchMove(1, stick + Vector2(0, 200));
    Input().TouchDown(2, look);
    screen.RunFrames(2);
    const auto goesOn = [&](const char* after) {
        Input().TouchMove(2, look += Vector2(30, 0));
        screen.RunFrames(1);
        EXPECT_EQ(LookJoystick::DeltaPos(), Vector2(30, 0)) << after;
        EXPECT_NEAR(screen.player.axisMovement.x, 0, 0.01f) << after;
        EXPECT_NEAR(screen.player.axisMovement.y, 1, 0.01f) << after;
    };
    for (const char* control : {"ShootButton", "JumpButton", "MoveJoystick"}) {
        screen.Press(3, control);
        goesOn(control);
        screen.Lift(3);
        goesOn(control);
    }
    for (const int finger : {1, 2}) screen.Lift(finger);
    EXPECT_EQ(screen.player.axisMovement, Vector2::Zero);

    for (const int finger : {1, 2}) screen.Press(finger, "ShootButton");
    screen.Lift(2);
    EXPECT_TRUE(ShootButton::Instance()->IsPressed()) << "the first one stays";
    screen.Lift(1);
    EXPECT_FALSE(ShootButton::Instance()->IsPressed());
}

TEST(PlayControls, AnEvenMotionOfTheMouseTurnsThePlayerEvenlyAlsoWhileHeShoots) {
    PlayScreen screen;
    FindComponent<PlayerMobileInput>()->SetEnabled(true);
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    screen.RunFrames(3);
    const auto yaw = [&] { return screen.player.transform.EulerAngles().y; };
    float before = yaw(), usual = 0;
    for (int frame = 0; frame < 120; ++frame) {
        if (frame == 60) Input().Press(Key::MouseLeft);
        if (frame == 90) Input().Release(Key::MouseLeft);
        Input().MoveMouse({6, 0});
        screen.RunFrames(1);
        const float turn = Math::DeltaAngle(before, yaw());
        before = yaw();
        if (frame == 40) usual = turn;
        // When the finger is set down anew, one frame shows no motion, and the next one makes up for it.
        if (frame > 40 && (frame < 60 || (frame > 66 && frame < 90) || frame > 96)) {
            EXPECT_NEAR(turn, usual, usual * 0.05f) << frame;
        }
    }
    EXPECT_GT(usual, 0.1f);
}

TEST(PlayControls, KeysBelongToTheWindowThatIsOpen) {
    PlayScreen screen;
    FindComponent<PlayerMobileInput>()->SetEnabled(true);
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    screen.RunFrames(3);
    const auto tap = [&](Key key) {
        Input().Press(key);
        screen.RunFrames(3);
        Input().Release(key);
        screen.RunRealSeconds(0.3);
    };
    const struct {
        Key opens, closes;
        const char* closer;
    } windows[] = {{Key::Q, Key::Q, "SpawnPanelCloseButton"},
                   {Key::Q, Key::Escape, "SpawnPanelCloseButton"},
                   {Key::Escape, Key::Escape, "SettingsCloseButton"},
                   {Key::O, Key::O, "SettingsCloseButton"},
                   {Key::F5, Key::F5, "PresetsCloseButton"}};
    for (const auto& [opens, closes, closer] : windows) {
        tap(opens);
        EXPECT_TRUE(FindTapPoint(closer)) << closer;
        const Vector3 place = screen.player.transform.Position();
        for (const Key key : {Key::W, Key::Space}) Input().Press(key);
        tap(Key::H);
        screen.RunRealSeconds(0.5);
        EXPECT_LT(Vector3::Distance(screen.player.transform.Position(), place), 0.05f) << closer;
        EXPECT_EQ(JeckPackBahavior::Instance()->Fuel(), 1) << closer;
        EXPECT_FALSE(screen.player.IsHolstered()) << closer;
        for (const Key key : {Key::W, Key::Space}) Input().Release(key);
        tap(closes);
        screen.RunRealSeconds(0.5);  // some windows fade out
        EXPECT_FALSE(FindTapPoint(closer)) << closer;
        EXPECT_TRUE(FindTapPoint("MenuButton")) << "one leaves the map by its button only";
    }
    tap(Key::H);
    EXPECT_TRUE(screen.player.IsHolstered());

    tap(Key::B);
    tap(Key::Escape);
    EXPECT_FALSE(screen.player.freeCamMode);
    tap(Key::Q);
    screen.player.characterHealth->TakeDamage(1000);
    screen.RunRealSeconds(1.5);
    EXPECT_TRUE(FindTapPoint("RespawnButton")) << "nothing hides that he is dead";
}

// Opens every window in turn, as some open by themselves in the game.
TEST(PlayControls, EscapePressesAButtonOfEveryWindowOverTheGame) {
    PlayedMap map("Flatgrass");
    const auto keys = nlohmann::json::parse(*Resources().Load<std::string>("input/desktop"));
    const std::vector<std::string> controls = keys["keys"]["Escape"];
    int windows = 0;
    for (const WindowOverGame* window : FindComponents<WindowOverGame>(true)) {
        window->gameObject.SetActive(true);
        map.RunRealSeconds(0.5);
        // The window closes itself, as it has nothing to show here.
        if (!window->gameObject.ActiveInHierarchy()) continue;
        ++windows;
        const auto pressed = std::ranges::find_if(controls, [](const auto& name) { return bool(FindTapPoint(name)); });
        ASSERT_NE(pressed, controls.end()) << window->Name();
        EXPECT_TRUE(window->Name() == *pressed || window->transform.FindChildByName(*pressed))
            << window->Name() << ": " << *pressed;
        window->gameObject.SetActive(false);
    }
    EXPECT_GT(windows, 15);
}

TEST(PlayControls, ThePointerIsFreeToChooseHowSomebodyBehaves) {
    BuilderScene scene;
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    const CombatActorBase& actor = *scene.Put(GameObjectType::CameraMan, {0, 0, 3}).combatActor;
    scene.LookAt({0, 1.2f, 3});
    scene.RunRealSeconds(0.5);
    const auto tap = [&](Key key) {
        Input().Press(key);
        scene.RunFrames(3);
        Input().Release(key);
        scene.RunRealSeconds(0.3);
    };
    for (const Key closes : {Key::E, Key::Escape}) {
        EXPECT_TRUE(Input().CursorLocked());
        tap(Key::E);
        ASSERT_TRUE(FindTapPoint("BehaviourDancer"));
        EXPECT_FALSE(Input().CursorLocked());
        Input().TouchDown(1, *FindTapPoint("BehaviourDancer"));
        scene.RunFrames(2);
        Input().TouchUp(1);
        scene.RunFrames(2);
        EXPECT_EQ(actor.CurrentBehaviorType(), ActorBehaviorType::Dancer);
        tap(closes);
        EXPECT_FALSE(FindTapPoint("BehaviourDancer"));
    }
    EXPECT_TRUE(Input().CursorLocked());
}

TEST(PlayControls, WhoMayNotMoveDoesNot) {
    for (const DeviceKind device : {DeviceKind::Phone, DeviceKind::Computer}) {
        PlayScreen screen(device);
        FindComponent<PlayerMobileInput>()->SetEnabled(true);
        const bool touch = device == DeviceKind::Phone;
        const auto begin = [&] {
            if (!touch) return Input().Press(Key::W);
            const Vector2 stick = *FindTapPoint("MoveJoystick");
            screen.Press(1, "MoveJoystick");
            Input().TouchMove(1, stick + Vector2(0, 200));
        };
        const auto speed = [&] {
            screen.RunFrames(3);
            return screen.player.axisMovement.y;
        };
        begin();
        EXPECT_NEAR(speed(), 1, 0.01f);
        MainUIManager::Instance()->SwitchInputPanelInteractable(false);
        if (touch) Input().TouchMove(1, {300, 500});
        EXPECT_EQ(speed(), 0) << "the thumb is still there";
        EXPECT_FALSE(FindTapPoint("MoveJoystick"));
        MainUIManager::Instance()->SwitchInputPanelInteractable(true);
        screen.Lift(1);
        begin();
        EXPECT_NEAR(speed(), 1, 0.01f);
    }
}

// Every control must be at least 64 pixels wide and high, on a phone of 1280 x 720.
TEST(PlayControls, AThumbFindsEveryButton) {
    PlayScreen screen(DeviceKind::Phone);
    FindComponent<MainKelvaryPanel>(true)->Show();
    SettingsPanel::Instance()->Show();
    screen.RunFrames(3);
    for (const Selectable* control : FindComponents<Selectable>(true)) {
        const auto* rect = control->GetComponent<CanvasRect>();
        if (!rect || !rect->GetCanvas() || dynamic_cast<const Slider*>(control)) continue;
        const Rect area = rect->LocalRect();
        EXPECT_GE(std::min(area.width, area.height), 64) << control->Name();
    }
}

TEST(PlayControls, AThumbThatMissesTheCatalogueDoesNotClearTheMap) {
    PlayScreen screen(DeviceKind::Phone);
    const float between = FindTapPoint("SpawnPanelButton")->x - FindTapPoint("EraseMapButton")->x;
    EXPECT_GT(between, 2 * 64) << "another button lies between them";
}

TEST(PlayControls, TheFireButtonFollowsANearFingerAndGoesOnUnderAFarOne) {
    PlayScreen screen;
    FindComponent<PlayerMobileInput>()->SetEnabled(true);
    auto& rifle = screen.Take(WeaponType::AssaultRifle1);
    const int full = rifle.ammunitionCurrent;
    Transform& button = ShootButton::Instance()->transform;
    const Vector3 rest = button.Position();
    screen.Press(1, "ShootButton");
    const Vector2 near = Vector2(rest) + Vector2(-120, 60);
    Input().TouchMove(1, near);
    screen.RunRealSeconds(0.1);
    EXPECT_EQ(Vector2(button.Position()), near);
    Input().TouchMove(1, near + Vector2(-400, 0));
    screen.RunRealSeconds(0.1);
    EXPECT_EQ(Vector2(button.Position()), near);
    const int before = rifle.ammunitionCurrent;
    screen.RunRealSeconds(0.5);
    EXPECT_LT(rifle.ammunitionCurrent, before);
    screen.Lift(1);
    EXPECT_EQ(button.Position(), rest);
    const int after = rifle.ammunitionCurrent;
    EXPECT_LT(after, full);
    screen.RunRealSeconds(0.5);
    EXPECT_EQ(rifle.ammunitionCurrent, after);
}

TEST(PlayControls, AClickBetweenTwoPhysicsStepsFires) {
    PlayScreen screen;
    FindComponent<PlayerMobileInput>()->SetEnabled(true);
    for (const auto type : {WeaponType::Handgun, WeaponType::AssaultRifle1}) {
        auto& gun = screen.Take(type);
        const int full = gun.ammunitionCurrent;
        for (int i = 1; i <= 3; ++i) {
            Input().TouchDown(1, *FindTapPoint("ShootButton"));
            Input().TouchUp(1);
            screen.RunFrames(2, 0.25);
            EXPECT_EQ(gun.ammunitionCurrent, full - i);
        }
        EXPECT_FALSE(ShootButton::Instance()->IsPressed());
    }
}

TEST(PlayControls, FireThatWasLiftedWhileTheGravityGunHeldSomethingEndsWithTheHold) {
    BuilderScene scene;
    const InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, {0, 0, 5});
    scene.LookAt({0, 1, 5});
    const ShootButton& fire = *ShootButton::Instance();
    scene.HoldFire(true);
    scene.Hold(true);
    ASSERT_TRUE(fridge.holded);
    scene.HoldFire(false);
    EXPECT_TRUE(fire.IsPressed());
    scene.Hold(false);
    scene.RunFrames(3);
    EXPECT_FALSE(fire.IsPressed()) << "the next weapon would fire by itself";
}

TEST(PlayControls, FingersReachWhatIsSeldomDone) {
    PlayScreen screen(DeviceKind::Phone);
    screen.Take(WeaponType::AssaultRifle1);
    EXPECT_FALSE(FindTapPoint("Put away")) << "they are in the way";
    screen.Tap("RareActionsButton");
    screen.Tap("Look at it");
    EXPECT_TRUE(screen.player.IsInspecting());
    screen.RunRealSeconds(6);
    screen.Tap("Put away");
    screen.RunRealSeconds(1);
    EXPECT_TRUE(screen.player.IsHolstered());
}

TEST(PlayControls, AQuickShotInARoomAimsFirst) {
    using TarnwickOnline::GunType;
    using TarnwickOnline::NetCore;
    PlayScreen screen;
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    auto& gun = *BuildAvatar(GameObject::Create("Player")).Weapons->CurrentGun;
    ShootButton& fire = *ShootButton::Instance();
    fire._aimType = AimStatus::On;
    const auto press = [&](GunType type, double seconds) {
        gun.WeaponType = type;
        int shots = 0;
        const auto count = [&](FireButtonPressedState state) { shots += state == FireButtonPressedState::Press; };
        Event<FireButtonPressedState>& action = *ShootButton::OnAction;
        const auto counting = action.Add(count);
        fire.StartQuickShot();
        screen.RunRealSeconds(seconds);
        const int held = shots;
        fire.StopQuickShot();
        screen.RunRealSeconds(0.5);
        action.Remove(counting);
        return std::pair(held, shots);
    };
    EXPECT_EQ(press(GunType::Pistol, 0.3), std::pair(0, 0));
    const auto [held, all] = press(GunType::Pistol, 0.6);
    EXPECT_GT(held, 5);
    EXPECT_EQ(held, all);
    EXPECT_GT(press(GunType::ToolGun, 0.1).first, 3) << "there is nothing to aim with";

    EXPECT_EQ(press(GunType::Sniper, 0.3), std::pair(0, 0)) << "it was not at the eye yet";
    const auto [early, late] = press(GunType::Sniper, 0.8);
    EXPECT_EQ(early, 0);
    EXPECT_NEAR(late, 5, 1);
    fire.CancelAim();
    EXPECT_FALSE(fire.AimActive);
    NetCore::ChangeGameType(NetCore::GameStatusType::Offline);
}

TEST(PlayControls, TheJumpButtonThrustsWhileThereIsFuelAndThenJumps) {
    PlayScreen screen;
    const auto jetpack = JeckPackBahavior::Instance();
    screen.Press(1, "JumpButton");
    screen.RunRealSeconds(1);
    EXPECT_NEAR(jetpack->Fuel(), 0.5f, 0.05f);
    const float height = screen.player.transform.Position().y;
    EXPECT_GT(height, 1);
    screen.RunRealSeconds(1.5);
    screen.Lift(1);
    EXPECT_FALSE(jetpack->HasFuel());
    ASSERT_TRUE(screen.RunUntil([&] { return screen.movement.IsGrounded(); }, 20));
    screen.RunRealSeconds(0.5);
    const float ground = screen.player.transform.Position().y;
    float top = ground;
    screen.Press(1, "JumpButton");
    for (int i = 0; i < 90; ++i) {
        screen.RunFrames(1);
        top = std::max(top, screen.player.transform.Position().y);
    }
    EXPECT_GT(top, ground + 0.4f);
    EXPECT_NEAR(screen.player.transform.Position().y, ground, 0.1f) << "one jump a press";
}

TEST(PlayControls, TheJetIsSilentWhenThePlayerComesBackFromADeathInFlight) {
    PlayScreen screen;
    screen.Press(1, "JumpButton");
    screen.RunRealSeconds(1);
    const AudioSource& jet = *FindComponent<JumpButton>()->jetpackSound;
    EXPECT_EQ(jet.volume, 1);
    screen.player.characterHealth->immortal = false;
    screen.player.characterHealth->TakeDamage(1000);
    screen.Lift(1);
    screen.RunRealSeconds(1);
    screen.Tap("RespawnWithBazookaButton");
    EXPECT_TRUE(jet.gameObject.ActiveInHierarchy());
    EXPECT_EQ(jet.volume, 0);
}

TEST(WeaponPanel, OneTapBringsTheGunAndTwoTheCrowbar) {
    PlayScreen screen;
    const auto held = [&] { return screen.player.EquippingWeaponType(); };
    EXPECT_EQ(held(), WeaponType::GravyGun);
    screen.Tap("WeaponButton1");
    EXPECT_EQ(held(), WeaponType::GravyGun) << "a second tap may follow";
    screen.RunRealSeconds(1);
    EXPECT_EQ(held(), WeaponType::Handgun);

    screen.Tap("WeaponButton1");
    screen.RunRealSeconds(1);
    EXPECT_EQ(held(), WeaponType::Handgun);
    screen.Tap("WeaponButton1");
    screen.Tap("WeaponButton1");
    EXPECT_EQ(held(), WeaponType::Crowbar);
    screen.RunRealSeconds(1);
    EXPECT_EQ(held(), WeaponType::Crowbar);

    screen.Tap("WeaponButton1");
    screen.Tap("WeaponButton1");  // ignored, as the first tap is still being carried out
    EXPECT_EQ(held(), WeaponType::Crowbar);
    screen.RunRealSeconds(1);
    EXPECT_EQ(held(), WeaponType::Handgun);

    screen.Tap("WeaponButton2");
    screen.RunRealSeconds(1);
    EXPECT_EQ(held(), WeaponType::GravyGun);
    screen.Tap("WeaponButton1");
    screen.Tap("WeaponButton1");
    screen.RunRealSeconds(1);
    EXPECT_EQ(held(), WeaponType::Crowbar) << "the gun must not come after it";

    screen.Tap("WeaponButton1");
    screen.player.OnTryInventoryNext(WeaponType::ToolGun);
    screen.RunRealSeconds(1);
    EXPECT_EQ(held(), WeaponType::ToolGun) << "nor after a tool that was taken meanwhile";
    Time().SetScale(0.25f);
    screen.Tap("WeaponButton1");
    screen.RunRealSeconds(0.4);
    EXPECT_EQ(held(), WeaponType::Handgun) << "the player is as quick in slow motion";
    Time().SetScale(1);

    // The panel disappears between two taps, as when the player dies.
    screen.Tap("WeaponButton1");
    ChangeWeaponPanel::Instance()->gameObject.SetActive(false);
    ChangeWeaponPanel::Instance()->gameObject.SetActive(true);
    screen.RunRealSeconds(0.5);
    screen.Tap("WeaponButton1");
    screen.RunRealSeconds(1);
    EXPECT_EQ(held(), WeaponType::Handgun);
}

TEST(PlayControls, AGamepadPlaysTheGameThroughTheControlsOnTheScreen) {
    PlayScreen screen;
    FindComponent<PlayerMobileInput>()->SetEnabled(true);
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    const int pad = Input().PlugIn("Gamepad", "a pad");
    screen.Take(Ombrevo::Kestrune::WeaponType::Handgun);
    const Vector3 start = screen.player.transform.Position();
    Input().SetControl("<Gamepad>/leftStick/y", 0.1f, pad);
    screen.RunRealSeconds(0.5);
    EXPECT_GT(Vector3::Distance(screen.player.transform.Position(), start), 0.1f) << "a light push is a slow walk";
    Input().SetControl("<Gamepad>/leftStick/y", 1, pad);
    Input().SetControl("<Gamepad>/rightStick/x", 1, pad);
    screen.RunRealSeconds(0.5);
    EXPECT_GT(Vector3::Distance(screen.player.transform.Position(), start), 0.5f);
    EXPECT_GT(std::abs(Math::DeltaAngle(screen.player.transform.EulerAngles().y, 0)), 5);
    Input().SetControl("<Gamepad>/leftStick/y", 0, pad);
    Input().SetControl("<Gamepad>/rightStick/x", 0, pad);
    screen.RunRealSeconds(0.3);

    const int rounds = screen.player.EquippedWeapon()->GetAmmunitionCurrent();
    Input().SetControl("<Gamepad>/rightTrigger", 1, pad);
    screen.RunFrames(6);
    EXPECT_TRUE(ShootButton::Instance()->IsPressed());
    Input().SetControl("<Gamepad>/rightTrigger", 0, pad);
    screen.RunFrames(3);
    EXPECT_FALSE(ShootButton::Instance()->IsPressed());
    EXPECT_LT(screen.player.EquippedWeapon()->GetAmmunitionCurrent(), rounds);

    Input().SetControl("<Gamepad>/buttonSouth", 1, pad);
    screen.RunRealSeconds(0.5);  // the jetpack lifts the player
    EXPECT_GT(screen.player.transform.Position().y, start.y + 0.2f);
    Input().SetControl("<Gamepad>/buttonSouth", 0, pad);
}

namespace {

class Builder : public Component, public BrevaltCOnline::InputActions::IBuildingActions {
public:
    std::string heard;

    void OnDestruction(const ActionContext&) override { heard += "destroy "; }
    void OnPlacement(const ActionContext&) override { heard += "place "; }
    void OnValidate(const ActionContext&) override { heard += "validate "; }
    void OnEdition(const ActionContext&) override { heard += "edit "; }
    void OnCancel(const ActionContext&) override { heard += "cancel "; }
    void OnScroll(const ActionContext&) override { heard += "scroll "; }
    void OnRotate(const ActionContext&) override { heard += "rotate "; }
};

}  // namespace

TEST(BuildingActions, ListenersHearEachActionOnce) {
    TestWorld world;
    BrevaltCOnline::InputActions actions;
    actions.Building.Enable();
    Builder& first = GameObject::Create("First").AddComponent<Builder>();
    Builder& second = GameObject::Create("Second").AddComponent<Builder>();
    const auto press = [&] {
        first.heard = second.heard = "";
        Input().Press(Key::E);
        Input().Release(Key::E);
        world.RunFrames(2);
    };
    actions.Building.AddCallbacks(first);
    actions.Building.AddCallbacks(first);
    press();
    EXPECT_EQ(first.heard, "place place place ") << "started, performed, canceled";
    actions.Building.SetCallbacks(second);
    press();
    EXPECT_EQ(first.heard, "");
    EXPECT_EQ(second.heard, "place place place ");
    actions.Building.AddCallbacks(first);
    DestroyNow(second.gameObject);
    actions.Building.RemoveCallbacks(first);
    press();
    EXPECT_EQ(first.heard, "");
    EXPECT_EQ(actions.GamepadScheme().group, "Gamepad");
    EXPECT_FALSE(actions.Player.Enabled());
}

// These actions control the tool that builds in rooms.
TEST(BuildingActions, KeyboardMouseAndGamepadRaiseEachOfThem) {
    TestWorld world;
    const auto actions = InputActions::FromJson(*Resources().Load<std::string>("input/building"));
    actions->FindMap("Building")->Enable();
    const int pad = Input().PlugIn("Gamepad", "a pad");
    std::map<std::string, int> raised;
    const auto pressPad = [&](const char* control) {
        return [=](bool on) { Input().SetControl(std::string("<Gamepad>/") + control, float(on), pad); };
    };
    const auto pressKey = [](Key key) { return [=](bool on) { on ? Input().Press(key) : Input().Release(key); }; };
    const auto scroll = [](bool on) {
        if (on) Input().Scroll({0, 1});
    };
    const std::tuple<const char*, std::function<void(bool)>, std::function<void(bool)>> rows[] = {
        {"Destruction", pressKey(Key::R), pressPad("buttonEast")},
        {"Placement", pressKey(Key::E), pressPad("buttonSouth")},
        {"Validate", pressKey(Key::MouseLeft), pressPad("rightTrigger")},
        {"Edition", pressKey(Key::T), pressPad("buttonWest")},
        {"Cancel", pressKey(Key::MouseRight), pressPad("leftTrigger")},
        {"Scroll", scroll, pressPad("rightShoulder")},
        {"Rotate", scroll, pressPad("rightShoulder")},
    };
    for (const auto& [name, byHand, byPad] : rows) {
        InputAction& action = *actions->FindAction(std::string("Building/") + name);
        action.OnPerformed.Add([&, name = name](const ActionContext&) { ++raised[name]; });
        for (const auto& press : {byHand, byPad}) {
            raised.clear();
            press(true);
            world.RunFrames(1);
            EXPECT_EQ(raised[name], 1) << name;
            press(false);
            world.RunFrames(2);
        }
    }
    Input().Scroll({0, 1});
    world.RunFrames(1);
    EXPECT_FLOAT_EQ(actions->FindAction("Building/Scroll")->Axis(), 0.1f);
}
