#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/input/Input.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/ConfigurableJoint.h"
#include "game/player/PlayScreen.h"
#include "game/vehicles/TestTrack.h"
#include "player/ViewController.h"
#include "vehicles/Horse.h"
#include "vehicles/TrailerController.h"
#include "vehicles/effects/CarLighting.h"
#include "weapons/Weld.h"

#include <gtest/gtest.h>

namespace game {
namespace {

GameObject& Place(const char* name, Vector3 position) {
    return Instantiate(*Resources().Load<GameObject>("Prefabs/Vehicles/" + std::string(name)), position, {});
}

TEST(Horse, GallopsTurnsJumpsUpAKerbAndStopsDeadWhenItsRiderLeaves) {
    TestTrack track;
    track.AddBox({0, 0.08f, 60}, {60, 0.16f, 40});
    auto& horse = *Place("Horse", {0, 0.1f, 0}).GetComponent<Horse>();
    const Transform& place = horse.transform;
    track.RunSeconds(2);
    EXPECT_NEAR(place.Position().y, 0, 0.03f);
    EXPECT_TRUE(horse.VehicleIsGrounded());
    auto& rider = TestTrack::GetIn(horse);
    rider.Acceleration = 1;
    track.RunSeconds(1.3);
    EXPECT_FLOAT_EQ(horse._currentSpeed, 12);
    const float start = place.Position().z;
    track.RunSeconds(3.5);
    EXPECT_NEAR(place.Position().z - start, 42, 2);
    EXPECT_NEAR(place.Position().x, 0, 0.1f) << "it turns though nobody steers";
    EXPECT_NEAR(place.Position().y, 0.16f, 0.05f) << "it is up on the kerb";
    EXPECT_NEAR(horse.CurrentSpeed, 12, 0.5f) << "what the dashboard shows";

    rider.Horizontal = 1;
    track.RunSeconds(0.5);
    EXPECT_NEAR(place.EulerAngles().y, 67, 7);
    rider.Horizontal = rider.Acceleration = 0;
    track.RunSeconds(0.9);
    EXPECT_EQ(horse._currentSpeed, 0);

    rider.BrakeReverse = 1;
    track.RunSeconds(0.5);
    horse.SetPlayerIn(false);
    const Vector3 left = place.Position();
    track.RunSeconds(1);
    EXPECT_LT(Vector3::Distance(place.Position(), left), 0.1f);
    EXPECT_GT(place.Up().y, 0.999f);
}

TEST(Horse, ClimbsAHillAndStopsAtAWall) {
    TestTrack track;
    track.AddBox({0, 0, -20}, {10, 1, 30}).GetTransform().SetRotation(Quaternion::Euler(20, 0, 0));
    track.AddBox({0, 2, 20}, {40, 4, 0.4f});
    auto& horse = *Place("Horse", {0, 0.1f, 0}).GetComponent<Horse>();
    TestTrack::GetIn(horse).Acceleration = 1;
    track.RunSeconds(5);
    EXPECT_LT(horse.transform.Position().z, 20);
    EXPECT_LT(horse.transform.Position().y, 0.3f);

    horse.transform.SetPose({0, 0.1f, 0}, Quaternion::Euler(0, 180, 0));
    track.RunSeconds(3);
    EXPECT_GT(horse.transform.Position().y, 4);
}

TEST(Horse, StopsAtWhatIsHeavierAndPushesTheRest) {
    using enum GameObjectType;
    for (const auto type : {WhiteCar, Bus, T72, Fridge}) {
        SCOPED_TRACE(NameOf(type));
        TestTrack track;
        Transform& thing = TestTrack::Spawn(type, {0, 0.1f, 25}).GetTransform();
        thing.SetRotation(Quaternion::Euler(0, 90, 0));
        auto& horse = *Place("Horse", {0, 0.1f, 0}).GetComponent<Horse>();
        track.RunSeconds(1);
        const Vector3 before = thing.Position();
        TestTrack::GetIn(horse).Acceleration = 1;
        float highest = 0;
        for (int i = 0; i < 360; ++i) {
            track.RunFrames(1);
            highest = std::max(highest, thing.Position().y - before.y);
        }
        EXPECT_LT(highest, 0.5f);
        EXPECT_EQ(Vector3::Distance(before, thing.Position()) > 10, type == Fridge);
    }
}

TEST(Horse, TurnsAwayFromABusThatStopsIt) {
    TestTrack track;
    TestTrack::Spawn(GameObjectType::Bus, {0, 0.1f, 12}).GetTransform().SetRotation(Quaternion::Euler(0, 90, 0));
    auto& horse = *Place("Horse", {0, 0.1f, 0}).GetComponent<Horse>();
    auto& rider = TestTrack::GetIn(horse);
    rider.Acceleration = 1;
    track.RunSeconds(3);
    rider.Horizontal = 1;
    track.RunSeconds(3);
    EXPECT_GT(Vector3::Angle(horse.transform.Forward(), Vector3::Forward), 80);
}

TEST(Horse, GoesAlongOnADeckThatMoves) {
    TestTrack track;
    Body& deck = track.AddBox({0, 0.5f, 0}, {20, 1, 20}).AddComponent<Body>();
    deck.SetKinematic(true);
    auto& horse = *Place("Horse", {0, 1.1f, 0}).GetComponent<Horse>();
    TestTrack::GetIn(horse);
    track.RunSeconds(1);
    for (int i = 0; i < 300; ++i) {
        deck.MoveTo(deck.Position() + Vector3::Right * std::min(0.1f, 0.002f * float(i)));
        track.Step(0.02);
        if (i == 200) horse.SetPlayerIn(false);
    }
    EXPECT_GT(deck.Position().x, 15);
    EXPECT_NEAR(horse.transform.Position().x, deck.Position().x, 0.5f);
}

TEST(Horse, CarriesThePlayerWhoGetsOnAndOff) {
    PlayScreen screen;
    GameObject& object = Place("Horse", screen.player.transform.Position() + Vector3(0, 0.1f, 1.9f));
    screen.RunRealSeconds(0.5);
    screen.Tap("InCarButton");
    const auto& horse = *object.GetComponent<Horse>();
    ASSERT_EQ(ViewController::Instance()->activeCarController, &horse);
    EXPECT_FALSE(FindTapPoint("CarNitroButton"));
    const float start = horse.transform.Position().z;
    Input().Press(Key::W);
    screen.RunRealSeconds(2);
    Input().Release(Key::W);
    EXPECT_GT(horse.transform.Position().z, start + 15);
    screen.RunRealSeconds(1);
    screen.Tap("VehicleExitButton");
    EXPECT_TRUE(screen.player.gameObject.ActiveInHierarchy());
    EXPECT_LT(Vector3::Distance(screen.player.transform.Position(), horse.transform.Position()), 3);
}

struct Team {
    const char* puller;
    const char* pulled;
    float speed;
};

// A car or a horse hooks its trailer up, pulls it round a bend, brakes and leaves it standing.
TEST(Trailer, IsHookedUpPulledAndLeftStanding) {
    for (const Team& team : {Team{"WhiteCar", "Trailer", 12}, {"CarTruck", "Trailer", 11}, {"Horse", "HorseCart", 9}}) {
        SCOPED_TRACE(team.puller);
        TestTrack track;
        GameObject& object = team.puller == std::string("Horse")
                                 ? Place("Horse", {0, 0.1f, 0})
                                 : TestTrack::Spawn(*EnumFromName<GameObjectType>(team.puller));
        auto& car = *object.GetComponent<Trundor::CarController>();
        auto& trailer = *Place(team.pulled, {0.15f, 0.1f, -7}).GetComponent<Trundor::TrailerController>();
        const Transform& leg = trailer.TrailerSupportObject->GetTransform();
        track.RunSeconds(3);
        EXPECT_GT(trailer.transform.Up().y, 0.99f) << "it stands on its leg";
        EXPECT_NEAR(leg.Position().y, 0, 0.1f);
        auto& driver = TestTrack::GetIn(car);
        car.TryConnectDisconnectTrailer();
        EXPECT_FALSE(car.ConnectedTrailer) << "too far away";

        driver.BrakeReverse = 0.5f;
        ASSERT_TRUE(track.RunUntil([&] { return car.CanConnectTrailer; }, 10));
        driver.BrakeReverse = 0;
        car.TryConnectDisconnectTrailer();
        ASSERT_TRUE(car.ConnectedTrailer);
        track.RunSeconds(4);
        const auto gap = [&] {
            return Vector3::Distance(car.TrailerConnectorPosition->Position(),
                                     trailer.TrailerConnectorPosition->Position());
        };
        EXPECT_LT(gap(), 0.08f);
        EXPECT_GT(leg.Position().y, 0.15f);

        driver.Acceleration = 1;
        float widest = 0, lowest = 1;
        const auto watch = [&](double seconds) {
            for (int i = 0; i < seconds * 60; ++i) {
                track.RunFrames(1);
                widest = std::max(widest, gap());
                lowest = std::min(lowest, trailer.transform.Up().y);
            }
        };
        watch(6);
        EXPECT_GT(car.CurrentSpeed, team.speed);
        driver.Horizontal = 0.5f;
        watch(2);
        driver.Horizontal = driver.Acceleration = 0;
        if (!dynamic_cast<Horse*>(&car)) driver.BrakeReverse = 1;
        watch(1.5);
        EXPECT_LT(widest, 0.35f);
        EXPECT_GT(lowest, 0.9f);
        EXPECT_GT(car.transform.Up().y, 0.95f);

        driver.BrakeReverse = 0;
        driver.HandBrake = true;
        track.RunSeconds(4);
        car.TryConnectDisconnectTrailer();
        EXPECT_FALSE(trailer.ConnectedToCar);
        track.RunSeconds(2);
        EXPECT_NEAR(leg.Position().y, 0, 0.1f);
        driver.HandBrake = false;
        driver.Acceleration = 1;
        const Vector3 left = trailer.transform.Position();
        track.RunSeconds(3);
        EXPECT_LT(Vector3::Distance(trailer.transform.Position(), left), 1);
        EXPECT_GT(Vector3::Distance(car.transform.Position(), left), 8);
    }
}

// The hitch touches the car's bumper and the zone round the car, and leaves the bumper first.
TEST(Trailer, IsOfferedAsLongAsItStandsBehindTheCar) {
    TestTrack track;
    auto& car = *TestTrack::Spawn(GameObjectType::WhiteCar).GetComponent<Trundor::CarController>();
    auto& trailer = *Place("Trailer", {0, 0.1f, -20}).GetComponent<Trundor::TrailerController>();
    track.RunSeconds(1);
    const Vector3 touching = trailer.transform.Position() + Vector3::Forward * (trailer.GapTo(car) - 0.1f);
    for (const float away : {0.0f, 0.4f, 0.8f, 1.2f}) {
        trailer.transform.SetPosition(touching + Vector3::Back * away);
        track.RunSeconds(0.2);
        EXPECT_EQ(car.NearestTrailer, &trailer) << away;
    }
    trailer.transform.SetPosition(touching + Vector3::Back * 5);
    track.RunSeconds(0.2);
    EXPECT_FALSE(car.NearestTrailer);
}

TEST(Trailer, ShowsTheLampsOfItsCar) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar);
    auto& car = *object.GetComponent<Trundor::CarController>();
    auto& trailer = *Place("Trailer", {0, 0.1f, -20}).GetComponent<Trundor::TrailerController>();
    track.RunSeconds(1);
    trailer.transform.SetPosition(trailer.transform.Position() + Vector3::Forward * (trailer.GapTo(car) - 0.5f));
    auto& lamps = *object.GetComponent<Trundor::CarLighting>();
    lamps.SwitchTurns(Trundor::TurnsStates::Left);
    track.RunSeconds(0.5);
    car.TryConnectDisconnectTrailer();
    ASSERT_TRUE(car.ConnectedTrailer);
    EXPECT_EQ(trailer.CarLighting->CurrentTurnsState, Trundor::TurnsStates::Left);
    lamps.SwitchTurns(Trundor::TurnsStates::Left);
    EXPECT_EQ(trailer.CarLighting->CurrentTurnsState, Trundor::TurnsStates::Off);

    lamps.SwitchTurns(Trundor::TurnsStates::Alarm);
    lamps.SwitchMainLights();
    EXPECT_NE(trailer.CarLighting->ShownLights(), 0);
    Destroy(object);
    track.RunSeconds(0.2);
    EXPECT_EQ(trailer.CarLighting->ShownLights(), 0);
}

TEST(Trailer, StandsUpWhenItIsHookedUpLyingOnItsBack) {
    TestTrack track;
    auto& car = *TestTrack::Spawn(GameObjectType::CarTruck).GetComponent<Trundor::CarController>();
    auto& trailer = *Place("Trailer", {0, 0.1f, -6}).GetComponent<Trundor::TrailerController>();
    track.RunSeconds(1);
    trailer.transform.SetPose({0, 1.2f, -6}, Quaternion::Euler(0, 0, 180));
    TestTrack::GetIn(car);
    track.RunSeconds(5);
    ASSERT_LT(trailer.transform.Up().y, -0.9f);
    car.TryConnectDisconnectTrailer();
    ASSERT_TRUE(car.ConnectedTrailer);
    float highest = 0;
    for (int i = 0; i < 180; ++i) {
        track.RunFrames(1);
        highest = std::max({highest, car.transform.Position().y, trailer.transform.Position().y});
    }
    EXPECT_LT(highest, 1.5f) << "both stay on the ground";
    EXPECT_TRUE(car.ConnectedTrailer);
    EXPECT_GT(trailer.transform.Up().y, 0.99f);
}

TEST(Trailer, StaysOnBothWheelsWhenItIsHookedUpOnASlope) {
    TestTrack track;
    const Quaternion slope = Quaternion::Euler(0, 0, 15);
    track.AddBox({0, 0, 0}, {20, 1, 40}).GetTransform().SetRotation(slope);
    auto& car = *TestTrack::Spawn(GameObjectType::WhiteCar).GetComponent<Trundor::CarController>();
    auto& trailer = *Place("Trailer", {}).GetComponent<Trundor::TrailerController>();
    car.transform.SetPose(slope * Vector3(0, 0.7f, 0), slope);
    trailer.transform.SetPose(slope * Vector3(0, 0.6f, -4.2f), slope);
    track.RunSeconds(1);
    trailer.ConnectNearest();
    ASSERT_TRUE(car.ConnectedTrailer);
    track.RunFrames(1);
    EXPECT_GT(Vector3::Dot(trailer.transform.Up(), slope * Vector3::Up), 0.99f);
}

// The copy of a friend in a room stays where his own device last saw him.
TEST(Trailer, IsNotHeldByAFriendWhoStandsOnIt) {
    TestTrack track;
    auto& car = *TestTrack::Spawn(GameObjectType::WhiteCar).GetComponent<Trundor::CarController>();
    auto& trailer = *Place("Trailer", {0, 0.1f, -4.2f}).GetComponent<Trundor::TrailerController>();
    track.RunSeconds(1);
    trailer.ConnectNearest();
    track.RunSeconds(3);
    GameObject& copy = GameObject::Create("Friend");
    copy.SetLayer(Layer::Local);
    copy.GetTransform().SetPosition(trailer.transform.Position() + Vector3::Up * 1.62f);
    copy.AddComponent<CharacterController>().SetRadius(0.3f);
    TestTrack::GetIn(car).Acceleration = 1;
    track.RunSeconds(5);
    EXPECT_GT(car.transform.Position().z, 15);
}

TEST(Trailer, StandsUpWithACarThatIsDroppedOntoItsRoof) {
    TestTrack track;
    auto& car = *TestTrack::Spawn(GameObjectType::WhiteCar).GetComponent<Trundor::CarController>();
    auto& trailer = *Place("Trailer", {0, 0.1f, -4.2f}).GetComponent<Trundor::TrailerController>();
    track.RunSeconds(1);
    trailer.ConnectNearest();
    track.RunSeconds(3);
    auto& thing = *car.GetComponent<InteractableGravyObject>();
    Body& held = *thing.Grab(true);
    for (int frame = 0; frame < 150; ++frame) {
        held.SetVelocity((Vector3::Up * 2.5f - car.transform.Position()) * 3);
        held.TurnTo(Quaternion::Euler(0, 0, std::min(180.0f, float(frame) * 1.5f)));
        track.RunFrames(1);
    }
    thing.Throw();
    track.RunSeconds(8);
    EXPECT_GT(car.transform.Up().y, 0.99f);
    EXPECT_GT(trailer.transform.Up().y, 0.99f);
}

TEST(Trailer, TakesAlongACarThatIsJoinedToIt) {
    TestTrack track;
    const auto place = [](float z) -> Trundor::CarController& {
        return *TestTrack::Spawn(GameObjectType::WhiteCar, {0, 0.2f, z}).GetComponent<Trundor::CarController>();
    };
    Trundor::CarController &car = place(0), &joined = place(-10);
    auto& trailer = *Place("Trailer", {0, 0.1f, -4.2f}).GetComponent<Trundor::TrailerController>();
    track.RunSeconds(2);
    car.TryConnectDisconnectTrailer();
    ASSERT_TRUE(car.ConnectedTrailer);
    track.RunSeconds(3);
    Weld::Join(*trailer.RB, *joined.RB);
    TestTrack::GetIn(car).Acceleration = 1;
    track.RunSeconds(5);
    EXPECT_GT(joined.transform.Position().z, 0) << "its brakes hold the others";
}

// The ground of meadows has no thickness: what gets below it falls through.
TEST(Trailer, PutsItsLegOnTheMeadow) {
    TestWorld world;
    SetUpCollisionLayers();
    GetScenes().LoadNow("Flatgrass");
    for (auto* trailer : FindComponents<Trundor::TrailerController>()) {
        SCOPED_TRACE(trailer->Name());
        trailer->TrailerSupportObject->GetTransform().SetLocalPosition(trailer->ConnectedSupportPosition);
        world.RunSeconds(2);
        EXPECT_GT(trailer->transform.Up().y, 0.99f);
        EXPECT_NEAR(trailer->TrailerSupportObject->GetTransform().Position().y, 0, 0.1f);
    }
}

TEST(Trailer, HangsOnOneCarAtATime) {
    TestTrack track;
    const auto place = [](float x) -> Trundor::CarController& {
        return *TestTrack::Spawn(GameObjectType::WhiteCar, {x, 0.2f, 0}).GetComponent<Trundor::CarController>();
    };
    Trundor::CarController &first = place(0), &second = place(2.6f);
    GameObject& trailer = Place("Trailer", {0, 0.1f, -4.2f});
    track.RunSeconds(2);
    for (Trundor::CarController* car : {&first, &second}) {
        car->TryConnectDisconnectTrailer();
        track.RunSeconds(1);
        EXPECT_TRUE(car->ConnectedTrailer);
    }
    EXPECT_FALSE(first.ConnectedTrailer);
    second.TryConnectDisconnectTrailer();
    track.RunSeconds(0.1);
    EXPECT_FALSE(trailer.GetComponent<ConfigurableJoint>()) << "it still hangs on a car";
}

}  // namespace
}  // namespace game
