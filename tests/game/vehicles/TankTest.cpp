#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "core/Hit.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Model.h"
#include "game/player/PlayScreen.h"
#include "game/vehicles/TestTrack.h"
#include "player/ViewController.h"
#include "vehicles/Handling.h"
#include "vehicles/control/CarStateUI.h"
#include "vehicles/tank/GunsController.h"
#include "vehicles/tank/TanksController.h"

namespace game {
namespace {

constexpr GameObjectType tanks[] = {GameObjectType::T72, GameObjectType::Abrams, GameObjectType::Bradley,
                                    GameObjectType::PlatformTrack1, GameObjectType::PlatformTrack2};

TEST(Tank, EachDrivesTurnsOnlyUnderThrottleAndStopsTheSameAtEveryFrameRate) {
    for (const GameObjectType type : tanks)
        for (const int rate : {30, 60, 144}) {
            SCOPED_TRACE(std::string(NameOf(type)) + " at " + std::to_string(rate));
            TestTrack track;
            const float top =
                (*Resources().Load<HandlingTable>("vehicles/handling"))[std::string(NameOf(type))].topSpeed;
            GameObject& object = TestTrack::Spawn(type);
            auto& car = *object.GetComponent<Trundor::CarController>();
            auto& driver = TestTrack::GetIn(car);
            const Transform& place = object.GetTransform();
            const auto run = [&](double seconds) { track.RunFrames(int(seconds * rate), 1.0 / rate); };
            run(1);
            driver.Horizontal = 1;
            run(1);
            EXPECT_NEAR(place.EulerAngles().y, 0, 1) << "it stands";
            driver.Horizontal = 0;
            driver.Acceleration = 1;
            run(8);
            EXPECT_NEAR(car.CurrentSpeed, top, top * 0.12f);
            EXPECT_LT(std::abs(place.Position().x), 2);
            driver.Horizontal = 1;
            run(1.5);
            EXPECT_NEAR(place.EulerAngles().y, 1.5f * RadiansToDegrees, 15);
            EXPECT_GT(place.Up().y, 0.97f);
            driver.Acceleration = driver.Horizontal = 0;
            const Vector3 begin = place.Position();
            run(5);
            EXPECT_LT(car.CurrentSpeed, 0.2f);
            EXPECT_LT(Vector3::Distance(begin, place.Position()), 25);
        }
}

TEST(Tank, StaysOnTheGroundWhileItsDriverPressesItAgainstATree) {
    for (const GameObjectType type : {GameObjectType::T72, GameObjectType::Abrams})
        for (const float aside : {0.8f, 1.0f, 1.2f}) {
            SCOPED_TRACE(std::string(NameOf(type)) + " " + std::to_string(aside));
            TestTrack track;
            GameObject& tree = GameObject::Create("Tree");
            BuildModel("school/tree", tree);
            tree.GetTransform().SetPosition({aside, 0, 9});
            GameObject& tank = TestTrack::Spawn(type);
            TestTrack::GetIn(*tank.GetComponent<Trundor::CarController>()).Acceleration = 1;
            float highest = 0;
            track.RunUntil([&] { return (highest = std::max(highest, tank.GetTransform().Position().y), false); }, 12);
            EXPECT_LT(highest, 0.8f);
        }
}

TEST(Tank, AHardHitBesideATrackBreaksItAndPullsTheTankToThatSide) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::T72);
    auto& car = *object.GetComponent<Trundor::CarController>();
    const auto& tank = *object.GetComponent<TanksController>();
    TestTrack::GetIn(car).Acceleration = 1;
    track.RunSeconds(2);
    const auto strike = [&](Vector3 place, float amount) {
        Hit hit;
        hit.amount = amount;
        hit.point = object.GetTransform().TransformPoint(place);
        car.TakeHit(hit);
        return tank.leftTrack.enable;
    };
    EXPECT_TRUE(strike({-1, 2, 0}, 30)) << "the turret";
    EXPECT_TRUE(strike({-1.3f, 0.5f, 1}, 5)) << "a bullet";
    EXPECT_FALSE(strike({-1.3f, 0.5f, 1}, 30));
    EXPECT_TRUE(tank.rightTrack.enable);
    EXPECT_FALSE(object.GetTransform().Find("TrackLeft")->gameObject.ActiveSelf());
    const float heading = object.GetTransform().EulerAngles().y;
    track.RunSeconds(3);
    EXPECT_NEAR(Math::DeltaAngle(heading, object.GetTransform().EulerAngles().y), -60, 25);
    EXPECT_GT(car.CurrentSpeed, 2);
    EXPECT_LT(car.CurrentSpeed, 9);
    for (const auto& wheel : tank.leftTrack.wheelsCollider) EXPECT_EQ(wheel->motorTorque, 0);
}

TEST(Tank, ThePlayerDrivesAimsAndFiresAndTheShotHarmsOnce) {
    PlayScreen screen;
    const Vector3 start = screen.player.transform.Position() + Vector3(0, 0.1f, 2.9f);
    GameObject& object = TestTrack::Spawn(GameObjectType::T72, start);
    screen.RunRealSeconds(0.5);
    screen.Tap("InCarButton");
    auto& tank = *object.GetComponent<TanksController>();
    ASSERT_TRUE(tank.controlVehicle);
    Input().Press(Key::W);
    screen.RunRealSeconds(2);
    const auto* dials = FindComponent<Trundor::CarStateUI>();
    ASSERT_TRUE(dials);
    EXPECT_GT(std::stoi(dials->CurrentSpeedText->GetText()), 10);
    Input().Release(Key::W);
    screen.RunRealSeconds(2);
    EXPECT_GT(object.GetTransform().Position().z, start.z + 3);

    const auto* original = Resources().Load<GameObject>(TemplatePath(ChapterType::Enemies, GameObjectType::ToiletCrab));
    ASSERT_TRUE(original);
    GameObject& foe = Instantiate(*original, object.GetTransform().Position() + Vector3(0, 0, 22), {});
    auto& health = *foe.GetComponent<CombatActorHealth>();
    screen.RunRealSeconds(1);
    const float before = health.currentHp;
    auto& gun = *object.GetComponent<GunsController>();
    screen.Press(3, "TankShootButton");
    screen.RunRealSeconds(0.2);
    screen.Lift(3);
    EXPECT_EQ(gun.currentBullets, gun.maxBulletsPerMag - 1);
    EXPECT_NEAR(before - health.currentHp, 100, 0.1f);

    screen.Tap("VehicleExitButton");
    screen.RunRealSeconds(1);
    EXPECT_FALSE(tank.controlVehicle);
    EXPECT_TRUE(screen.player.gameObject.ActiveInHierarchy());
    EXPECT_GT(Vector3::Distance(screen.player.transform.Position(), object.GetTransform().Position()), 1.5f);
}

// The mouse begins a new drag after each rest, and the fire button is a touch, too. Neither may turn the gun back.
TEST(Tank, TheGunStaysWhereTheMouseAimedAlsoWhileItFires) {
    PlayScreen screen;
    const Vector3 start = screen.player.transform.Position() + Vector3(0, 0.1f, 2.9f);
    GameObject& object = TestTrack::Spawn(GameObjectType::T72, start);
    screen.RunRealSeconds(0.5);
    screen.Tap("InCarButton");
    screen.RunRealSeconds(1);
    const auto view = [] { return ViewController::Instance()->currentCamera->transform.EulerAngles().y; };
    const Vector2 middle = Input().ScreenSize() * Vector2(0.75f, 0.5f);
    const auto drag = [&](float pixels) {
        Input().TouchDown(100, middle);
        screen.RunFrames(2);
        for (int i = 1; i <= 10; ++i) {
            Input().TouchMove(100, middle + Vector2(pixels * float(i) / 10, 0));
            screen.RunFrames(1);
        }
        Input().TouchUp(100);
        screen.RunRealSeconds(1.5);
    };
    const float ahead = view();
    drag(100);
    const float aside = view();
    EXPECT_GT(std::abs(Math::DeltaAngle(ahead, aside)), 15);
    screen.RunRealSeconds(3);
    EXPECT_NEAR(Math::DeltaAngle(view(), aside), 0, 2) << "it springs back";
    screen.Press(3, "TankShootButton");
    drag(100);
    EXPECT_GT(std::abs(Math::DeltaAngle(aside, view())), 15) << "it does not turn while the gun fires";
    screen.Lift(3);
    const float last = view();
    screen.RunRealSeconds(3);
    EXPECT_NEAR(Math::DeltaAngle(view(), last), 0, 2);
    const Transform& turret = *object.GetTransform().Find("Turret");
    EXPECT_NEAR(Math::DeltaAngle(turret.EulerAngles().y, last), 0, 6) << "the gun points elsewhere";
}

// Turns the view up by dragging it, on the part of the screen that has no buttons.
void LookUp(PlayScreen& screen, float pixels) {
    const Vector2 place = Input().ScreenSize() * Vector2(0.75f, 0.5f);
    Input().TouchDown(100, place);
    screen.RunFrames(2);
    Input().TouchMove(100, place + Vector2(0, pixels));
    screen.RunRealSeconds(1);
}

// Places a vehicle before the player, who gets in.
GameObject& GetInto(PlayScreen& screen, GameObjectType type) {
    GameObject& vehicle = TestTrack::Spawn(type, screen.player.transform.Position() + Vector3(0, 0.1f, 2.9f));
    screen.RunRealSeconds(0.5);
    screen.Tap("InCarButton");
    screen.RunRealSeconds(1);
    return vehicle;
}

TEST(Tank, ItsDriverSeesTheTurretAndOverItWhatHeAimsAt) {
    for (const GameObjectType type : {GameObjectType::T72, GameObjectType::Abrams, GameObjectType::Bradley}) {
        PlayScreen screen;
        const GameObject& tank = GetInto(screen, type);
        const Vector3 turret = tank.GetTransform().Find("Turret")->Position();
        EXPECT_GT(ViewController::Instance()->currentCamera->WorldToScreenPoint(turret).y,
                  Input().ScreenSize().y * 0.2f)
            << NameOf(type) << ": the dials hide it";
        for (const float pixels : {0.0f, 80.0f}) {
            LookUp(screen, pixels);
            const Transform& eyes = ViewController::Instance()->currentCamera->transform;
            for (const RaycastHit& hit : Physics().RaycastAll({eyes.Position(), eyes.Forward()}, 12))
                EXPECT_NE(hit.collider->GetBody(), tank.GetComponent<Body>()) << NameOf(type) << " " << pixels;
        }
    }
}

TEST(ArmedVehicle, ItsGunDoesNotPushTheDriversCameraIntoItWhenHeLooksDown) {
    for (const GameObjectType type : {GameObjectType::CarTruck, GameObjectType::Buggy, GameObjectType::Bradley}) {
        PlayScreen screen;
        const GameObject& car = GetInto(screen, type);
        LookUp(screen, -150);
        const Vector3 eyes = ViewController::Instance()->currentCamera->transform.Position();
        EXPECT_GT(Vector3::Distance(eyes, car.GetTransform().Position()), 4) << NameOf(type);
    }
}

}  // namespace
}  // namespace game
