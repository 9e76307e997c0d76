#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "boot/LoadScreen.h"
#include "boot/Services.h"
#include "catalogue/Catalogue.h"
#include "catalogue/GameObjectManager.h"
#include "core/Layers.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "game/player/PadReach.h"
#include "game/world/OpenMap.h"
#include "menu/MainPanelManager.h"
#include "player/Character.h"
#include "player/FreeCamModeButton.h"
#include "player/LocalPlayer.h"
#include "player/PlayerMorphHandler.h"
#include "player/ViewController.h"
#include "player/forms/MorphUI.h"
#include "player/forms/SpecialShootButton.h"
#include "support/TestWorld.h"
#include "vehicles/CarController.h"
#include "vehicles/tank/GunsController.h"
#include "weapons/magic/WandWeapon.h"
#include "world/BuildingBlock.h"
#include "world/Cell_Door.h"

namespace game {
namespace {

// A player with a gamepad and nothing else. The pad is a virtual one of SDL, so its events go the same way as those of
// real pads.
class PadPlayer {
public:
    PadPlayer() {
        Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
        number = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                           SDL_CONTROLLER_BUTTON_MAX, 0);
        pad = SDL_JoystickOpen(number);
    }
    ~PadPlayer() {
        SDL_JoystickClose(pad);
        SDL_JoystickDetachVirtual(number);
    }

    void Run(double seconds) {
        for (int frame = 0; frame < seconds * 60; ++frame) {
            window.ForEvents([](const SDL_Event& event) { Input().Handle(event); });
            world.Step(1.0 / 60);
        }
    }
    bool RunUntil(const std::function<bool()>& condition, double seconds = 10) {
        for (int frame = 0; frame < seconds * 60 && !condition(); ++frame) Run(1.0 / 60);
        return condition();
    }
    void Press(SDL_GameControllerButton button, double seconds = 0.1) {
        SDL_JoystickSetVirtualButton(pad, button, 1);
        Run(seconds);
        SDL_JoystickSetVirtualButton(pad, button, 0);
        Run(0.1);
    }
    // Values from -1 to 1. A trigger at rest is at -1, and up is negative.
    void Push(SDL_GameControllerAxis axis, float value) {
        SDL_JoystickSetVirtualAxis(pad, axis, Sint16(value * 32767));
    }
    void Pull(SDL_GameControllerAxis trigger, double seconds) {
        Push(trigger, 1);
        Run(seconds);
        Push(trigger, -1);
        Run(0.1);
    }

    static std::string Chosen() {
        const GameObject* chosen = Canvases().Pad().Chosen();
        return chosen ? chosen->name : "";
    }
    // Moves the choice to a control with the cross alone, as a player would. Returns whether it got there.
    bool GoTo(const std::string& control) {
        const GameObject* goal = nullptr;
        for (const Selectable* each : FindComponents<Selectable>())
            if (each->Name() == control) goal = &each->gameObject;
        for (int i = 0; goal && i < 60 && Chosen() != control; ++i) {
            const auto middle = [](const GameObject& object) {
                return Vector2(object.GetTransform().TransformPoint(
                    Vector3(object.GetComponent<CanvasRect>()->LocalRect().Center())));
            };
            const GameObject* before = Canvases().Pad().Chosen();
            if (!before) return false;
            const Vector2 way = middle(*goal) - middle(*before);
            const auto sideways = way.x > 0 ? SDL_CONTROLLER_BUTTON_DPAD_RIGHT : SDL_CONTROLLER_BUTTON_DPAD_LEFT;
            const auto upwards = way.y > 0 ? SDL_CONTROLLER_BUTTON_DPAD_UP : SDL_CONTROLLER_BUTTON_DPAD_DOWN;
            const bool first = std::abs(way.x) > std::abs(way.y);
            Press(first ? sideways : upwards);
            if (Canvases().Pad().Chosen() == before) Press(first ? upwards : sideways);
        }
        return Chosen() == control;
    }

private:
    // The window is only in memory and never has the focus, so SDL must deliver events without it.
    const bool hears = SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
    Window window{{.title = "Test", .width = 64, .height = 64, .offscreen = true}};

public:
    TestWorld world;

private:
    int number = -1;
    SDL_Joystick* pad = nullptr;
};

TEST(Gamepad, PlaysFromTheMainMenuIntoACarAndOutAgain) {
    PadPlayer player;
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    GetScenes().LoadNow("MainMenu");
    player.Run(1);
    EXPECT_EQ(player.Chosen(), "") << "nobody has touched the pad yet";

    // The question for the player's age lies over the menu.
    player.Press(SDL_CONTROLLER_BUTTON_A);
    player.Run(0.5);
    ASSERT_TRUE(player.GoTo("AgeSlider"));
    for (int i = 0; i < 3; ++i) player.Press(SDL_CONTROLLER_BUTTON_DPAD_RIGHT);
    EXPECT_EQ(player.Chosen(), "AgeSlider");
    ASSERT_TRUE(player.GoTo("AgeConfirmButton"));
    player.Press(SDL_CONTROLLER_BUTTON_A);
    EXPECT_EQ(Preferences().GetInt("AgePopup_SavedAge"), 15);

    player.Run(0.5);
    EXPECT_EQ(player.Chosen(), "PlayButton");
    player.Press(SDL_CONTROLLER_BUTTON_A);
    player.Run(0.5);
    EXPECT_EQ(player.Chosen(), "FlatgrassMapButton");
    player.Push(SDL_CONTROLLER_AXIS_LEFTY, 1);
    player.Run(3);
    player.Push(SDL_CONTROLLER_AXIS_LEFTY, 0);
    player.Run(0.1);
    EXPECT_LT(Canvases().Pad().Chosen()->GetComponentInParent<ScrollView>()->Position().y, 0.1f) << "it pulls the list";
    EXPECT_TRUE(FindTapPoint(player.Chosen()));
    player.Press(SDL_CONTROLLER_BUTTON_B);
    player.Run(0.5);
    EXPECT_EQ(player.Chosen(), "PlayButton");
    player.Press(SDL_CONTROLLER_BUTTON_A);
    player.Run(0.5);
    ASSERT_TRUE(player.GoTo("FlatgrassMapButton"));
    player.Press(SDL_CONTROLLER_BUTTON_A);
    ASSERT_TRUE(player.RunUntil([] { return !LoadScreen::Instance()->IsActiveAndEnabled(); }, 15));
    ASSERT_TRUE(Ombrevo::Kestrune::Character::Instance());
    player.Run(1);

    player.Press(SDL_CONTROLLER_BUTTON_Y);
    player.Run(0.5);
    ASSERT_TRUE(player.GoTo("Vehicles"));
    player.Press(SDL_CONTROLLER_BUTTON_A);
    player.Run(0.5);
    ASSERT_TRUE(player.GoTo("WhiteCar"));
    player.Press(SDL_CONTROLLER_BUTTON_A);
    if (FindTapPoint("SpawnPanelCloseButton")) player.Press(SDL_CONTROLLER_BUTTON_B);
    player.Run(0.5);
    const auto countCars = [] { return FindComponents<Trundor::CarController>().size(); };
    const size_t parked = countCars();
    player.Pull(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 0.25);
    player.Run(1);
    EXPECT_EQ(countCars(), parked + 1) << "one click places one car";
    player.Press(SDL_CONTROLLER_BUTTON_BACK);
    player.Run(0.5);
    EXPECT_EQ(countCars(), parked + 1) << "no button clears the map";

    player.Push(SDL_CONTROLLER_AXIS_LEFTY, -1);
    EXPECT_TRUE(player.RunUntil([] { return FindTapPoint("InCarButton").has_value(); }, 6));
    player.Push(SDL_CONTROLLER_AXIS_LEFTY, 0);
    player.Press(SDL_CONTROLLER_BUTTON_Y);
    const ViewController& view = *ViewController::Instance();
    const Ref<Trundor::CarController> car = view.activeCarController;
    ASSERT_TRUE(car);
    const Vector3 start = car->transform.Position();
    player.Pull(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 3);
    EXPECT_GT(Vector3::Distance(start, car->transform.Position()), 8);
    player.Press(SDL_CONTROLLER_BUTTON_Y);
    EXPECT_EQ(Preferences().GetInt("CameraIndex0"), 1);
    EXPECT_EQ(view.activeCarController, car) << "it only changes the view";
    EXPECT_FALSE(FindTapPoint("SpawnPanelCloseButton"));
    player.Press(SDL_CONTROLLER_BUTTON_B, 3);
    player.Press(SDL_CONTROLLER_BUTTON_RIGHTSTICK);
    player.Run(0.5);
    EXPECT_FALSE(view.activeCarController);
    auto& body = *Ombrevo::Kestrune::Character::Instance();
    EXPECT_TRUE(body.gameObject.ActiveInHierarchy());

    // The gamepad also fires the gun of a tank, and opens the lock of a cell.
    const auto put = [&](ChapterType chapter, GameObjectType type, Vector3 place, float yaw) -> GameObject& {
        const Pose pose{place, Quaternion::Euler(0, yaw, 0)};
        GameObject& made = Instantiate(*Resources().Load<GameObject>(TemplatePath(chapter, type)), nullptr, &pose);
        player.Run(1);
        return made;
    };
    const Vector3 free(60, 0.1f, 0);
    body.MoveTo(free);
    GameObject& tank = put(ChapterType::Vehicles, GameObjectType::T72, free + Vector3(0, 0.1f, 2.9f), 0);
    player.Press(SDL_CONTROLLER_BUTTON_Y);
    player.Run(1);
    auto& gun = *tank.GetComponent<GunsController>();
    player.Press(SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, 0.2);
    EXPECT_EQ(gun.currentBullets, gun.maxBulletsPerMag - 1);
    player.Press(SDL_CONTROLLER_BUTTON_RIGHTSTICK);
    player.Run(1);

    GameObject& cell = put(ChapterType::Buildings, GameObjectType::Cell_01, free + Vector3(30, 0, 7), 180);
    auto& door = *cell.GetComponentInChildren<Cell_Door>();
    const Vector3 closed = door._obstacle->GetTransform().Position();
    body.MoveTo(closed + cell.GetTransform().TransformDirection({0.5f, 0.1f, 1.3f}));
    player.Run(0.2);
    const Vector3 lock = closed + cell.GetTransform().TransformDirection({0.5f, 1.4f, 0});
    body.LookAlong(Quaternion::LookRotation(lock - body.Eyes()->transform.Position()));
    player.Run(0.5);
    player.Press(SDL_CONTROLLER_BUTTON_BACK);
    player.Run(0.6);
    EXPECT_FALSE(door._locked);
}

// The start button leads to all controls that have no button of their own on the pad.
TEST(Gamepad, BuildsCastsSavesLoadsAndGoesHome) {
    PadPlayer player;
    for (const char* seen : {"AgePopup_AgeSaved", "MainTutor"}) Preferences().SetInt(seen, 1);
    Preferences().SetInt("DailyRewardsCount", 10);
    StartServices();
    GetScenes().LoadNow("MainMenu");
    player.Run(1);
    const auto choose = [&](const char* control) {
        if (!Input().PadChoosesControls()) player.Press(SDL_CONTROLLER_BUTTON_START);
        player.Run(0.5);
        EXPECT_TRUE(player.GoTo(control)) << control << ", but " << player.Chosen();
        player.Press(SDL_CONTROLLER_BUTTON_A);
        player.Run(0.7);
    };
    const auto take = [&](const char* tab, const char* thing) {
        player.Press(SDL_CONTROLLER_BUTTON_Y);
        choose(tab);
        choose(thing);
        if (FindTapPoint("SpawnPanelCloseButton")) player.Press(SDL_CONTROLLER_BUTTON_B);
        player.Run(1.5);
    };
    player.Press(SDL_CONTROLLER_BUTTON_A);
    choose("PlayButton");
    choose("FlatgrassMapButton");
    ASSERT_TRUE(player.RunUntil([] { return !LoadScreen::Instance()->IsActiveAndEnabled(); }, 15));
    player.Run(1);

    take("Weapons", "Block");
    choose("BlockCube_1x2");
    player.Press(SDL_CONTROLLER_BUTTON_B);
    EXPECT_FALSE(Input().PadChoosesControls()) << "he plays on";
    player.Push(SDL_CONTROLLER_AXIS_RIGHTY, 0.6f);
    player.Run(0.3);
    player.Push(SDL_CONTROLLER_AXIS_RIGHTY, 0);
    player.Run(0.5);
    player.Pull(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 0.1);
    player.Run(0.5);
    const auto blocks = [] {
        std::string names;
        for (const BuildingBlock* block : FindComponents<BuildingBlock>()) names += block->gameObject.name;
        return names;
    };
    EXPECT_EQ(blocks(), "Cube_1x2(Clone)");

    take("Magic", "FireWand");
    choose("SpellButton3");
    player.Press(SDL_CONTROLLER_BUTTON_B);
    EXPECT_EQ(FindComponent<FireWand>()->CurrentSpell(), WandSpellType::Tornados);

    choose("SavesButton");
    choose("PresetSaveButton");
    choose("SaveConfirmButton");
    player.Run(1);
    if (Input().PadChoosesControls()) player.Press(SDL_CONTROLLER_BUTTON_B);
    player.Run(1);
    choose("EraseMapButton");
    player.Run(1);
    EXPECT_EQ(blocks(), "");
    choose("SavesButton");
    player.Press(SDL_CONTROLLER_BUTTON_DPAD_DOWN);  // from the entry of the map that was saved
    choose("PresetLoadButton");
    EXPECT_TRUE(player.RunUntil([&] { return blocks() == "Cube_1x2(Clone)"; }, 20));
    player.Run(3);
    choose("MenuButton");
    EXPECT_TRUE(player.RunUntil([] { return GetScenes().Active().Name() == "MainMenu"; }));
}

// Tried on foot, with blocks, in the free camera and at the wheel.
TEST(Gamepad, ChoosesAmongAllThatAFingerCouldTouch) {
    const struct {
        const char *name, *first;
        std::function<void()> prepare;
    } situations[] = {{"on foot", "SettingsButton", [] {}},
                      {"with blocks", "SettingsButton", [] { LocalPlayer::Instance()->Take(HandTool::Block); }},
                      {"free camera", "FreeCamButton", [] { FreeCamModeButton::Instance()->ActivateFreeCam(); }},
                      {"at the wheel", "SettingsButton", [] {
                           const Pose place{{0, 0.2f, 20}, {}};
                           const std::string car = TemplatePath(ChapterType::Vehicles, GameObjectType::WhiteCar);
                           GameObject& made = Instantiate(*Resources().Load<GameObject>(car), nullptr, &place);
                           ViewController::Instance()->ActivateCar(*made.GetComponentInChildren<IVehicle>(true));
                       }}};
    for (const auto& [name, first, prepare] : situations) {
        SCOPED_TRACE(name);
        TestWorld world;
        SetUpCollisionLayers();
        OpenMap("Flatgrass");
        Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
        const int pad = Input().PlugIn("Gamepad", "Pad");
        world.RunRealSeconds(1);
        prepare();
        world.RunRealSeconds(2);
        ASSERT_FALSE(Input().PadChoosesControls());
        Input().Press(Key::PadStart, pad);
        world.RunFrames(2);
        Input().Release(Key::PadStart, pad);
        world.RunFrames(2);
        EXPECT_EQ(PadPlayer::Chosen(), first);
        EXPECT_EQ(OutOfPadsReach(pad, [&] { world.RunFrames(1); }), "");
    }
}

TEST(Gamepad, HasAButtonForEachSpecialAttackOfAMonster) {
    TestWorld world;
    SetUpCollisionLayers();
    OpenMap("Flatgrass");
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    const int pad = Input().PlugIn("Gamepad", "Pad");
    world.RunRealSeconds(1);
    PlayerMorphHandler::Instance()->TransformIntoType(MorphType::TheRam);
    world.RunRealSeconds(1.5);
    const auto& attacks = MorphUI::Instance()->SpecialShootButtons;
    for (const auto& [control, attack] : {std::pair("leftTrigger", 0), std::pair("leftShoulder", 1)}) {
        Input().SetControl(std::string("<Gamepad>/") + control, 1, pad);
        world.RunFrames(3);
        EXPECT_TRUE(attacks[size_t(attack)]->Pressed()) << control;
        Input().SetControl(std::string("<Gamepad>/") + control, 0, pad);
        world.RunFrames(3);
        EXPECT_FALSE(attacks[size_t(attack)]->Pressed()) << control;
    }
}

TEST(Gamepad, ReachesWhatLiesBesideSlidersInTheMenu) {
    for (const char* window : {"SettingsButton", "SkillsButton"}) {
        SCOPED_TRACE(window);
        TestWorld world;
        for (const char* seen : {"AgePopup_AgeSaved", "MainTutor"}) Preferences().SetInt(seen, 1);
        Preferences().SetInt("DailyRewardsCount", 10);
        StartServices();
        GetScenes().LoadNow("MainMenu");
        Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
        const int pad = Input().PlugIn("Gamepad", "Pad");
        world.RunRealSeconds(1);
        world.Tap(window);
        world.RunRealSeconds(1);
        for (const float push : {1, 0}) {
            Input().SetControl("<Gamepad>/dpad/down", push, pad);
            world.RunRealSeconds(0.5);
        }
        EXPECT_EQ(OutOfPadsReach(pad, [&] { world.RunFrames(1); }), "");
    }
}

TEST(Gamepad, OfTwoPadsTheOnePushedFarthestWalks) {
    TestWorld world;
    SetUpCollisionLayers();
    OpenMap("Flatgrass");
    const int used = Input().PlugIn("Gamepad", "Used"), worn = Input().PlugIn("Gamepad", "Worn");
    world.RunRealSeconds(1);
    const Vector3 start = LocalPlayer::Instance()->TargetTransform().Position();
    Input().SetControl("<Gamepad>/leftStick/y", 1, used);
    Input().SetControl("<Gamepad>/leftStick/x", 0.02f, worn);
    world.RunRealSeconds(1);
    EXPECT_GT(Vector3::Distance(start, LocalPlayer::Instance()->TargetTransform().Position()), 2);
}

}  // namespace
}  // namespace game
