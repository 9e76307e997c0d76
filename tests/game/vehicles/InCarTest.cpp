#include "engine/data/Preferences.h"
#include "game/player/PlayScreen.h"
#include "game/vehicles/TestTrack.h"
#include "player/PlayerMobileInput.h"
#include "player/ViewController.h"
#include "vehicles/GameController.h"

namespace game {
namespace {

void PressKey(PlayScreen& screen, Key key, double seconds = 0.05) {
    Input().Press(key);
    screen.RunRealSeconds(seconds);
    Input().Release(key);
    screen.RunFrames(2);
}

TEST(InCar, ThePlayerWalksUpGetsInDrivesLooksRoundAndGetsOut) {
    PlayScreen screen;
    FindComponent<PlayerMobileInput>(true)->SetEnabled(true);
    GameObject& object =
        TestTrack::Spawn(GameObjectType::WhiteCar, screen.player.transform.Position() + Vector3(0, 0.2f, 6));
    const Transform& car = object.GetTransform();
    screen.RunRealSeconds(0.5);
    EXPECT_FALSE(FindTapPoint("InCarButton"));
    PressKey(screen, Key::W, 1.1);
    screen.Tap("InCarButton");
    ASSERT_EQ(ViewController::Instance()->activeCarController, object.GetComponent<Trundor::CarController>());
    EXPECT_FALSE(screen.player.gameObject.ActiveInHierarchy());

    const Vector3 start = car.Position();
    PressKey(screen, Key::W, 3);
    const float straight = Vector3::Distance(start, car.Position());
    EXPECT_GT(straight, 8);
    const Camera& eyes = *ViewController::Instance()->currentCamera;
    EXPECT_GT(Vector3::Dot(eyes.transform.Forward(), car.Forward()), 0.9f) << "it looks where the car goes";
    const float near = Vector3::Distance(eyes.transform.Position(), car.Position());
    PressKey(screen, Key::C);
    screen.RunRealSeconds(1.5);
    EXPECT_GT(Vector3::Distance(eyes.transform.Position(), car.Position()), near + 1);
    EXPECT_EQ(Preferences().GetInt("CameraIndex0"), 1);

    Input().Press(Key::Space);
    screen.RunRealSeconds(3);
    Input().Release(Key::Space);
    screen.Tap("VehicleExitButton");
    EXPECT_TRUE(screen.player.gameObject.ActiveInHierarchy());
    screen.RunRealSeconds(1);
    const Vector3 beside = screen.player.transform.Position() - car.Position();
    EXPECT_LT(beside.Length(), 5);
    EXPECT_GT(beside.Length(), 1);
    EXPECT_FALSE(Trundor::GameController::Instance()->Player1);
}

}  // namespace
}  // namespace game
