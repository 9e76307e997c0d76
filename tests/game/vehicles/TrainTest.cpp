#include "vehicles/train/TheTrain_Train.h"

#include <cmath>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/Catalogue.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/ui/Pointer.h"
#include "game/online/MapRoom.h"
#include "game/player/PlayScreen.h"
#include "game/player/PlayedMap.h"
#include "game/vehicles/TestTrack.h"
#include "game/weapons/PlayerScene.h"
#include "online/session/NetCore.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/vehicles/StationaryTurret.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/ShootButton.h"
#include "player/SlowMoButton.h"
#include "player/ViewController.h"
#include "support/TestRoom.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/train/TheTrain_TrainOnlineSync.h"
#include "vehicles/train/TrainTurret.h"
#include "weapons/Pool.h"
#include "weapons/Weapon.h"
#include "weapons/WeaponType.h"
#include "weapons/motion/MotionApplier.h"
#include "world/FireField.h"
#include "world/Portal.h"
#include "world/Puddle.h"
#include "world/ToolMarks.h"

namespace game {
namespace {

TEST(Train, RunsRoundItsTrackWithThePlayerAndOverWhoeverIsInItsWay) {
    PlayScreen screen;
    GetScenes().LoadNow("TheTrain", SceneMode::Added);
    screen.RunRealSeconds(0.5);
    TheTrain_Train& train = *TheTrain_Train::Instance();
    const Transform& car = *train._platform;
    const auto place = [&](Vector3 at) { screen.player.MoveTo(at); };

    place(car.TransformPoint({0, 1.5f, 1}));
    screen.RunRealSeconds(0.5);
    const Vector3 onBoard = car.InverseTransformPoint(screen.player.transform.Position());
    screen.Tap("TrainButton");
    float way = 0;
    for (int i = 0; i < 80; ++i) {  // once round the track
        const Vector3 before = car.Position();
        screen.RunRealSeconds(1);
        way += Vector3::Distance(before, car.Position());
        ASSERT_LT(Vector3::Distance(car.InverseTransformPoint(screen.player.transform.Position()), onBoard), 0.5f)
            << "he fell off after " << way << " m";
    }
    EXPECT_GT(way, train.PathLength());
    EXPECT_GT(Vector3::Dot(car.Forward(), (train.transform.Position() - car.Position()).Normalized()), 0.99f);

    // The rails can be crossed at most places.
    int barred = 0;
    for (int i = 0; i < 20; ++i) {
        const Pose track = train._path->line.At(train.PathLength() / 20 * float(i));
        const Vector3 across = track.rotation * Vector3::Right;
        barred += bool(Physics().Raycast({track.position + Vector3::Up * 0.78f - across * 3, across}, 6));
    }
    EXPECT_LT(barred, 10);

    // On the track ahead stands first an enemy, and then the player himself.
    const auto ahead = [&](float metres) {
        return train._path->line.At(train.CurrentPathPosition() - metres).position + Vector3::Up * 0.2f;
    };
    const auto* original = Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::CameraMan));
    auto* victim = Instantiate(*original, ahead(22), {}).GetComponent<CombatActorBase>();
    ASSERT_TRUE(victim);
    screen.RunRealSeconds(0.3);
    const float healthy = victim->health->currentHp;
    EXPECT_TRUE(screen.RunUntil([&] { return victim->health->currentHp < healthy; }, 4));
    EXPECT_EQ(victim->health->currentHp, healthy - 35);
    const Transform& hips = *victim->interactableGravyObject->rootBone;
    const Vector3 struck = hips.Position();
    screen.RunRealSeconds(1);
    EXPECT_GT(Vector3::Distance(hips.Position(), struck), 3) << "the train goes through him";

    place(ahead(25));
    EXPECT_TRUE(screen.RunUntil([&] { return CharacterHealth::Instance()->died; }, 5));
    EXPECT_FALSE(train.IsMoveCommandActive()) << "it stops when he dies";
    screen.RunRealSeconds(6);
    EXPECT_EQ(train.CurrentSpeed(), 0);
}

TEST(Train, TakesAlongAPlayerWhoSteersAMissileOrDies) {
    PlayScreen screen;
    GetScenes().LoadNow("TheTrain", SceneMode::Added);
    screen.RunRealSeconds(0.5);
    TheTrain_Train& train = *TheTrain_Train::Instance();
    const Transform& car = *train._platform;
    screen.player.MoveTo(car.TransformPoint({0, 1.5f, 1}));
    screen.RunRealSeconds(0.5);
    const Vector3 onBoard = car.InverseTransformPoint(screen.player.transform.Position());
    train.StartMove();
    screen.RunRealSeconds(5);
    const auto isTakenAlong = [&](const char* button) {
        const Vector3 start = car.Position();
        screen.RunRealSeconds(2);
        EXPECT_GT(Vector3::Distance(start, car.Position()), 10);
        screen.Tap(button);
        screen.RunRealSeconds(1);
        return Vector3::Distance(car.InverseTransformPoint(screen.player.transform.Position()), onBoard) < 0.5f;
    };
    screen.Take(Ombrevo::Kestrune::WeaponType::Stinger).Fire(1);
    EXPECT_TRUE(isTakenAlong("MissileExplosiveButton"));
    screen.player.characterHealth->TakeDamage(1000);
    EXPECT_TRUE(isTakenAlong("RespawnWithBazookaButton"));
}

TEST(Train, APlayerWhoLeansWhileHeStepsOnLooksStraightAgain) {
    PlayerScene scene;
    GetScenes().LoadNow("TheTrain", SceneMode::Added);
    scene.RunRealSeconds(0.5);
    const Transform& view = scene.player.GetCameraWorld()->transform;
    Input().Press(Key::Comma);
    scene.RunRealSeconds(0.6);
    EXPECT_GT(std::abs(view.Right().y), 0.1f);
    scene.player.MoveTo(TheTrain_Train::Instance()->_platform->TransformPoint({0, 1.5f, 1}));
    scene.RunRealSeconds(0.5);
    Input().Release(Key::Comma);
    scene.RunRealSeconds(1);
    EXPECT_FALSE(scene.player.MotionApplier()->Enabled()) << "he is on board";
    EXPECT_LT(std::abs(view.Right().y), 0.02f);
}

TEST(Train, CarriesItsLoadRoundABendAndPushesACarOffTheRails) {
    PlayedMap played("TheTrain");
    TheTrain_Train& train = *TheTrain_Train::Instance();
    const Transform& car = *train._platform;
    const Vector3 loaded(0, 1.5f, 5);
    const Transform& fridge = TestTrack::Spawn(GameObjectType::Fridge, car.TransformPoint(loaded)).GetTransform();
    // The cart must not run over the man right before it, as if it drove there itself.
    const Vector3 standing(0, 1.5f, 2);
    GameObject& cart = TestTrack::Spawn(GameObjectType::GolfCart, car.TransformPoint({0, 1.5f, 0}));
    cart.GetTransform().SetRotation(car.Rotation());
    const Transform& man = TestTrack::Spawn(GameObjectType::CameraMan, car.TransformPoint(standing)).GetTransform();
    played.RunRealSeconds(1);
    const Vector3 direction = car.Forward();
    train.StartMove();
    ASSERT_TRUE(played.RunUntil([&] { return Vector3::Angle(direction, car.Forward()) > 60; }, 60));
    // A bump that lifts the cart is no drive into the man, either.
    Body& bumped = *cart.GetComponent<Body>();
    bumped.SetVelocity(bumped.Velocity() + Vector3::Up * 4);
    played.RunRealSeconds(0.5);
    EXPECT_LT(Vector3::Distance(car.InverseTransformPoint(fridge.Position()), loaded), 2);
    EXPECT_LT(Vector3::Distance(car.InverseTransformPoint(man.Position()), standing), 1);

    const Vector3 crossing = train._path->line.At(train.CurrentPathPosition() - 30).position + Vector3::Up * 0.4f;
    const Transform& parked = TestTrack::Spawn(GameObjectType::WhiteCar, crossing).GetTransform();
    played.RunRealSeconds(6);
    EXPECT_GT(Vector3::Distance(parked.Position(), crossing), 10) << "the train goes through it";
}

TEST(Train, HasGunsThatThePlayerMansWhileItRuns) {
    PlayScreen screen;
    GetScenes().LoadNow("TheTrain", SceneMode::Added);
    screen.RunRealSeconds(0.5);
    const Transform& car = *TheTrain_Train::Instance()->_platform;
    TheTrain_Train::Instance()->StartMove();
    for (TrainTurret* seat : FindComponents<TrainTurret>()) {
        SCOPED_TRACE(int(seat->_type));
        StationaryTurret& gun = *seat->_stationaryTurret;
        gun.AmmoCount = 0;
        screen.player.MoveTo(seat->transform.TransformPoint({0, 0.3f, -1}));
        screen.player.LookAlong(seat->transform.Rotation());
        screen.RunRealSeconds(0.5);
        screen.Tap("TrainGunButton");
        ASSERT_TRUE(seat->Activated);
        EXPECT_EQ(ViewController::Instance()->currentCamera, gun.MyCamera);
        EXPECT_FALSE(FindTapPoint("TrainGunButton"));
        const int full = gun.AmmoCount;
        EXPECT_EQ(full, gun._ammoCountDefault);

        const Vector3 ahead = gun.MyCamera->transform.Forward();
        screen.Press(1, "TrainGunTrigger");
        screen.RunRealSeconds(1.5);
        screen.Lift(1);
        const int fired = full - gun.AmmoCount;
        EXPECT_GE(fired, seat->_type == TrainTurret::TurretType::Cannon ? 2 : 10);
        screen.RunRealSeconds(0.5);
        EXPECT_EQ(full - gun.AmmoCount, fired);
        EXPECT_GT(Vector3::Dot(ahead, gun.MyCamera->transform.Forward()), 0.9f);

        screen.Tap("VehicleExitButton");
        screen.RunRealSeconds(2);  // until the player has his weapon in his hands again
        EXPECT_FALSE(seat->Activated);
        EXPECT_FALSE(GameObject::Find("TrainGunControls")) << "the counter is gone from the screen";
        EXPECT_TRUE(screen.player.gameObject.ActiveInHierarchy());
        EXPECT_LT(Vector3::Distance(screen.player.transform.Position(), car.Position()), 9) << "he stands beside it";
        EXPECT_GT(car.InverseTransformPoint(screen.player.transform.Position()).y, 1);
    }
}

TEST(Train, WhoIsReloadingMansItsGunAsSoonAsTheHandsAreFree) {
    for (const bool goesAway : {false, true}) {
        PlayScreen screen;
        GetScenes().LoadNow("TheTrain", SceneMode::Added);
        screen.RunRealSeconds(0.5);
        const TrainTurret& seat = *FindComponent<TrainTurret>();
        screen.player.MoveTo(seat.transform.TransformPoint({0, 0.3f, -1}));
        screen.player.LookAlong(seat.transform.Rotation());
        screen.RunRealSeconds(0.5);
        screen.player.OnTryPlayReload({.action = nullptr, .phase = ActionPhase::Performed, .value = {}});
        ASSERT_FALSE(screen.player.CanChangeWeapon());
        screen.Tap("TrainGunButton");
        EXPECT_FALSE(seat.Activated);
        if (goesAway) screen.player.MoveTo(seat.transform.TransformPoint({0, 0.3f, -30}));
        EXPECT_EQ(screen.RunUntil([&] { return seat.Activated; }, 4), !goesAway);
    }
}

TEST(Train, OffersItsGunsOnlyToWhoStandsBeforeThem) {
    PlayedMap played("TheTrain");
    LocalPlayer& player = *LocalPlayer::Instance();
    const Transform& seat = FindComponent<TrainTurret>()->transform;
    player.MoveTo(seat.TransformPoint({0, 0.3f, -1}));
    player.LookAlong(seat.Rotation());
    played.RunRealSeconds(0.5);
    ASSERT_TRUE(FindTapPoint("TrainGunButton"));
    player.TakeHit({.amount = 1000});
    played.Tap("RespawnButton");
    played.RunRealSeconds(1);
    ASSERT_GT(Vector3::Distance(player.TargetTransform().Position(), seat.Position()), 20) << "he begins anew";
    EXPECT_FALSE(FindTapPoint("TrainGunButton"));
}

TEST(Train, WhoMansItsGunIsHurtByFightersBesideIt) {
    PlayedMap played("TheTrain");
    auto& seat = *FindComponent<TrainTurret>();
    seat.ActivateTurret();
    ASSERT_TRUE(seat.Activated);
    const auto* original = Resources().Load<GameObject>(TemplatePath(ChapterType::Enemies, GameObjectType::ToiletCrab));
    const Vector3 beside = seat._carEnterTrigger->ExitPosition->Position() + Vector3(0, 0.2f, 1.2f);
    const Ref<CombatActorBase> fighter(Instantiate(*original, beside, {}).GetComponent<CombatActorBase>());
    played.RunRealSeconds(1);
    fighter->Activate();
    const CharacterHealth *gunner = seat.GetComponent<CharacterHealth>(), *player = CharacterHealth::Instance();
    ASSERT_TRUE(gunner);
    EXPECT_NE(player, gunner);
    EXPECT_TRUE(played.RunUntil([&] { return gunner->died; }, 20));
    played.RunRealSeconds(1);
    played.Tap("RespawnWithBazookaButton");
    played.RunRealSeconds(1);
    EXPECT_FALSE(seat.Activated);
    EXPECT_TRUE(player->gameObject.ActiveInHierarchy());
    EXPECT_EQ(gunner->health, 100);
}

// The same loop of rails for three players.
class TrainRoom : public TestRoom {
public:
    TrainRoom() : TestRoom(3) {
        for (int player = 0; player < 3; ++player) {
            auto as = As(player);
            TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
            std::vector<Vector3> circle;
            for (int i = 0; i < 12; ++i)
                circle.emplace_back(std::cos(float(i) * Pi / 6) * 70, 0, std::sin(float(i) * Pi / 6) * 70);
            auto& track = GameObject::Create("Track").AddComponent<SplinePath>();
            track.line = Spline(circle, true);
            trains[player] = &GameObject::Create("Train").AddComponent<TheTrain_Train>([&](TheTrain_Train& train) {
                train._path = track;
                train._moveSpeed = 10;
                train.gameObject.SetActive(false);
            });
            trains[player]->gameObject.AddComponent<TheTrain_TrainOnlineSync>();
        }
        Join();
        for (int player = 0; player < 3; ++player) {
            auto as = As(player);
            trains[player]->gameObject.SetActive(true);
        }
        Settle();
    }
    // Metres along the track between the places where the two players see the train.
    float Apart(int player, int other) {
        const float length = trains[0]->PathLength();
        const float way = std::abs(trains[player]->CurrentPathPosition() - trains[other]->CurrentPathPosition());
        return std::min(way, length - way);
    }
    TheTrain_Train* trains[3];
};

TEST(TrainInARoom, IsAtOnePlaceForAllAndGoesOnWithoutTheHost) {
    TrainRoom room;
    {
        auto as = room.As(2);
        room.trains[2]->StartMove();
    }
    room.RunSeconds(6);
    EXPECT_GT(room.trains[0]->CurrentSpeed(), 9.9f);
    for (int i = 0; i < 400; ++i) {
        room.Step();
        ASSERT_LT(room.Apart(0, 1), 0.6f);
        ASSERT_LT(room.Apart(0, 2), 0.6f);
    }

    // Only the host drives the train, whatever the others say.
    const float before = room.trains[0]->CurrentPathPosition();
    {
        auto as = room.As(2);
        Realtime().RaiseEvent(TheTrain_TrainOnlineSync::TrainSnapshotEventCode, ValueList{20.0f, 0.0f});
        Realtime().CurrentRoom()->SetProperties({{"TheTrain.StateTime", NAN},
                                                 {"TheTrain.IsMoving", "no"},
                                                 {"TheTrain.PathPos", NAN},
                                                 {"TheTrain.StateSpeed", 1.0f}});
    }
    for (int i = 0; i < 30; ++i) {
        room.Step();
        ASSERT_LT(room.Apart(0, 1), 0.6f);
    }
    EXPECT_NEAR(room.trains[0]->WrapPathDistance(before - room.trains[0]->CurrentPathPosition()), 5, 1);

    {
        auto as = room.As(0);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(1);
    const float left = room.trains[1]->CurrentPathPosition();
    room.RunSeconds(3);
    EXPECT_NEAR(room.trains[1]->WrapPathDistance(left - room.trains[1]->CurrentPathPosition()), 30, 3);
    EXPECT_LT(room.Apart(1, 2), 0.6f);
}

TEST(TrainInARoom, KeepsItsLoadInSlowMotion) {
    MapRoom room("TheTrain", 1);
    auto as = room.As(0);
    TheTrain_Train& train = *TheTrain_Train::Instance();
    const Transform& car = *train._platform;
    auto* shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
        GameObjectType::Fridge, car.TransformPoint({0, 1.6f, 5}), car.Rotation(), false, false, "");
    room.RunSeconds(1);
    train.StartMove();
    room.RunSeconds(6);
    const Transform& fridge = shell->GetComponentInChildren<InteractableGravyObject>(true)->transform;
    const Vector3 place = car.InverseTransformPoint(fridge.Position());
    FindComponent<SlowMoButton>(true)->Click();
    room.RunSeconds(10);
    EXPECT_LT(Vector3::Distance(car.InverseTransformPoint(fridge.Position()), place), 0.5f);
}

TEST(TrainInARoom, CarriesPortalsAtOnePlaceForAll) {
    MapRoom room("TheTrain", 2);
    room.SetLine(1, 0.3);
    Vector3 placed;
    {
        auto as = room.As(0);
        TheTrain_Train::Instance()->StartMove();
        room.RunSeconds(6);
        const Transform& car = *TheTrain_Train::Instance()->_platform;
        const RaycastHit floor = Physics().Raycast({car.TransformPoint({0, 3, 5}), Vector3::Down}, 5);
        placed = car.InverseTransformPoint(floor.point);
        Realtime().Instantiate("Prefabs/Weapons/Portal", floor.point, car.Rotation());
    }
    room.RunSeconds(5);
    room.ComeLate();
    for (const int player : {0, 1, 2}) {
        auto as = room.As(player);
        const Vector3 seen = FindComponent<Portal>()->transform.Position();
        EXPECT_LT(Vector3::Distance(TheTrain_Train::Instance()->_platform->InverseTransformPoint(seen), placed), 0.1f)
            << player;
    }
}

TEST(TrainInARoom, CarriesFireAndPuddles) {
    MapRoom room("TheTrain", 1);
    auto as = room.As(0);
    TheTrain_Train::Instance()->StartMove();
    room.RunSeconds(6);
    const Transform& car = *TheTrain_Train::Instance()->_platform;
    const auto floor = [&](float z) { return Physics().Raycast({car.TransformPoint({0, 3, z}), Vector3::Down}, 5); };
    ToolMarks::Instance()->LayPuddle(floor(3).point, Vector3::Up);
    auto& pool = GameObject::Create("Fire").AddComponent<Pool>(
        [](Pool& fires) { fires.orig = Resources().Load<GameObject>("Prefabs/World/FireField"); });
    const FireField* fire = FireField::Lay(pool, 1, floor(6).point, Vector3::Up);
    room.RunSeconds(3);
    EXPECT_NEAR(car.InverseTransformPoint(fire->transform.Position()).z, 6, 0.3f);
    EXPECT_NEAR(car.InverseTransformPoint(FindComponent<Puddle>()->transform.Position()).z, 3, 0.3f);
}

TEST(TrainInARoom, TakesPlayersAlongWhoPaintWhereTheyAim) {
    MapRoom room("TheTrain", 1);
    auto as = room.As(0);
    auto& player = room.Own(0);
    const Transform& car = *TheTrain_Train::Instance()->_platform;
    player.MoveTo(car.TransformPoint({0, 1.6f, 5}));
    TheTrain_Train::Instance()->StartMove();
    room.RunSeconds(6);
    ASSERT_TRUE(player.Take(HandTool::SprayPaint));
    player.LookAlong(car.Rotation() * Quaternion::Euler(50, 0, 0));
    room.RunSeconds(0.6);
    Pointer finger;
    ShootButton::Instance()->OnPointerDown(finger);
    room.RunSeconds(0.1);
    const RaycastHit aimed = Physics().Raycast(player.Eyes()->ViewportPointToRay({0.5f, 0.5f}), 3,
                                               Layer::Mask(Layer::Default), Triggers::Ignore);
    const auto& strokes = ToolMarks::Instance()->paint.GetDrawingsData();
    ASSERT_EQ(strokes.size(), 1u);
    EXPECT_LT(Vector3::Distance(strokes.front().Points.back(), aimed.point), 0.05f);
}

TEST(TrainInARoom, RunsEvenlyOnASlowLine) {
    TrainRoom room;
    room.SetLine(1, 0.3);
    {
        auto as = room.As(0);
        room.trains[0]->StartMove();
    }
    room.RunSeconds(6);
    TheTrain_Train& seen = *room.trains[1];
    for (int i = 0; i < 200; ++i) {
        const float before = seen.CurrentPathPosition();
        room.Step();
        EXPECT_NEAR(seen.WrapPathDistance(before - seen.CurrentPathPosition()), 10.0f / 60, 0.1f);
    }
}

}  // namespace
}  // namespace game
