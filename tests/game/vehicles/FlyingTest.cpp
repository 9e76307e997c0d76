#include "engine/input/Input.h"
#include "game/player/PlayScreen.h"
#include "game/vehicles/TestTrack.h"
#include "player/CharacterHealth.h"
#include "player/ViewController.h"
#include "vehicles/CarExplosion.h"
#include "vehicles/FlyGameController.h"
#include "vehicles/craft/FlyController.h"

namespace game {
namespace {

// Somebody flies with a gamepad, without the screen of the game.
struct Flight : TestTrack {
    FlyGameController& controls = GameObject::Create("Controls").AddComponent<FlyGameController>();
    int pad = Input().PlugIn("Gamepad", "Pad");

    FlyController& TakeOff(GameObjectType type) {
        GameObject& object = Spawn(type);
        RunSeconds(1);
        auto& craft = *object.GetComponent<FlyController>();
        craft.SetPlayerIn(true);
        craft.SwitchActive(true);
        return craft;
    }
    void Set(const char* control, float value) { Input().SetControl(control, value, pad); }
    void Run(double seconds, int framesPerSecond) { RunFrames(int(seconds * framesPerSecond), 1.0 / framesPerSecond); }
};

TEST(Flying, EveryCraftLiftsOffFliesHoversAndTurnsTheSameAtEveryFrameRate) {
    const auto all = TestTrack::FindAll("craft");
    EXPECT_GE(all.size(), 7u);
    for (const auto& [type, handling] : all)
        for (const int rate : {30, 60, 144}) {
            SCOPED_TRACE(std::string(NameOf(type)) + " at " + std::to_string(rate));
            Flight flight;
            FlyController& craft = flight.TakeOff(type);
            const Transform& place = craft.transform;
            const float ground = place.Position().y;
            flight.Set("<Gamepad>/leftStick/y", 1);
            flight.Run(0.9, rate);
            EXPECT_LT(std::abs(place.Position().z), 0.3f) << "no control before it is up";
            flight.Run(0.2, rate);
            EXPECT_NEAR(place.Position().y, ground + 5, 0.5f);

            const float start = place.Position().z;
            flight.Run(2, rate);
            EXPECT_NEAR(place.Position().z - start, 2 * handling.topSpeed, handling.topSpeed * 0.1f);
            flight.Set("<Gamepad>/leftStick/y", 0);
            flight.Run(0.1, rate);
            const Vector3 stopped = place.Position();
            flight.Run(1, rate);
            EXPECT_LT(Vector3::Distance(place.Position(), stopped), 0.1f) << "it hovers";

            flight.Set("<Gamepad>/rightStick/x", 1);
            flight.Run(1, rate);
            flight.Set("<Gamepad>/rightStick/x", 0);
            flight.Run(0.1, rate);
            EXPECT_NEAR(place.EulerAngles().y, 6 * handling.steer, handling.steer * 0.6f);
            EXPECT_GT(place.Up().y, 0.99f);
        }
}

TEST(Flying, ACraftAlsoLiftsOffFromARoofThatPlayersHaveBuilt) {
    Flight flight;
    flight.AddBox({0, 1.5f, 0}, {20, 3, 20}).SetLayer(Layer::GravyGunObject);
    GameObject& object = TestTrack::Spawn(GameObjectType::VehicleHellicopter, {0, 3.1f, 0});
    flight.RunSeconds(1);
    const float roof = object.GetTransform().Position().y;
    object.GetComponent<FlyController>()->SwitchActive(true);
    flight.RunSeconds(1.1);
    EXPECT_NEAR(object.GetTransform().Position().y, roof + 5, 0.5f);
}

TEST(Flying, ItFliesALoopAndTheGroundDoesNotTurnIt) {
    Flight flight;
    FlyController& craft = flight.TakeOff(GameObjectType::Plane);
    flight.RunSeconds(1.2);
    flight.Set("<Gamepad>/leftStick/y", 1);
    flight.Set("<Gamepad>/rightStick/y", 1);
    bool wasUpsideDown = false;
    const float height = craft.transform.Position().y;
    float highest = height;
    ASSERT_TRUE(flight.RunUntil(
        [&] {
            highest = std::max(highest, craft.transform.Position().y);
            wasUpsideDown |= craft.transform.Up().y < -0.95f;
            return wasUpsideDown && craft.transform.Up().y > 0.99f;
        },
        6));
    EXPECT_GT(highest, height + 15);
    EXPECT_NEAR(craft.transform.Position().y, height, 4);

    flight.Set("<Gamepad>/rightStick/y", 0);
    craft.gameObject.GetTransform().SetPosition({0, 1.3f, 0});
    const Quaternion heading = craft.transform.Rotation();
    flight.AddBox({3.3f, 2, 30}, {2, 4, 2});  // a wing hits this box
    flight.RunSeconds(2);
    EXPECT_LT(Quaternion::Angle(craft.transform.Rotation(), heading), 8);
}

TEST(Flying, TheSticksOfAGamepadTurnAndMoveTheCraftOnlyOnce) {
    PlayScreen screen(DeviceKind::Computer);
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    const Transform& craft = TestTrack::Spawn(GameObjectType::VehicleHellicopter, {0, 0.1f, 12}).GetTransform();
    screen.RunFrames(30);
    ViewController::Instance()->ActivateCar(*craft.GetComponent<IVehicle>());
    screen.RunSeconds(1.5);
    const int pad = Input().PlugIn("Gamepad", "Pad");
    Input().SetControl("<Gamepad>/rightStick/x", 1, pad);
    screen.RunSeconds(1);
    EXPECT_NEAR(craft.EulerAngles().y, 150, 20);
    Input().SetControl("<Gamepad>/rightStick/x", 0, pad);
    Input().SetControl("<Gamepad>/leftStick/y", 1, pad);
    screen.RunSeconds(0.5);
    EXPECT_NEAR(craft.GetComponent<Body>()->Velocity().Length(), craft.GetComponent<FlyController>()->moveSpeed, 1);
}

TEST(Flying, DamageHealsAtMostToFullAndTheLastHitPointBurstsIt) {
    Flight flight;
    FlyController& craft = flight.TakeOff(GameObjectType::VehicleHellicopter);
    craft.health = 80;
    craft.Damage(-50, {});
    EXPECT_EQ(craft.health, 100);
    const Ref<GameObject> object(craft.gameObject), wreck(craft.explosion->gameObject);
    const size_t parts = craft.explosion->partsForExplose.size();
    EXPECT_GE(parts, 3u);
    craft.Damage(100, {});
    flight.RunFrames(2);
    EXPECT_FALSE(object);
    ASSERT_TRUE(wreck);
    EXPECT_GE(wreck->GetComponentsInChildren<Body>().size(), parts);
    flight.RunSeconds(6);
    for (const Body* part : wreck->GetComponentsInChildren<Body>()) {
        EXPECT_GT(part->transform.Position().y, -0.5f) << "it lies on the ground";
        EXPECT_LT(part->transform.Position().Length(), 60);
    }
}

TEST(InCraft, ThePlayerGetsInFliesShootsAndGetsOutOntoHisFeet) {
    PlayScreen screen;
    GameObject& object =
        TestTrack::Spawn(GameObjectType::VehicleHellicopter, screen.player.transform.Position() + Vector3(0, 0.1f, 4));
    screen.RunRealSeconds(0.5);
    screen.Tap("InCarButton");
    auto& craft = *object.GetComponent<FlyController>();
    ASSERT_EQ(ViewController::Instance()->activeFlyContoller, &craft);
    EXPECT_TRUE(craft.playerModel->ActiveInHierarchy());
    screen.RunRealSeconds(1.2);
    for (const char* button : {"MenuButton", "SettingsButton", "EraseMapButton", "VehicleExitButton"})
        EXPECT_TRUE(FindTapPoint(button)) << button << " lies below the area for looking round";
    const Vector3 up = object.GetTransform().Position();
    Input().Press(Key::W);
    Input().Press(Key::LeftShift);
    screen.RunRealSeconds(1);
    const float far = object.GetTransform().Position().z - up.z;
    EXPECT_GT(far, 40);
    Input().Release(Key::LeftShift);
    Input().Release(Key::W);

    GameObject& target =
        TestTrack::Spawn(GameObjectType::WhiteCar, object.GetTransform().Position() + Vector3(0, 0, 25));
    target.GetComponent<Body>()->SetKinematic(true);
    object.GetTransform().SetRotation({});
    screen.Press(3, "CraftShootButton");
    EXPECT_TRUE(screen.RunUntil([&] { return target.GetComponent<Trundor::CarController>()->Health() < 100; }, 3));
    screen.Lift(3);

    screen.Tap("VehicleExitButton");
    screen.RunRealSeconds(4);
    EXPECT_TRUE(screen.player.gameObject.ActiveInHierarchy());
    EXPECT_TRUE(CharacterHealth::Instance()->Alive());
    EXPECT_LT(screen.player.transform.Position().y, 0.5f);
    EXPECT_LT(object.GetTransform().Position().y, 0.5f) << "nobody holds it up";
    EXPECT_FALSE(craft.playerModel->ActiveInHierarchy());
}

}  // namespace
}  // namespace game
