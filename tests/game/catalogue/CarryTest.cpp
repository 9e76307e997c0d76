#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Format.h"
#include "core/Layers.h"
#include "engine/input/Input.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/BoxCollider.h"
#include "game/catalogue/BuilderScene.h"
#include "player/ShootButton.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"

namespace game {
namespace {

TEST(Carrying, FollowsTheAimSmoothlyAtEveryFrameRate) {
    for (const double rate : {30.0, 60.0, 144.0}) {
        BuilderScene scene;
        InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, {0, 0, 5});
        const auto angle = [&] {
            const Vector3 seen = scene.eyes.InverseTransformPoint(fridge.transform.Position());
            return std::atan2(seen.x, seen.z) * RadiansToDegrees;
        };
        scene.LookAt({0, 1, 5});
        scene.Hold(true);
        ASSERT_TRUE(fridge.holded) << rate;
        scene.LookAt({0, 2.5f, 5});
        scene.RunSeconds(0.7);

        float before = 0, jump = 0, last = 0;
        for (int i = 0; i < int(2 * rate); ++i) {  // 60 degrees a second
            scene.Turn({float(60 / rate), 0}, 1 / rate);
            if (i > rate) jump = std::max(jump, std::abs(angle() - before));
            before = last = angle();
        }
        EXPECT_LT(jump, 0.3f) << rate << ": it jitters";
        EXPECT_LT(last, -3) << rate << ": it has no weight";
        EXPECT_GT(last, -20) << rate << ": it is left behind";

        scene.RunSeconds(1);
        const Vector3 place = fridge.transform.Position();
        scene.RunFrames(20, 1 / rate);
        EXPECT_LT(Vector3::Distance(place, fridge.transform.Position()), 0.02f) << rate << ": it does not hold still";

        // A frozen fridge hangs where it is let go, until the player takes it again.
        scene.button.KinematicButtonClick();
        scene.Hold(false);
        scene.RunSeconds(1);
        EXPECT_NEAR(fridge.transform.Position().y, place.y, 0.02f) << rate;
        scene.LookAt(fridge.transform.Position() + Vector3(0, 0.8f, 0));
        scene.Hold(true);
        scene.Hold(false);
        scene.RunSeconds(2);
        EXPECT_NEAR(fridge.transform.Position().y, 0, 0.6f) << rate << ": it does not fall";
        EXPECT_FALSE(fridge.fixKinematic) << rate << ": after a load it would stand like a wall";
        EXPECT_LT(fridge.rb->Velocity().Length(), 0.05f) << rate;
    }
}

// Creatures and limp people fall when they are released, and drones and levitating things fly away, so the button for
// freezing isn't offered for them.
TEST(Carrying, FreezesWhatStaysInTheAir) {
    using enum GameObjectType;
    for (const auto& [type, state, stays] : {std::tuple(Barrel, "", true),
                                             {Barrel, "levitates", false},
                                             {CameraMan, "", true},
                                             {CameraMan, "limp", false},
                                             {DedevuzGreen, "", true},
                                             {GToilet, "", false},
                                             {Drone, "", false}}) {
        SCOPED_TRACE(Format("{0} {1}", NameOf(type), state));
        BuilderScene scene;
        InteractableGravyObject& thing = scene.Put(type, {0, 0, 5});
        scene.LookAt(thing.transform.Position() + Vector3::Up * 0.7f);
        scene.Hold(true);
        ASSERT_TRUE(thing.holded);
        if (state == std::string("limp")) thing.ActivatRagdoll();
        if (state == std::string("levitates")) thing.ApplyLevitation({});
        scene.RunSeconds(0.5);
        EXPECT_EQ(scene.button.kinematicButton->gameObject.ActiveInHierarchy(), stays);
        scene.button.KinematicButtonClick();
        EXPECT_EQ(thing.fixKinematic, stays);
    }
}

// Tried with frames that are shorter and longer than physics steps.
TEST(Carrying, EachPressOfTheFreezeKeyCountsOnce) {
    BuilderScene scene;
    InteractableGravyObject& barrel = scene.Put(GameObjectType::Barrel, {0, 0, 4});
    scene.LookAt({0, 0.5f, 4});
    scene.Hold(true);
    ASSERT_TRUE(barrel.holded);
    bool frozen = false;
    for (const double rate : {144.0, 25.0})
        for (int i = 0; i < 6; ++i) {
            Input().Press(Key::LeftAlt);
            scene.Step(1 / rate);
            Input().Release(Key::LeftAlt);
            scene.Step(1 / rate);
            frozen = !frozen;
            ASSERT_EQ(barrel.fixKinematic, frozen) << rate << ", press " << i;
        }
}

TEST(Carrying, TurnsWhatIsHeldEquallyFastAtEveryFrameRate) {
    for (const double rate : {30.0, 144.0})
        for (const bool frozen : {false, true}) {
            BuilderScene scene;
            InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, {0, 0, 5});
            scene.LookAt({0, 1, 5});
            scene.Hold(true);
            scene.LookAt({0, 2.5f, 5});
            scene.RunSeconds(0.7);
            if (frozen) scene.button.KinematicButtonClick();
            const Quaternion before = fridge.transform.Rotation();
            for (int frame = 0; frame < int(rate); ++frame) {
                fridge.Rotating(Vector3::Up, 90);
                scene.Step(1 / rate);
            }
            EXPECT_NEAR(Quaternion::Angle(before, fridge.transform.Rotation()), 90, 4)
                << rate << ", frozen: " << frozen;
        }
}

TEST(Carrying, TipsWhatIsHeldTheSameWayWhereverThePlayerLooks) {
    for (const float yaw : {0.0f, 90.0f, 180.0f, 225.0f}) {
        BuilderScene scene;
        const Vector3 ahead = Quaternion::Euler(0, yaw, 0) * Vector3::Forward;
        InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, ahead * 5);
        fridge.rb->TurnTo(Quaternion::LookRotation(-ahead));  // as the player places it
        scene.LookAt(ahead * 5 + Vector3::Up);
        scene.Hold(true);
        scene.LookAt(ahead * 5 + Vector3::Up * 2.5f);
        scene.RunSeconds(0.7);
        Input().Press(Key::UpArrow);
        scene.RunSeconds(0.5);
        Input().Release(Key::UpArrow);
        EXPECT_LT(Vector3::Dot(fridge.transform.Up(), ahead), -0.5f) << yaw << ": its top comes towards him";
    }
}

TEST(Carrying, SwingsThingsNoFartherInSlowMotion) {
    for (const float scale : {1.0f, 0.25f}) {  // a quarter by the switch in the settings
        BuilderScene scene;
        const Transform& barrel = scene.Put(GameObjectType::Barrel, {0, 0, 5}).transform;
        scene.LookAt({0, 0.9f, 5});
        scene.Hold(true);
        scene.LookAt({0, 2.4f, 5});
        scene.RunSeconds(0.7);
        Time().SetScale(scale);
        for (int i = 0; i < 18; ++i) scene.Turn({5, 0});
        scene.Hold(false);
        scene.RunSeconds(1);
        EXPECT_GT(barrel.Position().Length(), 10) << scale;
        EXPECT_LT(barrel.Position().Length(), 40) << scale;
    }
}

TEST(Carrying, GoesOnWhileThePlayerLooksAtAnotherWindow) {
    BuilderScene scene;
    InteractableGravyObject& barrel = scene.Put(GameObjectType::Barrel, {0, 0, 4});
    scene.LookAt({0, 0.5f, 4});
    scene.Hold(true);
    ASSERT_TRUE(barrel.holded);
    Input().Press(Key::LeftAlt);  // of Alt+Tab
    scene.RunFrames(10);
    scene.SetFocused(false);
    Input().Release(Key::LeftAlt);
    scene.Hold(false);
    EXPECT_FALSE(barrel.fixKinematic) << "it would hang in the air";
}

TEST(Carrying, WhatWasHeldFallsOverAsEasilyAsBefore) {
    BuilderScene scene;
    InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, {0, 0, 4});
    scene.LookAt({0, 1, 4});
    scene.Hold(true);
    ASSERT_TRUE(fridge.holded);
    scene.Hold(false);
    scene.RunSeconds(3);
    const Vector3 top = fridge.transform.TransformPoint(Vector3::Up * fridge.height);
    fridge.rb->AddForceAt(Vector3::Forward * (2 * fridge.rb->Mass()), top, ForceMode::Impulse);
    scene.RunSeconds(3);
    EXPECT_LT(fridge.transform.Up().y, 0.3f);
}

// The furniture of a house is switched off when the player goes away.
TEST(Carrying, WhatIsSwitchedOffBeforeItLandsHasItsWeightBack) {
    BuilderScene scene;
    InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, {0, 0, 4});
    const Vector3 weight = fridge.rb->CenterOfMass();
    scene.LookAt({0, 1, 4});
    scene.Hold(true);
    ASSERT_TRUE(fridge.holded);
    scene.Hold(false);
    fridge.gameObject.SetActive(false);
    scene.RunFrames(2);
    fridge.gameObject.SetActive(true);
    scene.RunSeconds(1);
    EXPECT_EQ(fridge.rb->CenterOfMass(), weight);
}

// With its weight at the wheels it would lean in bends, and be slower.
TEST(Carrying, ACarHasItsWeightBackForWhoeverGetsInAtOnce) {
    BuilderScene scene;
    InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {0, 0, 8});
    const Vector3 weight = car.rb->CenterOfMass();
    scene.LookAt({0, 0.8f, 8});
    scene.Hold(true);
    ASSERT_TRUE(car.holded);
    scene.Hold(false);
    ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
    scene.RunSeconds(1);
    EXPECT_EQ(car.rb->CenterOfMass(), weight);
}

TEST(Carrying, WhatIsGluedOntoACarWhileItMovesStaysThere) {
    for (const bool held : {true, false}) {
        BuilderScene scene;
        InteractableGravyObject& car = scene.Put(GameObjectType::PlatformCar, {0, 0, 12});
        const Transform& fridge = scene.Put(GameObjectType::Fridge, {0, 0, 4}).transform;
        scene.LookAt({0, 1, 4});
        scene.Hold(true);
        scene.LookAt({0, 4, 4});
        scene.RunSeconds(0.2);
        scene.Hold(held);
        GameObjectManager::ConnectPropsToPlatform(*car.GetComponent<IVehicle>(), fridge.gameObject);
        scene.RunSeconds(0.5);
        scene.Hold(false);
        EXPECT_TRUE(fridge.IsChildOf(car.transform));
    }
}

InteractableGravyObject& MakeCrate(Vector3 place) {
    GameObject& crate = GameObject::Create("Crate");
    crate.SetLayer(Layer::GravyGunObject);
    crate.GetTransform().SetPosition(place);
    crate.AddComponent<BoxCollider>().SetSize(Vector3::One * 0.3f);
    crate.AddComponent<Body>().SetMass(3);
    return crate.AddComponent<InteractableGravyObject>();
}

// Things turn upright while they come to rest. That must not hold them back.
TEST(Carrying, WhatIsPlacedOrSetDownOnATruckThatDrivesStaysThere) {
    for (const GameObjectType type : {GameObjectType::Barrel, GameObjectType::WhiteCar})
        for (const bool isNew : {false, true}) {
            SCOPED_TRACE(Format("{0} is new: {1}", NameOf(type), isNew));
            BuilderScene scene;
            const Ref<GameObject> original(scene.Template(type));
            const Ref<InteractableGravyObject> old(isNew ? nullptr : &scene.Put(type, {0, 0, 40}));
            GameObject& deck = scene.AddWall({0, 1, 20}, {12, 0.4f, 12});
            auto& truck = deck.AddComponent<Body>();
            truck.SetMass(50000);
            truck.SetUsesGravity(false);
            truck.SetFrozenAxes(Freeze::PositionY | Freeze::Rotation);
            const Vector3 speed{8, 0, 0}, place{0, 1.5f, 20};
            if (old) old->Grab(false);
            truck.SetVelocity(speed);
            Task<GameObject*> made;
            if (old) {
                old->transform.SetPose(place, Quaternion::Identity);
                old->Throw();
                old->rb->SetVelocity(speed);
            } else {
                made =
                    GameObjectManager::Instance()->SpawnNewObject(original, place, Quaternion::Identity, true, false);
                ASSERT_TRUE(made.IsDone() && made.Result());
            }
            const Transform& thing = old ? old->transform : made.Result()->GetTransform();
            for (int i = 0; i < 90; ++i) {
                truck.SetVelocity(speed);
                scene.RunFrames(1);
            }
            EXPECT_NEAR(thing.Position().x, deck.GetTransform().Position().x, 0.5f);
        }
}

TEST(Carrying, SwungAtAWallALightCrateNeverEndsUpBehindIt) {
    constexpr float wall = 1.5f;
    for (int swing = 0; swing < 20; ++swing) {
        BuilderScene scene;
        scene.AddWall({0, 3, wall}, {40, 6, 0.2f});
        const InteractableGravyObject& crate = MakeCrate({-5, 0.16f, 0});
        scene.RunSeconds(0.3);
        scene.LookAt(crate.transform.Position());
        scene.Hold(true);
        ASSERT_TRUE(crate.holded);
        scene.Turn({0, 10});
        scene.RunSeconds(0.3);
        const int frames = 4 + swing;
        for (int frame = 0; frame < frames; ++frame) {
            scene.Turn({90.0f / float(frames), 0});
            EXPECT_LT(crate.transform.Position().z, wall) << swing;
        }
        if (swing % 2 == 0) scene.Hold(false);
        scene.RunSeconds(1);
        EXPECT_LT(crate.transform.Position().z, wall) << swing;
    }
}

TEST(Throwing, AtAWallACrateStaysBeforeIt) {
    for (int i = 0; i < 10; ++i) {
        BuilderScene scene;
        const float wall = 2.3f + 0.1f * float(i);
        scene.AddWall({0, 3, wall}, {40, 6, 0.2f});
        const InteractableGravyObject& crate = MakeCrate({0, 0.16f, 1.8f});
        scene.gun.StartRoutine(scene.gun.ChangeColor(false));
        scene.LookAt(crate.transform.Position());
        scene.Hold(true);
        ASSERT_TRUE(crate.holded);
        scene.LookAt(scene.eyes.Position() + Vector3(0, 0, 5));
        scene.RunSeconds(0.5);
        scene.Hold(false);
        scene.RunSeconds(1);
        EXPECT_LT(crate.transform.Position().z, wall) << i;
    }
}

TEST(Carrying, ACrateIsDraggedOverRoughGround) {
    BuilderScene scene;
    for (int i = 0; i < 40; ++i)
        scene.AddWall({-4 + 0.4f * float(i), 0, 4 + 0.1f * float(i % 3)}, {0.2f, 0.08f + 0.04f * float(i % 2), 3});
    const InteractableGravyObject& crate = MakeCrate({-5, 0.16f, 4});
    scene.RunSeconds(0.3);
    scene.LookAt(crate.transform.Position());
    scene.Hold(true);
    ASSERT_TRUE(crate.holded);
    for (int frame = 0; frame < 60; ++frame) scene.Turn({1.5f, 0});
    EXPECT_GT(crate.transform.Position().x, 2.5f);
}

// Lifted slowly by one limb, the whole body comes along.
TEST(Carrying, LiftsTheFallenAndTheDead) {
    for (const bool dead : {false, true}) {
        SCOPED_TRACE(dead);
        BuilderScene scene;
        InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {0, 0, 5});
        dead ? man.combatActor->Die() : man.ActivatRagdoll();
        scene.RunSeconds(1);
        const Vector3 lay = man.rootRb->WorldCenterOfMass();
        scene.LookAt(lay);
        scene.Hold(true);
        for (int i = 0; i < 60; ++i) {
            scene.LookAt(lay + Vector3::Up * (float(i) / 20));
            scene.RunFrames(1);
        }
        EXPECT_GT(man.rootRb->Position().y, 2);
        scene.Hold(false);
        scene.RunSeconds(1.5);
        EXPECT_LT(man.rootRb->Position().y, 0.5f);
        EXPECT_GT(man.transform.Position().y, -0.1f) << "his own body falls through the ground";
    }
}

TEST(Pushing, ThrowsLightAndHeavyThingsNoFartherThanPeople) {
    using enum GameObjectType;
    for (const GameObjectType type :
         {Chair, Fridge, Bike, CameraMan, Cauldron, ZoochosisParasite, AngryMunci, DedevuzGray}) {
        SCOPED_TRACE(NameOf(type));
        BuilderScene scene;
        InteractableGravyObject& thing = scene.Put(type, {0, 0, 5});
        const auto place = [&] {
            return thing.HasRagdoll() ? thing.rootRb->WorldCenterOfMass() : thing.transform.Position();
        };
        const Vector3 from = place();
        thing.Push({0, 0.5f, 1}, 600);  // as a kick does, or a shot of the iron hands
        scene.RunSeconds(6);
        EXPECT_GT((place() - from).Length(), 2);
        EXPECT_LT((place() - from).Length(), 50);
        EXPECT_GT(place().y, -0.2f);
    }
}

TEST(Pushing, LeavesTheFrozenOnTheGround) {
    BuilderScene scene;
    InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {0, 0, 5});
    man.combatActor->FreezeIce();
    scene.RunSeconds(0.5);
    man.Push({0, 0, 1}, 600);
    scene.RunSeconds(3);
    EXPECT_GT(man.transform.Position().y, -0.2f);
}

// One man is frozen while he falls upright, the other one when he lies already.
TEST(Pushing, MovesTheFrozenWhereTheyAreSeen) {
    for (const bool lies : {false, true}) {
        BuilderScene scene;
        InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {0, 0, 5});
        if (lies)
            man.Push({0, 0.5f, 0.1f}, 3);
        else
            man.transform.SetPosition({0, 15, 5});
        scene.RunSeconds(lies ? 1.5 : 0);
        man.combatActor->FreezeIce();
        scene.RunSeconds(4);
        EXPECT_EQ(man.qelRagdoll->IsRagdolled(), lies);
        const Vector3 from = man.rootBone->Position();
        man.Push({0, 0.5f, 1}, 600);
        scene.RunSeconds(5);
        const Vector3 to = man.rootBone->Position();
        EXPECT_GT(Vector3::Distance(from, to), 1) << lies;
        man.combatActor->ToolGunResurrect();
        scene.RunSeconds(6);
        EXPECT_EQ(man.qelRagdoll->State(), RagdollState::Animated) << lies;
        EXPECT_NEAR(man.transform.Position().y, 0, 0.1f) << lies;
        EXPECT_LT(Vector3::Distance(man.transform.Position().WithY(0), to.WithY(0)), 1.5f) << lies;
    }
}

TEST(Throwing, GoesWhereThePlayerLooks) {
    using enum GameObjectType;
    for (const GameObjectType type : {Fridge, Barrel, WhiteCar, CameraMan, ToiletCrab}) {
        BuilderScene scene;
        InteractableGravyObject& thing = scene.Put(type, {0, 0, 6});
        const auto place = [&] {
            const bool limp = thing.qelRagdoll && thing.qelRagdoll->IsRagdolled();
            return limp ? thing.rootRb->WorldCenterOfMass() : thing.rb->WorldCenterOfMass();
        };
        scene.gun.StartRoutine(scene.gun.ChangeColor(false));
        scene.LookAt({0, 0.9f, 6});
        scene.Hold(true);
        ASSERT_TRUE(thing.holded) << thing.Name();
        scene.RunSeconds(1);
        scene.LookAt(scene.eyes.Position() + Vector3(3, 1, 5));
        scene.RunSeconds(1.5);
        const Vector3 from = place();
        scene.Hold(false);
        float stretch = 0;
        for (int i = 0; i < 15; ++i) {
            scene.RunFrames(1);
            stretch = std::max(stretch, Stretch(thing));
        }
        const Vector3 way = place() - from;
        EXPECT_GT(way.Length(), 2) << thing.Name();
        EXPECT_LT(way.Length(), 5) << thing.Name();
        EXPECT_LT(Vector3::Angle(way.WithY(0), scene.eyes.Forward().WithY(0)), 12) << thing.Name();
        EXPECT_LT(stretch, 0.15f) << thing.Name();

        scene.RunSeconds(7);
        EXPECT_GT(thing.transform.Position().y, -0.1f) << thing.Name() << " sank into the ground";
        if (!thing.combatActor) continue;
        EXPECT_GT(thing.transform.Up().y, 0.99f) << thing.Name() << " does not stand up";
        EXPECT_FALSE(thing.LyingDown) << thing.Name();
    }
}

TEST(Throwing, WhatIsLetGoInASwingFliesOn) {
    BuilderScene scene;
    InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, {0, 0, 5});
    scene.LookAt({0, 1, 5});
    scene.Hold(true);
    scene.LookAt({0, 3, 5});
    scene.RunSeconds(0.5);
    for (int i = 0; i < 20; ++i) scene.Turn({2.5f, 0});
    const Vector3 velocity = fridge.rb->Velocity();
    EXPECT_GT(velocity.Length(), 5);
    scene.Hold(false);
    scene.RunFrames(2);
    EXPECT_LT(Vector3::Distance(fridge.rb->Velocity(), velocity), 2);
    EXPECT_FALSE(fridge.holded);
}

// A fan stays for good where it has landed. Here it lies on the ground already, and at rest, when it may land.
TEST(Throwing, LandsAThingThatHasComeToRestBeforeItMay) {
    using Thing = InteractableGravyObject;
    const std::pair<const char*, void (*)(Thing&)> delays[] = {
        {"pushed", [](Thing& fan) { fan.Push(Vector3::Up, 1); }},
        {"out of a portal", [](Thing& fan) { fan.blockNormalize = true; }},
        {"in a hand", [](Thing& fan) { fan.SetHolded(true); }},
    };
    for (const auto& [name, delay] : delays) {
        SCOPED_TRACE(name);
        BuilderScene scene;
        Thing& fan = scene.Put(GameObjectType::Fan, {0, 0, 5});
        ASSERT_TRUE(fan.rb->IsKinematic());
        fan.Grab(true);
        scene.RunFrames(2);
        fan.Throw();
        delay(fan);
        scene.RunSeconds(0.9);
        EXPECT_FALSE(fan.rb->IsKinematic());
        scene.RunSeconds(3);
        if (fan.holded) fan.SetHolded(false);
        scene.RunSeconds(2);
        EXPECT_TRUE(fan.rb->IsKinematic());
    }
}

// A man who is swung about goes limp. He keeps his limbs, falls, lies still, stands up and walks on.
TEST(Ragdoll, FallsAndGetsUpAgain) {
    for (const bool ontoTheBelly : {false, true}) {
        SCOPED_TRACE(ontoTheBelly ? "belly" : "back");
        BuilderScene scene;
        InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {0, 0, 5});
        man.combatActor->Activate();
        scene.LookAt({0, 1.2f, 5});
        scene.Hold(true);
        scene.LookAt({0, 2, 5});
        float stretch = 0;
        for (int i = 0; i < 60; ++i) {
            scene.Turn({3, 0});
            stretch = std::max(stretch, Stretch(man));
        }
        EXPECT_TRUE(man.qelRagdoll->IsRagdolled());
        scene.RunSeconds(1);
        scene.Hold(false);
        for (const auto& part : man.qelRagdoll->rigidBodies) EXPECT_TRUE(part->UsesGravity()) << part->Name();
        const float way = ontoTheBelly ? 2 : -2;
        for (const auto& part : man.qelRagdoll->rigidBodies)
            part->SetVelocity(scene.eyes.Forward() * (part->Name() == "Head" ? 2 * way : way));
        const auto speed = [&] {
            float fastest = 0;
            for (const auto& part : man.qelRagdoll->rigidBodies) fastest = std::max(fastest, part->Velocity().Length());
            return fastest;
        };
        EXPECT_TRUE(scene.RunUntil([&] { return speed() < 0.1f; }, 4)) << "he never lies still";
        EXPECT_LT(man.rootRb->Position().y, 0.5f);
        EXPECT_GT(man.rootRb->Position().y, 0.05f);
        const Vector3 lay = man.rootRb->Position();
        EXPECT_TRUE(scene.RunUntil([&] { return !man.qelRagdoll->IsRagdolled(); }, 6)) << "he stays down";
        EXPECT_LT(Vector3::Distance(man.transform.Position().WithY(0), lay.WithY(0)), 0.3f) << "he stands up elsewhere";
        scene.RunSeconds(2);
        EXPECT_EQ(man.qelRagdoll->State(), RagdollState::Animated);
        EXPECT_GT(man.rootRb->transform.Position().y, 0.6f);
        EXPECT_TRUE(man.combatActor->isActive);
        EXPECT_LT(stretch, 0.15f) << "his limbs come off";
    }
}

TEST(Ragdoll, WhoeverFallsFarGoesLimp) {
    for (const float height : {1.0f, 25.0f}) {
        BuilderScene scene;
        InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {0, 0, 5});
        man.Grab(true);
        man.transform.SetPosition({0, height, 5});
        man.Throw();
        EXPECT_EQ(scene.RunUntil([&] { return man.qelRagdoll->IsRagdolled(); }, 3), height > 10) << height;
    }
}

TEST(Ragdoll, PeopleWhoGoLimpInTheAirKeepTheirSpeed) {
    BuilderScene scene;
    InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {0, 0, 5});
    man.Grab(true);
    man.transform.SetPosition({0, 25, 5});
    man.Throw();
    man.GORigidbody->SetVelocity({4, 0, 0});
    ASSERT_TRUE(scene.RunUntil([&] { return man.qelRagdoll->IsRagdolled(); }, 3));
    scene.RunFrames(2);
    for (const auto& limb : man.qelRagdoll->rigidBodies) {
        EXPECT_NEAR(limb->Velocity().x, 4, 1.5f) << limb->Name();
        EXPECT_LT(limb->Velocity().y, -8) << limb->Name();
    }
}

// A limp man or a creature is fixed while it hangs in the beam, as older versions of the game allow. Both fall.
TEST(Carrying, WhoeverFallsAndGetsUpIsNoLongerFixed) {
    for (const GameObjectType type : {GameObjectType::CameraMan, GameObjectType::GToilet}) {
        BuilderScene scene;
        InteractableGravyObject& actor = scene.Put(type, {0, 0, 5});
        for (int i = 0; i < 2; ++i) {
            scene.LookAt(actor.transform.Position() + Vector3::Up);
            scene.Hold(true);
            ASSERT_TRUE(actor.holded) << NameOf(type) << i;
            actor.ActivatRagdoll();
            actor.Freeze(true);
            scene.Hold(false);
            scene.RunSeconds(7);
            EXPECT_FALSE(actor.IsFrozen()) << NameOf(type) << ": what is tied to it could not be pulled away";
        }
    }
}

// Physics steps come 50 times a second. On a screen with more frames, the limbs must not stand still in between.
TEST(Ragdoll, LimbsGlideBetweenPhysicsSteps) {
    BuilderScene scene;
    InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {0, 0, 5});
    man.ActivatRagdoll();
    for (const auto& part : man.qelRagdoll->rigidBodies) part->SetVelocity({4, 0, 0});
    scene.RunFrames(10, 1.0 / 144);
    const Transform& hips = man.rootRb->transform;
    for (int i = 0; i < 12; ++i) {
        const Vector3 before = hips.Position();
        scene.RunFrames(1, 1.0 / 144);
        EXPECT_NEAR(Vector3::Distance(before, hips.Position()), 4.0f / 144, 0.01f) << i;
    }
}

TEST(Ragdoll, IsSetUpThoughHeIsPutAwayInHisFirstFrames) {
    BuilderScene scene;
    const Ref<GameObject> original(scene.Template(GameObjectType::CameraMan));
    GameObject& man = Instantiate(*original, {0, 0, 5}, Quaternion::Identity);
    scene.RunFrames(1);
    man.SetActive(false);
    scene.RunFrames(5);
    man.SetActive(true);
    scene.RunFrames(5);
    EXPECT_FALSE(man.GetComponent<QelRagdoll>()->rigidBodies.empty());
}

TEST(Ragdoll, LimbsKeepTheirLimitsWhenHeIsPutAwayWhileHeFalls) {
    BuilderScene scene;
    InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {0, 0, 5});
    const auto joints = man.GetComponentsInChildren<CharacterJoint>();
    std::vector<std::pair<float, float>> limits;
    for (const CharacterJoint* joint : joints) limits.emplace_back(joint->lowTwistLimit, joint->highTwistLimit);
    man.ActivatRagdoll();
    scene.RunSeconds(0.1);
    man.gameObject.SetActive(false);
    scene.RunSeconds(0.5);
    man.gameObject.SetActive(true);
    for (size_t i = 0; i < joints.size(); ++i) {
        EXPECT_EQ(std::pair(joints[i]->lowTwistLimit, joints[i]->highTwistLimit), limits[i]) << joints[i]->Name();
        EXPECT_TRUE(joints[i]->autoConnectedAnchor) << joints[i]->Name();
    }
}

TEST(GravityGun, TheRedOnePlacesNothingAfterARideEither) {
    BuilderScene scene;
    const InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {6, 0, 6});
    scene.gun.StartRoutine(scene.gun.ChangeColor(false));
    ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
    scene.RunSeconds(1);
    ViewController::Instance()->ActivateCharacter(true);
    scene.RunSeconds(1);
    ASSERT_TRUE(scene.gun.gameObject.ActiveInHierarchy());
    const auto buttons = FindComponents<ShootButton>(true);
    const auto fire = std::ranges::find(buttons, "ShootButton", [](const ShootButton* each) { return each->Tag(); });
    ASSERT_NE(fire, buttons.end());
    EXPECT_FALSE((*fire)->gameObject.ActiveSelf());
}

TEST(Throwing, KnocksPeopleOver) {
    using enum GameObjectType;
    for (const GameObjectType type : {Fridge, Chair, CameraMan, GToilet}) {
        SCOPED_TRACE(NameOf(type));
        BuilderScene scene;
        InteractableGravyObject& man = scene.Put(CameraMan, {0, 0, 7});
        const InteractableGravyObject& thing = scene.Put(type, {0, 0, 4});
        scene.gun.StartRoutine(scene.gun.ChangeColor(false));
        scene.LookAt({0, 0.7f, 4});
        scene.Hold(true);
        ASSERT_TRUE(thing.holded);
        scene.LookAt({0, 1.9f, 7});
        scene.RunSeconds(1);
        scene.Hold(false);
        EXPECT_TRUE(scene.RunUntil([&] { return man.qelRagdoll->IsRagdolled(); }, 1));
        scene.RunSeconds(1);
        EXPECT_GT(man.rootRb->transform.Position().z, 7) << "he falls towards the player";
        EXPECT_LT(man.rootRb->transform.Position().z, 12);
    }
}

// The player catches a chair that he has thrown, and turns round with it.
TEST(Throwing, WhatIsCaughtAgainKnocksNobodyOver) {
    BuilderScene scene;
    const InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {5, 0, 0});
    const InteractableGravyObject& chair = scene.Put(GameObjectType::Chair, {0, 0, 6});
    scene.gun.StartRoutine(scene.gun.ChangeColor(false));
    scene.LookAt({0, 0.3f, 6});
    scene.Hold(true);
    scene.LookAt({0, 8, 5});
    scene.RunSeconds(0.7);
    scene.Hold(false);
    scene.RunSeconds(0.2);
    scene.gun.StartRoutine(scene.gun.ChangeColor(true));
    scene.LookAt(chair.transform.TransformPoint({0, 0.3f, 0}));
    scene.Hold(true);
    ASSERT_TRUE(chair.holded);
    scene.LookAt({-6, 1.2f, 4});
    scene.RunSeconds(1);
    for (int i = 0; i < 60; ++i) {
        scene.Turn({3, 0});
        EXPECT_FALSE(man.qelRagdoll->IsRagdolled());
    }
}

// A body that was thrown lies between the player and a monster, which has to run over it.
TEST(Throwing, NobodyFallsOverABodyThatLies) {
    BuilderScene scene;
    Navigation().BuildNow();
    InteractableGravyObject& body = scene.Put(GameObjectType::CameraMan, {0, 0, 5});
    body.combatActor->Die();
    scene.RunSeconds(1);
    scene.gun.StartRoutine(scene.gun.ChangeColor(false));
    scene.LookAt(body.rootRb->WorldCenterOfMass());
    scene.Hold(true);
    scene.LookAt(scene.eyes.Position() + Vector3(0, 0.2f, 5));
    scene.RunSeconds(0.5);
    scene.Hold(false);
    scene.RunSeconds(5);
    const Vector3 lies = body.rootRb->transform.Position().WithY(0);
    ASSERT_GT(lies.z, 6);
    InteractableGravyObject& monster = scene.Put(GameObjectType::Freddy, lies + Vector3::Forward * 4);
    monster.combatActor->Activate();
    EXPECT_TRUE(scene.RunUntil([&] { return monster.transform.Position().z < 4; }, 5));
}

TEST(Ragdoll, AMonsterThatWasThrownComesBack) {
    BuilderScene scene;
    Navigation().BuildNow();
    InteractableGravyObject& monster = scene.Put(GameObjectType::Freddy, {0, 0, 6});
    ASSERT_TRUE(monster.qelRagdoll);
    monster.combatActor->Activate();
    scene.gun.StartRoutine(scene.gun.ChangeColor(false));
    scene.LookAt({0, 1.2f, 6});
    scene.Hold(true);
    scene.LookAt({0, 2.2f, 6});
    scene.RunSeconds(0.5);
    scene.Hold(false);
    const auto distance = [&] {
        return Vector3::Distance(monster.rootRb->transform.Position(), scene.player.transform.Position());
    };
    scene.RunSeconds(2);
    const float away = distance();
    EXPECT_GT(away, 6);
    EXPECT_TRUE(scene.RunUntil([&] { return distance() < away / 2; }, 12)) << distance();
    EXPECT_GT(monster.transform.Up().y, 0.99f);
}

}  // namespace
}  // namespace game
