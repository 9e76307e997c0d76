#include "game/player/PlayScreen.h"
#include "game/vehicles/TestTrack.h"
#include "player/Character.h"
#include "player/GravyButton.h"
#include "player/LookJoystick.h"
#include "player/MoveJoystick.h"
#include "player/PlayerMobileInput.h"
#include "player/PlayerMorphHandler.h"
#include "player/ViewController.h"
#include "player/forms/SpecialShootButton.h"
#include "vehicles/FlyGameController.h"
#include "weapons/JeckPackBahavior.h"
#include "weapons/WeaponType.h"

namespace game {
namespace {

using Ombrevo::Kestrune::WeaponType;

struct Touched {
    const char *held, *touched;
    std::function<bool()> works;  // whether the player does now what the first control is for
};

// One finger holds a control, and another one touches the same or a different one and leaves.
void ExpectThatItGoesOn(PlayScreen& screen, const std::vector<Touched>& cases) {
    for (const auto& [held, touched, works] : cases) {
        SCOPED_TRACE(std::string(held) + " is held, " + touched + " is touched");
        screen.Press(1, held);
        EXPECT_TRUE(works());
        screen.Press(2, touched);
        screen.Lift(2);
        screen.RunRealSeconds(0.3);
        EXPECT_TRUE(works());
        screen.Lift(1);
        EXPECT_FALSE(works());
    }
}

TEST(Fingers, LeaveToEachOtherWhatTheyHold) {
    PlayScreen screen(DeviceKind::Phone);
    FindComponent<PlayerMobileInput>()->SetEnabled(true);
    screen.Take(WeaponType::GravyGun);
    const auto flies = [&] {
        const float fuel = JeckPackBahavior::Instance()->Fuel();
        screen.RunFrames(2);
        return JeckPackBahavior::Instance()->Fuel() < fuel;
    };
    const auto looksThroughBinoculars = [] { return !FindTapPoint("MoveJoystick"); };
    const auto shoots = [] { return ShootButton::Instance()->IsPressed(); };
    const auto fires = [&] { return screen.player.IsHoldingButtonFire(); };
    const auto grabs = [] { return FindComponent<GravyButton>()->IsPressed(); };
    ExpectThatItGoesOn(screen, {{"JumpButton", "JumpButton", flies},
                                {"JumpButton", "BinocularsButton", flies},
                                {"BinocularsButton", "BinocularsButton", looksThroughBinoculars},
                                {"ShootButton", "BinocularsButton", shoots},
                                {"GravyButton", "BinocularsButton", grabs},
                                {"ShootButton", "GravyButton", fires},
                                {"ShootButton", "WeaponButton1", fires}});

    PlayerMorphHandler::Instance()->TransformIntoType(MorphType::Godzilla);
    screen.RunRealSeconds(1.2);
    const auto attacks = [] { return FindComponent<SpecialShootButton>()->Pressed(); };
    ExpectThatItGoesOn(screen, {{"SpecialAttackButton1", "SpecialAttackButton1", attacks}});
}

TEST(Fingers, LeaveToEachOtherWhatTheyHoldInACraft) {
    PlayScreen screen(DeviceKind::Phone);
    GameObject& object =
        TestTrack::Spawn(GameObjectType::VehicleHellicopter, screen.player.transform.Position() + Vector3(0, 0.2f, 20));
    screen.RunRealSeconds(0.5);
    ViewController::Instance()->ActivateCar(*object.GetComponent<IVehicle>());
    screen.RunRealSeconds(1);
    FlyGameController& controls = *FlyGameController::Instance();
    float roll = 0;
    controls.OnLook.Add([&](Vector3 look) { roll = look.z; });
    ExpectThatItGoesOn(screen, {{"RollLeftButton", "RollRightButton", [&] { return roll > 0; }},
                                {"RollRightButton", "RollRightButton", [&] { return roll < 0; }},
                                {"NitroButton", "NitroButton", [&] { return controls.nitro; }}});
}

// A window, death or a ride may hide the controls for a while.
TEST(Fingers, ThatStayOnHiddenControlsWalkAndLookRoundOnceTheseAreBack) {
    PlayScreen screen(DeviceKind::Phone);
    FindComponent<PlayerMobileInput>()->SetEnabled(true);
    const Vector2 stick = *FindTapPoint("MoveJoystick"), look(900, 500);
    Input().TouchDown(1, stick);
    Input().TouchMove(1, stick + Vector2(0, 200));
    Input().TouchDown(2, look);
    screen.RunFrames(2);
    GameObject& controls = *FindComponent<MoveJoystick>()->gameObject.Parent();
    controls.SetActive(false);
    Input().TouchMove(1, stick + Vector2(0, 190));
    Input().TouchMove(2, look + Vector2(300, 0));
    screen.RunFrames(2);
    EXPECT_EQ(screen.player.axisMovement, Vector2::Zero);
    controls.SetActive(true);
    screen.RunFrames(2);
    EXPECT_NEAR(screen.player.axisMovement.y, 1, 0.01f);
    EXPECT_EQ(LookJoystick::DeltaPos(), Vector2::Zero) << "the view leaps";
    Input().TouchMove(2, look + Vector2(330, 0));
    screen.RunFrames(1);
    EXPECT_EQ(LookJoystick::DeltaPos(), Vector2(30, 0));
    for (const int finger : {1, 2}) screen.Lift(finger);
    EXPECT_EQ(screen.player.axisMovement, Vector2::Zero);
}

TEST(Fingers, OnTheBinocularsShowNothingThatIsHiddenAtTheWheelOrFromTheFreeCamera) {
    PlayScreen screen(DeviceKind::Phone);
    GameObject& car =
        TestTrack::Spawn(GameObjectType::WhiteCar, screen.player.transform.Position() + Vector3(0, 0.2f, 20));
    screen.RunRealSeconds(0.5);
    screen.Press(1, "BinocularsButton");
    ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
    screen.Lift(1);
    EXPECT_FALSE(FindTapPoint("WeaponButton1"));
    ViewController::Instance()->ActivateCharacter(false);
    screen.RunRealSeconds(1);
    screen.Press(1, "BinocularsButton");
    screen.Press(2, "FreeCamButton");
    for (const int finger : {2, 1}) screen.Lift(finger);
    EXPECT_FALSE(FindTapPoint("WeaponButton1"));
}

TEST(Fingers, ThatLeaveAHiddenAttackButtonTurnTheViewNoMore) {
    PlayScreen screen(DeviceKind::Phone);
    PlayerMorphHandler::Instance()->TransformIntoType(MorphType::Godzilla);
    screen.RunRealSeconds(1.2);
    screen.Press(1, "SpecialAttackButton1");
    GameObject& controls = *FindComponent<MoveJoystick>()->gameObject.Parent();
    controls.SetActive(false);
    screen.Lift(1);
    Input().TouchDown(1, {100, 300});
    screen.RunFrames(1);
    controls.SetActive(true);
    screen.RunFrames(1);
    Input().TouchMove(1, {160, 300});
    screen.RunFrames(1);
    EXPECT_EQ(LookJoystick::DeltaPos(), Vector2::Zero);
}

}  // namespace
}  // namespace game
