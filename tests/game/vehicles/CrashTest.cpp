#include <gtest/gtest.h>

#include "catalogue/InteractableGravyObject.h"
#include "engine/audio/AudioSource.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "game/catalogue/BuilderScene.h"
#include "game/vehicles/TestTrack.h"
#include "vehicles/CarExplosion.h"
#include "vehicles/damage/DetachableObject.h"
#include "vehicles/damage/GlassDO.h"
#include "vehicles/damage/VehicleDamageController.h"
#include "vehicles/effects/CarSFX.h"
#include "vehicles/effects/CarVFX.h"
#include "vehicles/effects/LightObject.h"
#include "vehicles/kit/Wheel.h"
#include "world/MapBuilder.h"

namespace game {
namespace {

Trundor::CarController& DriveIntoWall(TestTrack& track, GameObject& object, int times) {
    auto& car = *object.GetComponent<Trundor::CarController>();
    auto& driver = TestTrack::GetIn(car);
    track.AddBox({0, 2, 60}, {20, 4, 2});
    for (int i = 0; i < times; ++i) {
        object.GetTransform().SetPose({0, 0.1f, 0}, {});
        driver.Acceleration = 1;
        track.RunSeconds(0.2);
        car.RB->SetVelocity({0, 0, 24});
        track.RunSeconds(3.5);
    }
    driver.Acceleration = 0;
    return car;
}

TEST(Crash, TheFrontIsDentedLampsPanesAndEngineBreakAndOthersOfTheTypeStayWhole) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar);
    GameObject& other = TestTrack::Spawn(GameObjectType::WhiteCar, {12, 0.1f, 0});
    const auto* looks = object.GetComponent<MeshRenderer>();
    const MeshRef whole = looks->mesh;
    Trundor::CarController& car = DriveIntoWall(track, object, 1);
    ASSERT_EQ(looks->mesh->vertices.size(), whole->vertices.size());
    float deepest = 0, deepestBehind = 0;
    for (size_t i = 0; i < whole->vertices.size(); ++i) {
        const float dent = Vector3::Distance(whole->vertices[i], looks->mesh->vertices[i]);
        float& part = whole->vertices[i].z > 0 ? deepest : deepestBehind;
        part = std::max(part, dent);
    }
    EXPECT_GT(deepest, 0.05f);
    EXPECT_LT(deepest, 0.6f);
    EXPECT_LT(deepestBehind, 0.02f);
    EXPECT_EQ(other.GetComponent<MeshRenderer>()->mesh, whole);

    EXPECT_LT(car.EngineHealth(), 1);
    EXPECT_GT(car.EngineHealth(), 0.4f) << "it still drives";
    int broken = 0;
    for (const auto* lamp : object.GetComponentsInChildren<Trundor::LightObject>()) broken += lamp->IsDead();
    EXPECT_GE(broken, 1);
}

// Drives head-on into a wall at 65 km/h, twice. Returns what each crash costs the engine.
std::pair<float, float> CrashTwice(TestTrack& track, Vector3 place, float heading) {
    const Quaternion turn = Quaternion::Euler(0, heading, 0);
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar, place);
    auto& car = *object.GetComponent<Trundor::CarController>();
    TestTrack::GetIn(car);
    GameObject& wall = track.AddBox(place + turn * Vector3(0, 2, 12), {20, 4, 2});
    wall.GetTransform().SetRotation(turn);
    float healths[3] = {1};
    for (int i = 0; i < 2; ++i) {
        object.GetTransform().SetPose(place, turn);
        track.RunSeconds(0.2);
        car.RB->SetVelocity(turn * Vector3(0, 0, 18));
        track.RunSeconds(2);
        healths[i + 1] = car.EngineHealth();
    }
    // Afterwards the car rolls on without touching anything.
    object.GetTransform().SetPose(place + turn * Vector3(0, 0.1f, -60), turn);
    track.RunSeconds(0.5);
    int touches = 0;
    car.CollisionStayAction.Add([&](auto&, auto&) { ++touches; });
    car.RB->SetVelocity(turn * Vector3(0, 0, 12));
    track.RunSeconds(2);
    EXPECT_EQ(touches, 0) << place.x << ", " << heading;
    return {healths[0] - healths[1], healths[1] - healths[2]};
}

TEST(Crash, CostsTheSameWhereverOnTheMapAndWhicheverWay) {
    TestTrack track;
    for (const Vector3 place : {Vector3(0, 0.1f, 0), Vector3(300, 0.1f, 0), Vector3(-300, 0.1f, 200),
                                Vector3(0, 0.1f, -500), Vector3(900, 0.1f, 900)})
        for (const float heading : {0.0f, 90.0f, 180.0f, 270.0f}) {
            const auto [first, second] = CrashTwice(track, place + Vector3(0, 0, heading / 2), heading);
            EXPECT_NEAR(first, 0.07f, 0.025f) << place.x << ", " << place.z << ", " << heading;
            EXPECT_NEAR(second, first, 0.025f) << place.x << ", " << place.z << ", " << heading;
        }
}

TEST(Crash, ABusIsDentedOnceByWhatStandsOnIt) {
    TestTrack track;
    GameObject& bus = TestTrack::Spawn(GameObjectType::Bus);
    track.RunSeconds(2);
    TestTrack::Spawn(GameObjectType::Bus, {0, 3.2f, 0}).GetTransform().SetRotation(Quaternion::Euler(0, 90, 0));
    int dents = 0;
    bus.GetComponentInChildren<Trundor::VehicleDamageController>()->OnDamageAction.Add([&](auto) { ++dents; });
    track.RunSeconds(8);
    EXPECT_GT(std::exchange(dents, 0), 0);
    auto& body = *bus.GetComponent<Body>();
    for (int i = 0; i < 3; ++i) {
        ASSERT_TRUE(body.IsSleeping());
        body.SetAngularVelocity({0, 0.02f, 0});
        track.RunSeconds(3);
    }
    EXPECT_EQ(dents, 0);
}

TEST(Crash, IntoAHouseCostsTheSameAlsoPastALamp) {
    for (const char* house : {"cottage", "corner-shop", "apartments"})
        for (const float yaw : {0.0f, 90.0f, 180.0f, 270.0f})
            for (const float lamp : {0.0f, 2.5f, 3.5f}) {  // metres between lamp and wall; 0: there is no lamp
                SCOPED_TRACE(house + (", " + std::to_string(int(yaw)) + ", lamp at ") + std::to_string(lamp));
                TestWorld world;
                SetUpCollisionLayers();
                MapData map;
                map.ground.size = 160;
                map.ground.cells = 10;
                MapData::Thing& built = map.things.emplace_back();
                built.house = house;
                built.at = {1.5f, 0};  // a wall, not a door, is in the way
                built.yaw = yaw;
                MapBuilder().Build(map);
                world.RunFrames(2);
                const RaycastHit wall = Physics().Raycast({{3, 0.7f, -60}, Vector3::Forward}, 100,
                                                          Layer::Mask(Layer::Default), Triggers::Ignore);
                ASSERT_TRUE(wall);
                GameObject& post = GameObject::Create("Lamp");
                post.GetTransform().SetPosition({4.1f, 1.5f, wall.point.z - lamp});
                post.AddComponent<BoxCollider>().SetSize({0.16f, 3, 0.16f});
                post.SetActive(lamp > 0);
                GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar, {3, 0.1f, wall.point.z - 14});
                auto& car = *object.GetComponent<Trundor::CarController>();
                TestTrack::GetIn(car).Acceleration = 1;
                world.RunSeconds(0.2);
                car.RB->SetVelocity({0, 0, 20});
                world.RunSeconds(4);
                EXPECT_NEAR(1 - car.EngineHealth(), 0.09f, 0.025f);
            }
}

TEST(Crash, LooseThingsOfAMapGiveWayButAreNotThrownUp) {
    for (const char* model : {"hydrant", "bin"}) {
        SCOPED_TRACE(model);
        TestWorld world;
        SetUpCollisionLayers();
        MapData map;
        map.ground.size = 160;
        map.ground.cells = 10;
        MapData::Thing& thing = map.things.emplace_back();
        thing.model = model;
        thing.at = {0, 8};
        thing.mass = 25;
        MapBuilder().Build(map);
        const Transform& struck = GameObject::Find(model)->GetTransform();
        const float lowest = struck.Position().y;
        GameObject& car = TestTrack::Spawn(GameObjectType::GolfCart);
        TestTrack::GetIn(*car.GetComponent<Trundor::CarController>()).Acceleration = 0.4f;
        float highest = lowest;
        for (int frame = 0; frame < 420; ++frame) {
            world.RunFrames(1);
            highest = std::max(highest, struck.Position().y);
        }
        EXPECT_GT(car.GetTransform().Position().z, 17) << "it holds up the car";
        EXPECT_LT(highest, lowest + 2);
    }
}

TEST(Crash, WhoRamsAThinWallStopsAtItAndBacksOff) {
    using enum GameObjectType;
    // A frozen wall is a part that a player has set up. Otherwise the wall belongs to the map.
    for (const bool isFrozen : {false, true})
        for (const auto type : {PoliceCar, Supercar, Motorbike})
            for (const float speed : {11.0f, 14.0f, 17.0f, 20.0f, 23.0f}) {
                SCOPED_TRACE(std::string(NameOf(type)) + " at " + std::to_string(speed) + (isFrozen ? ", frozen" : ""));
                TestTrack track;
                GameObject& wall = track.AddBox({0, 2, 14}, {20, 4, 0.14f});
                if (isFrozen) wall.AddComponent<Body>().SetKinematic(true);
                GameObject& object = TestTrack::Spawn(type);
                auto& car = *object.GetComponent<Trundor::CarController>();
                auto& driver = TestTrack::GetIn(car);
                track.RunSeconds(0.3);
                car.RB->SetVelocity({0, 0, speed});
                driver.Acceleration = 1;
                track.RunSeconds(3);
                const float there = object.GetTransform().Position().z;
                EXPECT_LT(there, 14);
                driver.Acceleration = 0;
                driver.BrakeReverse = 1;
                track.RunSeconds(4);
                EXPECT_LT(object.GetTransform().Position().z, there - 3);
            }
}

// Rams a doorway of this width, so many centimetres beside its middle, and then lets go of the pedal.
Trundor::CarController& RamDoorway(TestTrack& track, GameObjectType type, float width, float speed, int aside) {
    // The posts are frozen, like all that players build.
    for (const float side : {-1.0f, 1.0f})
        track.AddBox({side * (width / 2 + 0.7f), 1.5f, 14}, {1.4f, 3, 0.2f}).AddComponent<Body>().SetKinematic(true);
    auto& car = *TestTrack::Spawn(type, {float(aside) / 100, 0.1f, 0}).GetComponent<Trundor::CarController>();
    auto& driver = TestTrack::GetIn(car);
    track.RunSeconds(0.3);
    car.RB->SetVelocity({0, 0, speed});
    driver.Acceleration = 1;
    track.RunSeconds(3);
    driver.Acceleration = 0;
    track.RunSeconds(1);
    return car;
}

TEST(Crash, ACarThatRamsADoorwayStaysOnTheGround) {
    using enum GameObjectType;
    for (const auto type : {GolfCart, CarKamikadze, Roach})
        for (const float speed : {17.0f, 21.0f, 25.0f})
            for (const int aside : {-20, 0, 20}) {
                SCOPED_TRACE(testing::Message()
                             << NameOf(type) << " at " << speed << " m/s, " << aside << " cm beside the middle");
                TestTrack track;
                EXPECT_GT(RamDoorway(track, type, 1.2f, speed, aside).transform.Position().y, -0.1f);
            }
}

// The doorways are a little too narrow for the sides of the first car and for the front of the second one.
TEST(Crash, ACarThatIsStuckInADoorwayBacksOff) {
    using enum GameObjectType;
    for (const auto& [type, width] : {std::pair(Sportcar, 1.8f), std::pair(CarKamikadze, 1.4f)})
        for (const float speed : {9.0f, 15.0f, 21.0f})
            for (const int aside : {-10, 0, 10}) {
                SCOPED_TRACE(testing::Message()
                             << NameOf(type) << " at " << speed << " m/s, " << aside << " cm beside the middle");
                TestTrack track;
                auto& car = RamDoorway(track, type, width, speed, aside);
                const float there = car.transform.Position().z;
                TestTrack::GetIn(car).BrakeReverse = 1;
                track.RunSeconds(4);
                EXPECT_LT(car.transform.Position().z, there - 1.5f);
            }
}

TEST(Crash, ACarThatClipsAPostSlipsPastIt) {
    using enum GameObjectType;
    for (const auto type : {Cybertruck, CarKamikadze, PlatformTrack1})
        for (const float speed : {14.0f, 20.0f, 30.0f}) {
            SCOPED_TRACE(testing::Message() << NameOf(type) << " at " << speed << " m/s");
            TestTrack track;
            const Transform& place = TestTrack::Spawn(type).GetTransform();
            auto& car = *place.gameObject.GetComponent<Trundor::CarController>();
            auto& driver = TestTrack::GetIn(car);
            track.RunSeconds(0.6);
            float side = 0, front = 0;
            for (const Collider* part : place.gameObject.GetComponentsInChildren<Collider>()) {
                if (part->IsTrigger()) continue;
                side = std::max(side, part->GetBounds().Max().x);
                front = std::max(front, part->GetBounds().Max().z);
            }
            track.AddBox({side + 0.1f, 2, front + 4}, {0.3f, 4, 0.3f});  // 5 cm are in its way
            car.RB->SetVelocity({0, 0, speed});
            driver.Acceleration = 1;
            track.RunSeconds(3);
            EXPECT_GT(place.Position().z, 35);
        }
}

// Some always stop, as their nose dips right in front of a step.
TEST(Crash, MostCarsGetOverARowOfSteps) {
    int tried = 0, over = 0;
    for (const auto type : {GameObjectType::CarKamikadze, GameObjectType::Roach})
        for (const float first : {3.2f, 3.3f, 3.4f, 3.5f, 3.6f, 3.7f}) {
            TestTrack track;
            for (int i = 0; i < 6; ++i) {
                const float height = 0.3f * float(i + 1);
                track.AddBox({0, height / 2, first + 1.5f * float(i) + 25}, {20, height, 50});
            }
            const Transform& place = TestTrack::Spawn(type).GetTransform();
            auto& car = *place.gameObject.GetComponent<Trundor::CarController>();
            auto& driver = TestTrack::GetIn(car);
            track.RunSeconds(0.6);
            car.RB->SetVelocity({0, 0, 18});
            driver.Acceleration = 1;
            track.RunSeconds(2.5);
            ++tried;
            over += place.Position().y > 1.7f;
        }
    EXPECT_GT(over, tried / 2);
}

TEST(Crash, AVehicleThatTumblesDownNeverHangsInTheAir) {
    for (const float height : {2.0f, 5.0f, 12.0f})
        for (int x = 0; x < 360; x += 90)
            for (int z = 45; z < 360; z += 90) {
                SCOPED_TRACE(testing::Message() << "from " << height << " m, turned by " << x << " and " << z);
                TestTrack track;
                GameObject& cart = TestTrack::Spawn(GameObjectType::ShoppingCart);
                cart.GetComponent<InteractableGravyObject>()->waitKinematic = true;  // as after a throw
                cart.GetTransform().SetPose({0, height, 0}, Quaternion::Euler(float(x), 0, float(z)));
                track.RunSeconds(4);
                const Body& body = *cart.GetComponent<Body>();
                const Vector3 there = body.Position();
                track.RunSeconds(0.2);
                EXPECT_FALSE(body.Velocity().Length() > 1 && Vector3::Distance(body.Position(), there) < 0.01f);
            }
}

TEST(Crash, ACarThatWasLeftIsSilentOnceItStands) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::Supercar);
    auto& car = *object.GetComponent<Trundor::CarController>();
    auto& driver = TestTrack::GetIn(car);
    const auto sounds = [&] {
        int playing = 0;
        for (const auto* each : object.GetComponentsInChildren<AudioSource>()) playing += each->IsPlaying();
        return playing;
    };
    driver.Acceleration = 1;
    track.RunSeconds(6);
    const auto* turbo = object.GetComponentInChildren<Trundor::CarSFX>()->TurboSource.Get();
    EXPECT_TRUE(turbo->IsPlaying());
    EXPECT_GT(turbo->volume, 0.05f);
    car.CarControl = {};
    car.SetPlayerIn(false);
    EXPECT_TRUE(track.RunUntil([&] { return car.CurrentSpeed < 0.1f; }, 60));
    track.RunSeconds(3);
    for (int i = 0; i < 30; ++i) {
        track.RunSeconds(0.1);
        EXPECT_EQ(sounds(), 0);
    }
}

TEST(Crash, DoorsHangLooseAndFallOffInTheEnd) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar);
    std::vector<Ref<Trundor::DetachableObject>> doors;
    for (auto* door : object.GetComponentsInChildren<Trundor::DetachableObject>()) doors.emplace_back(door);
    ASSERT_EQ(doors.size(), 2u);
    const float mass = object.GetComponent<Body>()->Mass() / 2;
    Trundor::CarController& car = DriveIntoWall(track, object, 4);
    EXPECT_TRUE(std::ranges::any_of(doors, [](const auto& door) { return door->IsLoose; }));
    EXPECT_LT(car.RB->Mass(), mass);
    for (const auto& door : doors) {
        door->SetAsLoose();
        door->OnJointBreak(1);
    }
    track.RunSeconds(1.5);
    for (const auto& door : doors) {
        EXPECT_TRUE(door->IsDetached);
        EXPECT_FALSE(door->transform.IsChildOf(object.GetTransform()));
        EXPECT_LT(door->transform.Position().y, 0.8f);
    }
    car.CarControl->Acceleration = 1;
    car.ResetVehicle();
    car.transform.SetPosition({40, 1, 0});
    track.RunSeconds(5);
    EXPECT_GT(car.CurrentSpeed, 8) << "it drives without doors";
}

TEST(Crash, EachBlowStrikesSparks) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar);
    auto& car = *object.GetComponent<Trundor::CarController>();
    const auto& sparks = *object.GetComponentInChildren<Trundor::CarVFX>()->DefaultCollisionParticles;
    track.AddBox({0, 2, 6}, {20, 4, 2});
    for (int blow = 0; blow < 4; ++blow) {
        object.GetTransform().SetPose({0, 0.1f, 0}, {});
        car.RB->SetVelocity({0, 0, 12});
        bool flies = false;
        for (int i = 0; i < 30; ++i) {
            track.RunFrames(1);
            flies |= std::ranges::any_of(sparks.Particles(), [](const Particle& spark) { return spark.age < 0.02f; });
        }
        EXPECT_TRUE(flies) << blow;
    }
}

TEST(Crash, ACarThatRunsOverAMonsterStaysOnTheGroundAndDrivesOn) {
    using enum GameObjectType;
    for (const auto type : {AngryMunci, ZoochosisZebra, ZoochosisPenguin, AlphabetA})
        for (const auto by : {WhiteCar, CarTruck, Supercar}) {
            SCOPED_TRACE(std::string(NameOf(by)) + " over " + std::string(NameOf(type)));
            BuilderScene scene;
            auto& car = *scene.Put(by, {0, 0.1f, 20}).GetComponent<Trundor::CarController>();
            scene.Put(type, {0.1f, 0.1f, 42});
            TestTrack::GetIn(car).Acceleration = 0.4f;
            car.RB->SetVelocity({0, 0, 11});
            float highest = 0, slowest = INFINITY;
            for (int i = 0; i < 420; ++i) {
                scene.RunFrames(1);
                highest = std::max(highest, car.transform.Position().y);
                slowest = std::min(slowest, car.RB->Velocity().z);
            }
            EXPECT_LT(highest, 0.8f);
            EXPECT_GT(slowest, 5);
        }
}

TEST(Crash, PeopleAndAnimalsStrikeNoSparks) {
    for (const auto type : {GameObjectType::CameraMan, GameObjectType::ZoochosisPig}) {
        SCOPED_TRACE(NameOf(type));
        TestTrack track;
        GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar);
        TestTrack::Spawn(type, {0, 0.1f, 8});
        track.RunSeconds(1);
        auto& car = *object.GetComponent<Trundor::CarController>();
        int blows = 0;
        car.CollisionAction.Add(car, [&](const auto&...) { ++blows; });
        TestTrack::GetIn(car).Acceleration = 1;
        for (int i = 0; i < 180; ++i) {
            track.RunFrames(1);
            ASSERT_FALSE(object.GetComponentInChildren<Trundor::CarVFX>()->DefaultCollisionParticles->IsAlive());
        }
        EXPECT_GT(blows, 0);
    }
}

TEST(Crash, AWallIsScrapedAndALoadIsNot) {
    for (const bool loaded : {true, false}) {
        SCOPED_TRACE(loaded);
        TestTrack track;
        GameObject& object = TestTrack::Spawn(GameObjectType::CarTruck);
        if (loaded)
            TestTrack::Spawn(GameObjectType::Fridge, {0, 2.5f, -1.2f});
        else
            track.AddBox({2.2f, 1, 100}, {1, 2, 200});
        track.RunSeconds(2);
        auto& driver = TestTrack::GetIn(*object.GetComponent<Trundor::CarController>());
        driver.Acceleration = 0.5f;
        driver.Horizontal = 0.3f;
        const auto& sparks = *object.GetComponentInChildren<Trundor::CarVFX>()->DefaultCollisionParticles;
        const auto& sounds = *object.GetComponentInChildren<Trundor::CarSFX>();
        int sparking = 0, scraping = 0;
        for (int i = 0; i < 240; ++i) {
            track.RunFrames(1);
            sparking += sparks.IsAlive();
            scraping += std::ranges::any_of(sounds.GetComponents<AudioSource>(), [&](const AudioSource* source) {
                return source->IsPlaying() && source->clip == sounds.DefaultFrictionClip;
            });
        }
        EXPECT_EQ(sparking > 60, !loaded) << sparking;
        EXPECT_EQ(scraping > 60, !loaded) << scraping;
    }
}

TEST(Crash, ADamagedWheelStandsAskew) {
    for (const auto& [type, handling] : TestTrack::FindAll("vehicle")) {
        SCOPED_TRACE(NameOf(type));
        TestTrack track;
        auto& car = *TestTrack::Spawn(type).GetComponent<Trundor::CarController>();
        track.RunSeconds(0.1);
        for (const auto& wheel : car.Wheels) {
            if (!wheel->WheelView) continue;
            const auto* rim = wheel->WheelView->GetComponentInChildren<MeshRenderer>();
            ASSERT_TRUE(rim);
            wheel->SetDamage(wheel->Health * 0.8f);
            track.RunFrames(2);
            EXPECT_NEAR(Quaternion::Angle(rim->transform.Rotation(), wheel->WheelView->Rotation()), 4, 0.1f);
        }
    }
}

TEST(Crash, ABrokenWheelLiesBesideTheCar) {
    TestTrack track;
    const auto& car = *TestTrack::Spawn(GameObjectType::Supercar).GetComponent<Trundor::CarController>();
    track.RunSeconds(1);
    Trundor::Wheel& wheel = *car.Wheels.front();
    const Transform& seen = *wheel.WheelView;
    float told = 1;
    wheel.OnChangeHealthAction.Add([&](float) { told = wheel.HealthPercent; });
    wheel.Kill();
    EXPECT_EQ(told, 0) << "the dashboard shows it as whole";
    track.RunSeconds(4);
    EXPECT_FALSE(seen.IsChildOf(car.transform));
    EXPECT_GT(seen.Position().y, 0);
    EXPECT_LT(Vector3::Distance(seen.Position(), car.transform.Position()), 6);
}

TEST(Crash, ACarBurnsForAWhileBurstsAndKillsNobodyWhoLeft) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar);
    auto& car = *object.GetComponent<Trundor::CarController>();
    const Ref<GameObject> wreck(car.carExplosion->gameObject);
    for (int i = 0; i < 49; ++i) car.Burn();
    track.RunSeconds(1);
    EXPECT_EQ(car.Health(), 100);
    car.Burn();
    track.RunSeconds(2.2);
    EXPECT_NEAR(car.Health(), 50, 11);
    EXPECT_TRUE(car.fireFx->ActiveInHierarchy());
    const Ref<GameObject> alive(object);
    EXPECT_TRUE(track.RunUntil([&] { return !alive; }, 4));
    track.RunSeconds(5);
    ASSERT_TRUE(wreck);
    for (const Body* part : wreck->GetComponentsInChildren<Body>())
        EXPECT_NEAR(part->transform.Position().y, 0.5f, 1) << "it lies on the ground";
}

}  // namespace
}  // namespace game
