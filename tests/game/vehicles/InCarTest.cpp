#include "actors/CombatActorBase.h"
#include "actors/EvilVehicleBrain.h"
#include "actors/SeenBounds.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/anim/Animator.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/MovingFloor.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Painter.h"
#include "game/actors/ActorWorld.h"
#include "game/player/PlayScreen.h"
#include "game/vehicles/TestTrack.h"
#include "online/building/BuildingPart.h"
#include "online/session/NetCore.h"
#include "player/CharacterHealth.h"
#include "player/InCarButton.h"
#include "player/MainUIManager.h"
#include "player/PlayerMobileInput.h"
#include "player/RespawnButton.h"
#include "player/UserInputManager.h"
#include "player/ViewController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/CarsHolder.h"
#include "vehicles/GameController.h"
#include "vehicles/VehiclePassengerActivator.h"
#include "vehicles/ai/RaceAIControl.h"

namespace game {
namespace {

void PressKey(PlayScreen& screen, Key key, double seconds = 0.05) {
    Input().Press(key);
    screen.RunRealSeconds(seconds);
    Input().Release(key);
    screen.RunFrames(2);
}

TEST(InCar, MonstersStopAtTheCarInWhichThePlayerSits) {
    for (const GameObjectType kind : {GameObjectType::GToilet, GameObjectType::Obunga}) {
        SCOPED_TRACE(NameOf(kind));
        PlayScreen screen;
        const Vector3 place = screen.player.transform.Position() + Vector3(0, 0.2f, 6);
        const GameObject& car = TestTrack::Spawn(GameObjectType::WhiteCar, place);
        screen.RunSeconds(1);
        Navigation().BuildNow();
        ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
        auto& monster = *TestTrack::Spawn(kind, place + Vector3(0, 0, 9)).GetComponent<CombatActorBase>();
        monster.Activate();
        screen.RunSeconds(8);
        const float between = Vector3::Distance(monster.transform.Position(), car.GetTransform().Position());
        EXPECT_LT(between, 4);
        EXPECT_GT(between, 2) << "it is in the car";
        EXPECT_LT(Vector3::Distance(car.GetTransform().Position(), place), 3) << "it pushes the car away";
    }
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
    // Other controls leave free the part of the screen that the steering wheel needs.
    for (const char* control : {"SpawnPanelButton", "FreeCamButton"}) EXPECT_FALSE(FindTapPoint(control));
    EXPECT_FALSE(
        MainUIManager::Instance()->mainPlayScreen->GetTransform().Find("WeaponPanel")->gameObject.ActiveSelf());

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
    EXPECT_GT(Vector3::Dot(screen.player.Eyes()->transform.Forward(), car.Forward()), 0.9f) << "he looks where it does";
    EXPECT_TRUE(FindTapPoint("SpawnPanelButton"));
    EXPECT_FALSE(Trundor::GameController::Instance()->Player1);
}

TEST(InCar, BetweenTwoCarsThePlayerGetsIntoTheOneThatHeFaces) {
    PlayScreen screen;
    const Vector3 place = screen.player.transform.Position();
    std::vector<Trundor::CarController*> cars;
    for (const float aside : {-1.8f, 1.8f})
        cars.push_back(TestTrack::Spawn(GameObjectType::WhiteCar, place + Vector3(aside, 0.2f, 0))
                           .GetComponent<Trundor::CarController>());
    for (const int side : {0, 1}) {
        screen.player.MoveTo(place);
        screen.player.TurnTo(side == 0 ? -90 : 90);
        screen.RunRealSeconds(0.5);
        screen.Tap("InCarButton");
        EXPECT_EQ(ViewController::Instance()->activeCarController, cars[side]);
        screen.Tap("VehicleExitButton");
    }
    // Nobody can get into a car that has turned evil.
    screen.player.MoveTo(place);
    screen.player.TurnTo(-90);
    screen.RunRealSeconds(0.5);
    cars[0]->GetComponent<EvilVehicleBrain>()->MakeEvil();
    screen.RunRealSeconds(0.1);
    screen.Tap("InCarButton");
    EXPECT_EQ(ViewController::Instance()->activeCarController, cars[1]);
}

TEST(InCar, TheDriverLooksRoundWithTheMouseAndThroughNoWall) {
    PlayScreen screen;
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    const Vector3 place = screen.player.transform.Position() + Vector3(0, 0.2f, 40);
    const Transform& car = TestTrack::Spawn(GameObjectType::WhiteCar, place).GetTransform();
    ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
    screen.RunRealSeconds(1.5);
    const Transform& eyes = ViewController::Instance()->currentCamera->transform;
    const auto aside = [&] { return Vector3::Angle(eyes.Forward().WithY(0), car.Forward().WithY(0)); };
    for (int i = 0; i < 20; ++i) {
        Input().MoveMouse({18, 0});
        screen.RunFrames(1);
    }
    screen.RunRealSeconds(3);
    EXPECT_GT(aside(), 60) << "he has turned his head";
    Input().Press(Key::W);
    screen.RunRealSeconds(4);
    EXPECT_LT(aside(), 5) << "now he watches the road";
    Input().Release(Key::W);
    Input().Press(Key::Space);
    screen.RunRealSeconds(4);
    const float wall = car.Position().z - 5;
    GameObject& ofMap = screen.AddWall({car.Position().x, 2, wall}, {20, 6, 0.2f});
    screen.RunRealSeconds(0.5);
    const Vector3 view = eyes.Position();
    EXPECT_GT(view.z, wall);
    for (int i = 0; i < 10; ++i) {
        screen.RunFrames(1, 1.0 / 144);
        EXPECT_LT(Vector3::Distance(eyes.Position(), view), 0.05f) << "the view shakes";
    }

    Destroy(ofMap);
    screen.RunRealSeconds(0.5);
    EXPECT_LT(eyes.Position().z, wall);
    TestTrack::Spawn(GameObjectType::BaseWall, {car.Position().x, 0, wall});
    screen.RunRealSeconds(0.5);
    EXPECT_GT(eyes.Position().z, wall) << "players have built it";
}

TEST(InCar, TheViewOfARiderStandsStillAfterAnotherWasChosenAlsoWithUnevenFrames) {
    PlayScreen screen;
    const Vector3 place = screen.player.transform.Position() + Vector3(0, 0.1f, 40);
    GameObject& titan = TestTrack::Spawn(GameObjectType::TitanCameraMan, place);
    screen.RunRealSeconds(0.5);
    ViewController::Instance()->ActivateCar(*titan.GetComponentInChildren<IVehicle>(true));
    screen.RunRealSeconds(0.5);
    PressKey(screen, Key::C);
    screen.RunRealSeconds(4);
    const Transform& eyes = ViewController::Instance()->currentCamera->transform;
    const Vector3 before = eyes.Position();
    for (const int framesPerSecond : {60, 30, 60, 144, 60}) {
        screen.RunFrames(1, 1.0 / framesPerSecond);
        EXPECT_LT(Vector3::Distance(eyes.Position(), before), 0.01f) << framesPerSecond;
    }
}

// A computer driver keeps the wheel when the player gets into his car.
TEST(InCar, WhoRidesWithAComputerDriverSeesWhereTheyGoAndLooksRound) {
    PlayScreen screen;
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    const Vector3 place = screen.player.transform.Position() + Vector3(0, 0.2f, 40);
    GameObject::Create("Path").AddComponent<Trundor::AIPath>([&](Trundor::AIPath& path) {
        path.LoopedPath = true;
        for (const Vector3 corner : {Vector3(0, 0, 0), Vector3(0, 0, 30), Vector3(30, 0, 30), Vector3(30, 0, 0)}) {
            Transform& mark = GameObject::Create("Point", &path.transform).GetTransform();
            mark.SetPosition(place + corner);
            path.Waypoints.push_back({Ref<Transform>(mark), 0, 0, 8});
        }
        path.AIConfigAsset = std::make_shared<Trundor::GameBalance::BaseAIConfigAsset>();
    });
    const Transform& car = TestTrack::Spawn(GameObjectType::WhiteCar, place).GetTransform();
    car.gameObject.AddComponent<Trundor::RaceAIControl>();
    screen.RunFrames(2);
    ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
    screen.RunRealSeconds(1.5);
    const Transform& eyes = ViewController::Instance()->currentCamera->transform;
    const auto aside = [&] { return Vector3::Angle(eyes.Forward().WithY(0), car.Forward().WithY(0)); };
    const Vector3 start = car.Forward();
    ASSERT_TRUE(screen.RunUntil([&] { return Vector3::Angle(car.Forward(), start) > 80; }, 20));
    EXPECT_LT(aside(), 45) << "the view turns with the car";
    const Vector3 before = eyes.Forward();
    for (int i = 0; i < 20; ++i) {
        Input().MoveMouse({18, 0});
        screen.RunFrames(1);
    }
    EXPECT_GT(Vector3::Angle(eyes.Forward(), before), 40) << "he has turned his head";

    const GameObject& driver = *car.GetComponent<IVehicle>()->Seats->_seats.front().View;
    const auto headSize = [&] { return driver.GetComponent<Animator>()->GetBone(HumanBone::Head)->LocalScale().x; };
    for (int i = 0; i < 2; ++i) PressKey(screen, Key::C);
    screen.RunRealSeconds(0.5);
    EXPECT_LT(headSize(), 0.1f) << "he looks out of the driver's eyes";
    ViewController::Instance()->ActivateCharacter(true);
    screen.RunRealSeconds(3);
    const Vector3 left = car.Position();
    screen.RunRealSeconds(2);
    EXPECT_GT(Vector3::Distance(car.Position(), left), 5) << "the computer drives on";
    EXPECT_TRUE(driver.ActiveSelf());
    EXPECT_EQ(headSize(), 1);
}

TEST(InCar, APassengerLooksRoundWithTheMouseEquallyFarInEachWindow) {
    for (const auto& [type, window] : {std::pair(GameObjectType::WhiteCar, Vector2(1280, 720)),
                                       {GameObjectType::VehicleHellicopter, {1280, 720}},
                                       {GameObjectType::VehicleHellicopter, {3840, 2160}}}) {
        SCOPED_TRACE(std::string(NameOf(type)) + " " + std::to_string(window.x));
        PlayScreen screen;
        ScreenPainter().size = window;
        Input().SetScreenSize(window);
        Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
        const Vector3 place = screen.player.transform.Position() + Vector3(0, 0.2f, 40);
        GameObject& object = TestTrack::Spawn(type, place);
        auto& vehicle = *object.GetComponent<IVehicle>();
        vehicle.Seats->_seats.front().Type = TarnwickOnline::SeatType::Passenger;
        using TarnwickOnline::NetCore;
        NetCore::ChangeGameType(NetCore::GameStatusType::Online);  // alone, the player always drives
        ViewController::Instance()->ActivateCar(vehicle);
        screen.RunRealSeconds(1.5);
        for (int i = 0; i < 20; ++i) {
            Input().MoveMouse({10, 0});
            screen.RunFrames(1);
        }
        screen.RunRealSeconds(3);
        const Transform& eyes = ViewController::Instance()->currentCamera->transform;
        EXPECT_EQ(&eyes, &vehicle.PassengerActivator->MyCamera->transform);
        EXPECT_NEAR(Vector3::Angle(eyes.Forward().WithY(0), object.GetTransform().Forward().WithY(0)), 50, 10);
        NetCore::ChangeGameType(NetCore::GameStatusType::Offline);
    }
}

TEST(InCar, APassengerWhoGetsInAgainLooksAheadAtFirst) {
    PlayScreen screen(DeviceKind::Phone);
    GameObject& object =
        TestTrack::Spawn(GameObjectType::WhiteCar, screen.player.transform.Position() + Vector3(0, 0.2f, 40));
    auto& car = *object.GetComponent<IVehicle>();
    car.Seats->_seats.front().Type = TarnwickOnline::SeatType::Passenger;
    using TarnwickOnline::NetCore;
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);  // alone, the player always drives
    for (const Vector2 thumb : {Vector2(700, 400), Vector2(1200, 400)}) {
        Input().TouchDown(1, thumb);
        screen.RunFrames(2);
        ViewController::Instance()->ActivateCar(car);
        screen.RunRealSeconds(0.5);
        Input().TouchMove(1, thumb + Vector2(1, 0));
        screen.RunRealSeconds(0.5);
        const Transform& eyes = ViewController::Instance()->currentCamera->transform;
        EXPECT_LT(Vector3::Angle(eyes.Forward().WithY(0), object.GetTransform().Forward().WithY(0)), 5);
        screen.Lift(1);
        Input().TouchDown(1, thumb);  // looks round while getting out
        screen.RunFrames(2);
        ViewController::Instance()->ActivateCharacter(false);
        screen.Lift(1);
    }
    NetCore::ChangeGameType(NetCore::GameStatusType::Offline);
}

TEST(InCar, AThumbTurnsTheWheelOnTheScreen) {
    PlayScreen screen(DeviceKind::Phone);
    GameObject& object =
        TestTrack::Spawn(GameObjectType::WhiteCar, screen.player.transform.Position() + Vector3(0, 0.2f, 20));
    screen.RunRealSeconds(0.5);
    ViewController::Instance()->ActivateCar(*object.GetComponent<IVehicle>());
    screen.RunRealSeconds(0.5);
    EXPECT_TRUE(FindTapPoint("SteerLeftButton"));
    screen.Tap("SteeringButton");
    screen.RunRealSeconds(0.2);
    const auto middle = FindTapPoint("Rim");
    ASSERT_TRUE(middle);
    Input().TouchDown(3, *middle + Vector2(0, 60));
    screen.RunFrames(2);
    for (const Vector2 way : {Vector2(42, 42), Vector2(60, 0)}) {  // to the right
        Input().TouchMove(3, *middle + way);
        screen.RunFrames(2);
    }
    screen.Press(4, "Rim");
    screen.Lift(4);  // the first one stays
    screen.RunRealSeconds(0.3);
    EXPECT_NEAR(object.GetComponent<Trundor::CarController>()->CarControl->Horizontal, 0.5f, 0.1f);
    Input().TouchUp(3);
    screen.RunRealSeconds(1);
    EXPECT_NEAR(object.GetComponent<Trundor::CarController>()->CarControl->Horizontal, 0, 0.05f);

    // The next thing that the player rides doesn't hear of a wheel that was still turned when he got out.
    Input().TouchDown(3, *middle + Vector2(0, 60));
    screen.RunFrames(2);
    Input().TouchMove(3, *middle + Vector2(42, 42));
    screen.RunFrames(2);
    EXPECT_NE(UserInputManager::Instance()->GetControlledMoveInput(), Vector2::Zero);
    screen.Tap("VehicleExitButton");
    EXPECT_EQ(UserInputManager::Instance()->GetControlledMoveInput(), Vector2::Zero);
    Input().TouchUp(3);
    ViewController::Instance()->ActivateCar(*object.GetComponent<IVehicle>());
    screen.RunRealSeconds(0.5);

    screen.Tap("SteeringButton");
    screen.RunRealSeconds(0.2);
    EXPECT_TRUE(FindTapPoint("SteerLeftButton")) << "nothing here measures how it is tilted";

    for (const int finger : {3, 4}) screen.Press(finger, "GasButton");
    screen.Lift(4);
    screen.RunFrames(2);
    EXPECT_GT(object.GetComponent<Trundor::CarController>()->CarControl->Acceleration, 0.9f) << "the first one stays";
    screen.Lift(3);
    EXPECT_EQ(object.GetComponent<Trundor::CarController>()->CarControl->Acceleration, 0);
}

TEST(InCar, TheViewTurnsWithTheCarWhileAThumbRestsOnAPedal) {
    PlayScreen screen(DeviceKind::Phone);
    const Transform& car =
        TestTrack::Spawn(GameObjectType::WhiteCar, screen.player.transform.Position() + Vector3(0, 0.2f, 20))
            .GetTransform();
    screen.RunRealSeconds(0.5);
    ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
    screen.RunRealSeconds(0.5);
    const auto turnedAside = [&] {
        return Vector3::Angle(ViewController::Instance()->currentCamera->transform.Forward().WithY(0),
                              car.Forward().WithY(0));
    };
    const Vector2 pedal = FindTapPoint("GasButton").value();
    Input().TouchDown(1, pedal);
    screen.RunRealSeconds(1);
    Input().TouchMove(1, pedal + Vector2(6, 6));
    screen.Press(2, "SteerLeftButton");
    screen.RunRealSeconds(3);
    EXPECT_GT(Vector3::Angle(car.Forward(), Vector3::Forward), 90);
    EXPECT_LT(turnedAside(), 30);
    screen.Lift(2);
    screen.RunRealSeconds(1);
    Input().TouchMove(1, pedal + Vector2(-200, 0));
    screen.RunRealSeconds(0.5);
    EXPECT_GT(turnedAside(), 30) << "a drag turns the view, wherever it begins";
    Input().TouchUp(1);
    screen.RunRealSeconds(2);
    EXPECT_LT(turnedAside(), 1);
    const Vector2 free = Input().ScreenSize() * Vector2(0.7f, 0.5f);
    Input().TouchDown(1, free);
    screen.RunFrames(2);
    Input().TouchMove(1, free + Vector2(10, 0));
    screen.RunRealSeconds(0.5);
    EXPECT_GT(turnedAside(), 2) << "beside the controls the least drag turns it";
}

TEST(InCar, ADeckThatStartsToMoveTakesTheDriverAlong) {
    PlayScreen screen;
    const Vector3 place = screen.player.transform.Position() + Vector3(0, 1, 30);
    GameObject& ferry = screen.AddWall(place, {8, 0.5f, 30});
    Body& deck = ferry.AddComponent<Body>();
    deck.SetKinematic(true);
    const Transform& car = TestTrack::Spawn(GameObjectType::WhiteCar, place + Vector3(0, 0.35f, 0)).GetTransform();
    screen.RunRealSeconds(1);
    ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
    screen.RunRealSeconds(1);
    for (int frame = 0; frame < 240; ++frame) {
        if (frame == 150) Input().Press(Key::R);  // puts the car upright
        deck.MoveTo(deck.Position() + Vector3::Forward * std::min(0.1f, 0.001f * float(frame)));
        screen.RunFrames(1);
    }
    EXPECT_GT(deck.Position().z, place.z + 15);
    EXPECT_NEAR(car.Position().z, deck.Position().z, 1);
}

TEST(InCar, ACarThatWasFrozenOrFloatsDrivesOff) {
    for (const bool floats : {false, true}) {
        SCOPED_TRACE(floats);
        PlayScreen screen;
        GameObject& car =
            TestTrack::Spawn(GameObjectType::WhiteCar, screen.player.transform.Position() + Vector3(0, 0.2f, 20));
        auto& thing = *car.GetComponent<InteractableGravyObject>();
        screen.RunRealSeconds(0.5);
        floats ? thing.ApplyLevitation({}) : thing.Freeze(true);
        screen.RunRealSeconds(1);
        ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
        screen.RunRealSeconds(1);
        const Vector3 start = car.GetTransform().Position();
        PressKey(screen, Key::W, 3);
        EXPECT_GT(Vector3::Distance(start, car.GetTransform().Position()), 8);
    }
}

TEST(InCar, ACarLeftOnASlopeStaysThereUntilItIsRammed) {
    PlayScreen screen;
    GameObject& hill = GameObject::Create("Hill");
    const Quaternion slope = Quaternion::Euler(8, 0, 0);
    hill.GetTransform().SetPose({300, 0, 300}, slope);
    hill.AddComponent<BoxCollider>().SetSize({40, 1, 200});
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar, Vector3(300, 0, 300) + slope * Vector3(0, 0.6f, 0));
    object.GetTransform().SetRotation(slope);
    const Transform& car = object.GetTransform();
    ViewController& view = *ViewController::Instance();
    view.ActivateCar(*object.GetComponent<IVehicle>());
    screen.RunRealSeconds(0.5);
    Input().Press(Key::Space);
    screen.RunRealSeconds(2);
    Input().Release(Key::Space);
    view.ActivateCharacter(true);
    const Vector3 left = car.Position();
    screen.RunRealSeconds(8);
    EXPECT_LT(Vector3::Distance(car.Position(), left), 0.3f);
    object.GetComponent<Body>()->SetVelocity(slope * Vector3(0, 0, 6));
    screen.RunRealSeconds(4);
    EXPECT_GT(Vector3::Distance(car.Position(), left), 3);
}

TEST(InCar, ThePlayerGetsOutInANarrowGarageAndNotBehindItsWall) {
    for (const GameObjectType type : {GameObjectType::WhiteCar, GameObjectType::GolfCart}) {
        SCOPED_TRACE(NameOf(type));
        PlayScreen screen;
        const Vector3 place = screen.player.transform.Position() + Vector3(0, 0.1f, 20);
        GameObject& object = TestTrack::Spawn(type, place);
        Bounds bounds(place, {});
        for (const Collider* solid : object.GetComponentsInChildren<Collider>())
            if (!solid->IsTrigger()) bounds.Encapsulate(solid->GetBounds());
        const float wall = bounds.extents.x + 1;
        for (const float side : {-wall, wall}) screen.AddWall(place + Vector3(side, 1, 0), {0.2f, 4, 20});
        Navigation().BuildNow();
        screen.RunRealSeconds(1);
        ViewController::Instance()->ActivateCar(*object.GetComponent<IVehicle>());
        screen.RunRealSeconds(1);
        ViewController::Instance()->ActivateCharacter(true);
        screen.RunRealSeconds(0.5);
        EXPECT_LT(std::abs(screen.player.transform.Position().x - place.x), wall);
    }
}

TEST(InCar, ThePlayerGetsIntoEveryVehicleDrivesItAndGetsOutOntoHisFeet) {
    PlayScreen screen;
    Vector3 place(0, 0, 300);
    for (const char* archetype : {"vehicle", "craft"})
        for (const auto& [type, handling] : TestTrack::FindAll(archetype)) {
            SCOPED_TRACE(NameOf(type));
            place.x += 150;
            GameObject& ground = GameObject::Create("Ground");
            ground.GetTransform().SetPosition(place + Vector3(0, -0.5f, 0));
            ground.AddComponent<BoxCollider>().SetSize({140, 1, 400});
            GameObject& object = TestTrack::Spawn(type, place + Vector3::Up * 0.1f);
            screen.RunRealSeconds(0.3);
            Bounds bounds(place, {});
            for (const Collider* solid : object.GetComponentsInChildren<Collider>())
                if (!solid->IsTrigger()) bounds.Encapsulate(solid->GetBounds());
            screen.player.MoveTo({place.x, 0.1f, bounds.Min().z - 0.7f});
            screen.RunRealSeconds(0.3);
            screen.Tap("InCarButton");
            ASSERT_TRUE(ViewController::Instance()->IsLocalVehicleViewActive());
            if (handling.kind == "craft") screen.RunRealSeconds(1.1);
            Input().Press(Key::W);
            screen.RunRealSeconds(1.5);
            Input().Release(Key::W);
            EXPECT_GT(object.GetTransform().Position().z, place.z + 1);
            screen.RunRealSeconds(1);
            screen.Tap("VehicleExitButton");
            const Vector3 beside = screen.player.transform.Position() - object.GetTransform().Position();
            // A player who steers from afar is where he was before.
            if (type != GameObjectType::CarKamikadze) {
                EXPECT_LT(beside.WithY(0).Length(), 10);
            }
            screen.RunRealSeconds(1.5);
            EXPECT_TRUE(screen.player.gameObject.ActiveInHierarchy());
            EXPECT_FALSE(CharacterHealth::Instance()->died);
            EXPECT_LT(std::abs(screen.player.transform.Position().y), 1.2f);
            Destroy(object);
            screen.RunFrames(2);
        }
}

// The wall stands half a metre from the vehicle, on either side, also on a slope.
TEST(InCar, NobodyGetsOutIntoAWallOrBehindIt) {
    for (const GameObjectType type : {GameObjectType::WhiteCar, GameObjectType::T72, GameObjectType::Plane})
        for (const float side : {-1.0f, 1.0f})
            for (const float slope : {-12.0f, 0.0f, 12.0f}) {
                SCOPED_TRACE(std::string(NameOf(type)) + ", " + std::to_string(side) + ", " + std::to_string(slope));
                ActorWorld world;
                const Quaternion turn = Quaternion::Euler(0, 0, slope);
                world.AddBox({0, 0, 0}, {70, 1, 70}).GetTransform().SetRotation(turn);
                GameObject& car = TestTrack::Spawn(type, turn * Vector3(0, 0.6f, 0));
                car.GetTransform().SetRotation(turn);
                const float width = SeenBounds(car, car.GetTransform()).extents.x;
                GameObject& wall = world.AddBox(turn * Vector3(side * (width + 0.6f), 2, 0), {0.2f, 5, 30});
                wall.GetTransform().SetRotation(turn);
                if (slope == 0) wall.SetLayer(Layer::GravyGunObject);  // players have built it
                Navigation().BuildNow();
                car.GetComponent<IVehicle>()->playerIn = true;
                world.RunSeconds(1.5);
                const Vector3 exit = car.GetComponentInChildren<CarEnterTrigger>()->ExitPosition->Position();
                const auto place = Navigation().Nearest(exit, 10);
                ASSERT_TRUE(place);
                EXPECT_LT(wall.GetTransform().InverseTransformPoint(*place).x * side, 0);
            }
}

// The ways of walkers lead along the ground below the deck.
TEST(InCar, ThePlayerGetsOutAndComesBackToLifeOnBuiltFloorsAndOnTrains) {
    for (const GameObjectType type : {GameObjectType::WhiteCar, GameObjectType::Quadcopter})
        for (const float high : {1.0f, 2.0f, 3.0f}) {
            SCOPED_TRACE(std::string(NameOf(type)) + ", " + std::to_string(high));
            PlayScreen screen;
            Navigation().BuildNow();
            const Vector3 place = screen.player.transform.Position() + Vector3(0, high, 30);
            GameObject& deck = screen.AddWall(place - Vector3::Up * 0.1f, {20, 0.2f, 20});
            if (high == 1)
                deck.SetLayer(Layer::GravyGunObject);
            else if (high == 2)
                deck.AddComponent<MovingFloor>();  // as on the train
            else
                deck.AddComponent<BrevaltCOnline::BuildingPart>();  // as in rooms
            auto& vehicle = *TestTrack::Spawn(type, place + Vector3::Up * 0.1f).GetComponent<IVehicle>();
            screen.RunSeconds(1);
            ViewController::Instance()->ActivateCar(vehicle);
            screen.RunSeconds(0.2);
            ViewController::Instance()->ActivateCharacter(true);
            screen.RunSeconds(1);
            EXPECT_NEAR(screen.player.transform.Position().y, place.y, 0.1f);

            CharacterHealth::Instance()->TakeDamage(1000);
            screen.RunSeconds(2);
            const auto buttons = FindComponents<RespawnButton>(true);
            (*std::ranges::find(buttons, true, &RespawnButton::withBazooka))->Click();
            screen.RunSeconds(1);
            EXPECT_NEAR(screen.player.transform.Position().y, place.y, 0.1f);
        }
}

TEST(InCar, NobodyGetsOutOfAnAircraftOntoTheFurnitureBesideIt) {
    for (const GameObjectType type : {GameObjectType::Plane, GameObjectType::Quadcopter}) {
        SCOPED_TRACE(std::string(NameOf(type)));
        PlayScreen screen;
        Navigation().BuildNow();
        const Vector3 place = screen.player.transform.Position() + Vector3(0, 0.1f, 30);
        auto& craft = *TestTrack::Spawn(type, place).GetComponent<IVehicle>();
        screen.RunSeconds(1);
        const auto* door = craft.TargetTransform().GetComponentInChildren<CarEnterTrigger>();
        const Vector3 middle = door->transform.Position(), way = door->ExitPosition->Position() - middle;
        for (const Vector3 exit : {middle + way, middle - way})  // on both sides, as players get out on the free one
            TestTrack::Spawn(GameObjectType::Fridge, exit.WithY(place.y));
        screen.RunSeconds(4);  // until walkers know the fridge
        ViewController::Instance()->ActivateCar(craft);
        screen.RunSeconds(1);  // the craft lifts off by itself
        ViewController::Instance()->ActivateCharacter(true);
        screen.RunSeconds(0.5);
        EXPECT_NEAR(screen.player.transform.Position().y, place.y, 0.3f);
    }
}

TEST(InCar, ANumberedVehicleOffersItselfWhileThePlayerStandsInItsZone) {
    PlayScreen screen;
    FindComponent<PlayerMobileInput>(true)->SetEnabled(true);
    GameObject& object = GameObject::Create("Holder");
    object.GetTransform().SetPosition(screen.player.transform.Position() + Vector3(0, 0, 4));
    auto& zone = object.AddComponent<BoxCollider>();
    zone.SetTrigger(true);
    zone.SetSize({4, 3, 4});
    object.AddComponent<CarsHolder>().index = 4;
    const InCarButton& button = *MainUIManager::Instance()->inCarButton;
    screen.RunRealSeconds(0.2);
    EXPECT_FALSE(button.gameObject.ActiveSelf());
    PressKey(screen, Key::W, 1);
    EXPECT_TRUE(button.gameObject.ActiveSelf());
    EXPECT_EQ(button.currentIndex, 4);
    PressKey(screen, Key::S, 1.3);
    EXPECT_FALSE(button.gameObject.ActiveSelf());
}

static MeshRef WithoutGlass(const Mesh& looks) {
    auto mesh = std::make_shared<Mesh>(looks);
    mesh->partStarts.clear();
    mesh->triangles.clear();
    for (size_t i = 0; i + 2 < looks.triangles.size(); i += 3)
        if (Color(looks.colors[looks.triangles[i]]).a == 1)
            mesh->triangles.insert(mesh->triangles.end(), &looks.triangles[i], &looks.triangles[i] + 3);
    return mesh;
}

TEST(InCar, TheDriverSeesTheRoadAndNotTheRoof) {
    int closed = 0;
    for (const auto& [type, handling] : TestTrack::FindAll("vehicle")) {
        // The driver of a monowheel sits inside the wheel, and sees its rim in front of him.
        if (type == GameObjectType::Monowheel) continue;
        SCOPED_TRACE(NameOf(type));
        TestTrack track;
        GameObject& object = TestTrack::Spawn(type);
        const auto* looks = object.GetComponent<MeshRenderer>();
        const Ref<Transform> eyes = object.GetComponent<Trundor::CarController>()->FirstPersonCameraPos;
        if (!eyes || !looks || !object.GetTransform().Find("SteeringWheel")) continue;
        GameObject& shell = GameObject::Create("Shell");
        shell.SetLayer(Layer::Garbage);
        shell.GetTransform().SetPose(object.GetTransform().Position(), object.GetTransform().Rotation());
        shell.AddComponent<MeshCollider>().SetMesh(WithoutGlass(*looks->mesh));
        // Looks from the middle of the driver's view up to its edge.
        int roof = 0;
        for (int degrees = 1; degrees <= 30; ++degrees) {
            const Vector3 way = eyes->Rotation() * Quaternion::Euler(-float(degrees), 0, 0) * Vector3::Forward;
            roof += bool(Physics().Raycast({eyes->Position(), way}, 4, Layer::Mask(Layer::Garbage)));
        }
        EXPECT_LE(roof, 12) << "degrees of 60";
        closed += roof > 0;
    }
    EXPECT_GT(closed, 3);
}

}  // namespace
}  // namespace game
