#include "engine/data/Preferences.h"
#include "engine/physics/Body.h"
#include "game/player/PlayScreen.h"
#include "game/vehicles/TestTrack.h"
#include "player/ViewController.h"
#include "vehicles/TornadoController.h"
#include "vehicles/tornado/TornadoActivator.h"

namespace game {
namespace {

TEST(Tornado, ThePlayerSteersItLiftsThingsNearItsAxisAndLetsThemGo) {
    PlayScreen screen;
    const Vector3 start = screen.player.transform.Position() + Vector3(0, 0.1f, 3.5f);
    GameObject& object = TestTrack::Spawn(GameObjectType::TornadoVehicle, start);
    const Transform& place = object.GetTransform();
    const auto* crate = Resources().Load<GameObject>(TemplatePath(ChapterType::Buildings, GameObjectType::Fridge));
    ASSERT_TRUE(crate);
    const Transform& near = Instantiate(*crate, start + Vector3(0, 0, 12), {}).GetTransform();
    const Transform& far = Instantiate(*crate, start + Vector3(7, 0, 14), {}).GetTransform();
    const Transform& sofa = TestTrack::Spawn(GameObjectType::Sofa, start + Vector3(0, 0, 9)).GetTransform();
    screen.RunRealSeconds(1);
    EXPECT_NEAR(place.Position().z, start.z, 0.1f);
    const Body& body = *object.GetComponent<Body>();
    const float weight = body.Mass();
    screen.Tap("InCarButton");
    auto& activator = *object.GetComponent<TornadoActivator>();
    ASSERT_TRUE(ViewController::Instance()->activeCarController);
    EXPECT_FALSE(activator.Activated) << "it begins to blow when it moves";
    EXPECT_FALSE(FindTapPoint("TankShootButton"));

    Input().Press(Key::W);
    screen.RunRealSeconds(1);
    const float from = place.Position().z;
    screen.RunRealSeconds(0.8);
    EXPECT_NEAR(place.Position().z - from, 0.8f * 7, 1);
    EXPECT_TRUE(activator.Activated);
    EXPECT_GT(place.Up().y, 0.99f);
    EXPECT_EQ(body.Mass(), weight) << "a light one would shoot into the sky when it levitates";
    Input().Release(Key::W);
    screen.RunRealSeconds(0.1);
    const Vector3 stopped = place.Position();
    float highest = 0, highestSofa = 0;
    for (int i = 0; i < 240; ++i) {
        screen.RunFrames(1);
        highest = std::max(highest, near.Position().y);
        highestSofa = std::max(highestSofa, sofa.Position().y);
    }
    EXPECT_LT(Vector3::Distance(place.Position(), stopped), 0.2f);
    EXPECT_GT(highest, 2.5f);
    EXPECT_LT(highestSofa, 25) << "a thing of many parts flies no higher than others";
    EXPECT_LT(far.Position().y, 1) << "only what comes near the axis flies";

    screen.Tap("VehicleExitButton");
    EXPECT_FALSE(activator.Activated);
    screen.RunRealSeconds(5);
    EXPECT_LT(near.Position().y, 1);
    EXPECT_TRUE(screen.player.gameObject.ActiveInHierarchy());

    ViewController::Instance()->ActivateCar(*object.GetComponentInChildren<IVehicle>(true));
    screen.RunRealSeconds(0.5);
    for (const int view : {1, 0}) {  // a tornado has no seat to look from
        Input().Press(Key::C);
        screen.RunFrames(2);
        Input().Release(Key::C);
        screen.RunFrames(2);
        EXPECT_EQ(Preferences().GetInt("CameraIndex0"), view);
    }
}

// The tornado reaches only a part of the truck at a time.
TEST(Tornado, LiftsATruck) {
    PlayScreen screen;
    const Vector3 start = screen.player.transform.Position() + Vector3(0, 0.1f, 3.5f);
    TestTrack::Spawn(GameObjectType::TornadoVehicle, start);
    const Transform& truck = TestTrack::Spawn(GameObjectType::CarTruck, start + Vector3(0, 0, 14)).GetTransform();
    screen.RunRealSeconds(1);
    screen.Tap("InCarButton");
    Input().Press(Key::W);
    float highest = 0;
    for (int i = 0; i < 300; ++i) {
        screen.RunFrames(1);
        highest = std::max(highest, truck.Position().y);
    }
    EXPECT_GT(highest, 2);
}

TEST(Tornado, ThePlayerSteersItOnAFloorThatIsNotOfTheMap) {
    PlayScreen screen;
    const Vector3 start = screen.player.transform.Position() + Vector3(0, 0, 20);
    GameObject& floor = GameObject::Create("Floor");
    floor.SetLayer(Layer::GravyGunObject);
    floor.GetTransform().SetPosition(start);
    floor.AddComponent<BoxCollider>().SetSize({30, 2, 30});
    GameObject& tornado = TestTrack::Spawn(GameObjectType::TornadoVehicle, start + Vector3(0, 1.1f, -10));
    screen.RunRealSeconds(0.5);
    ViewController::Instance()->ActivateCar(*tornado.GetComponentInChildren<IVehicle>());
    const float from = tornado.GetTransform().Position().z;
    Input().Press(Key::W);
    screen.RunRealSeconds(2);
    EXPECT_GT(tornado.GetTransform().Position().z, from + 8);
}

TEST(Tornado, StaysWhereItIsParkedOnASlope) {
    TestTrack track;
    track.AddBox({}, {40, 1, 40}).GetTransform().SetRotation(Quaternion::Euler(0, 0, 10));
    GameObject& tornado = TestTrack::Spawn(GameObjectType::TornadoVehicle, {0, 0.7f, 0});
    track.RunSeconds(0.5);
    tornado.GetComponent<Body>()->SetKinematic(false);  // as in a room, or after the gravity gun has held it
    track.RunSeconds(0.5);
    const Vector3 parked = tornado.GetTransform().Position();
    track.RunSeconds(4);
    EXPECT_LT(Vector3::Distance(tornado.GetTransform().Position(), parked), 0.1f);
}

TEST(Tornado, StandsOnTheFloorOnWhichItIsPlaced) {
    TestTrack track;
    track.AddBox({0, 1.9f, 0}, {20, 0.2f, 20}).SetLayer(Layer::GravyGunObject);  // the upper floor of a house
    const Transform& place = TestTrack::Spawn(GameObjectType::TornadoVehicle, {0, 2.1f, 0}).GetTransform();
    track.RunSeconds(1);
    EXPECT_NEAR(place.Position().y, 2, 0.05f);
}

}  // namespace
}  // namespace game
