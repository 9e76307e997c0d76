// Tests things that pull, lift, blow and shock: balloons, black holes, fans, tornadoes, electric puddles.
#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "game/catalogue/BuilderScene.h"
#include "game/online/BuildersRoom.h"
#include "game/world/ThingOfMap.h"
#include "player/CharacterHealth.h"
#include "player/DeathObject.h"
#include "player/LocalPlayer.h"
#include "player/SlowMoButton.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/IVehicle.h"
#include "weapons/BalloonGun.h"
#include "weapons/MyRope.h"
#include "weapons/Rail.h"
#include "world/Balloon.h"
#include "world/BlackHole.h"
#include "world/Bomb.h"

namespace game {
namespace {

using Ombrevo::Kestrune::WeaponType;

void Tie(InteractableGravyObject& thing, int count) {
    for (int i = 0; i < count; ++i) {
        Transform* part = thing.rootBone ? thing.rootBone.Get() : &thing.transform;
        const float turn = float(i) * 2.4f;
        BalloonGun::SetUpBallon(*part,
                                thing.transform.Position() + Vector3(std::sin(turn), 1.4f, std::cos(turn)) * 0.6f);
    }
}

TEST(Balloons, HangCalmlyAlsoOnGiants) {
    BuilderScene scene;
    InteractableGravyObject& giant = scene.Put(GameObjectType::CameraMan, {0, 0, 6});
    for (int i = 0; i < 4; ++i) giant.combatActor->ChangeScale(true);
    for (int i = 0; i < 8; ++i) {
        Tie(giant, 1);
        scene.RunSeconds(0.5);
    }
    float fastest = 0;
    for (int i = 0; i < 120; ++i) {
        scene.RunFrames(1);
        for (const auto& balloon : giant.baloons) fastest = std::max(fastest, balloon->balloonRb->Velocity().Length());
    }
    EXPECT_LT(fastest, 100);
}

TEST(Balloons, StayAboveACarThatRollsWhileTheyAreTiedToIt) {
    BuilderScene scene;
    InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {0, 0.1f, 10});
    car.rb->SetVelocity({0, 0, 12});
    Tie(car, 4);
    scene.RunSeconds(5);
    ASSERT_GT(car.transform.Position().z, 20);
    for (const Ref<Balloon>& balloon : car.baloons)
        EXPECT_LT(Vector3::Distance(balloon->transform.Position(), balloon->balloonRb->Position()), 6);
}

TEST(Balloons, LiftAPersonAsFastInSlowMotion) {
    float height[2];  // at the usual speed, in slow motion
    for (const bool slow : {false, true}) {
        BuilderScene scene;
        InteractableGravyObject& person = scene.Put(GameObjectType::CameraMan, {0, 0, 10});
        Tie(person, 3);
        if (slow) FindComponent<SlowMoButton>(true)->SlowMo();
        scene.RunRealSeconds(slow ? 25 : 2.5);
        height[slow] = person.rootBone->Position().y;
    }
    EXPECT_GT(height[false], 1.5f);
    EXPECT_NEAR(height[true], height[false], 0.7f);
}

TEST(Balloons, LiftAPersonAndACarUntilTheyAreShotAway) {
    BuilderScene scene;
    struct Case {
        GameObjectType type;
        int tooFew, enough;
    };
    float x = -20;
    for (const auto& [type, tooFew, enough] :
         {Case{GameObjectType::CameraMan, 1, 4}, Case{GameObjectType::WhiteCar, 8, 24}}) {
        InteractableGravyObject& thing = scene.Put(type, {x += 20, 0.1f, 20});
        Transform& body = thing.rootBone ? *thing.rootBone : thing.transform;
        const float ground = body.Position().y;
        Tie(thing, tooFew);
        scene.RunSeconds(3);
        EXPECT_LT(body.Position().y, ground + 0.5f) << thing.Name();
        Tie(thing, enough - tooFew);
        EXPECT_EQ(int(thing.baloons.size()), enough);
        scene.RunSeconds(6);
        EXPECT_GT(body.Position().y, ground + 2) << thing.Name();
        // Each shot takes one balloon away.
        while (!thing.baloons.empty()) {
            const size_t before = thing.baloons.size();
            Hittable::Strike(*thing.baloons.front()->balloonRb, {});
            ASSERT_EQ(thing.baloons.size(), before - 1);
        }
        scene.RunSeconds(16);
        EXPECT_LT(body.Position().y, ground + 1) << thing.Name();
    }
    EXPECT_TRUE(FindComponents<Balloon>().empty());
}

TEST(Balloons, LiftGiantsToo) {
    for (const GameObjectType type : {GameObjectType::TitanCameraMan, GameObjectType::WatchmanDoom}) {
        BuilderScene scene;
        InteractableGravyObject& giant = scene.Put(type, {0, 0, 14});
        const float hips = giant.rootBone->Position().y;
        Tie(giant, int(giant.height) + 1);
        scene.RunSeconds(10);
        EXPECT_GT(giant.rootBone->Position().y, hips + 1) << NameOf(type);
    }
}

TEST(Balloons, AsManyAsAMonsterIsMetresHighLiftItAndOneLessLetsItWalkOn) {
    for (const GameObjectType type :
         {GameObjectType::HuggyWaggy, GameObjectType::DeerEater_02, GameObjectType::SonicGodzilla}) {
        SCOPED_TRACE(NameOf(type));
        BuilderScene scene;
        CharacterHealth::Instance()->immortalForever = true;
        InteractableGravyObject& monster = scene.Put(type, {0, 0, 16});
        ASSERT_EQ(monster.height, std::round(monster.height));
        monster.combatActor->Activate();
        scene.RunSeconds(0.1);
        const float hips = monster.rootBone->Position().y;
        Tie(monster, int(monster.height));
        scene.RunSeconds(6);
        EXPECT_GT(monster.rootBone->Position().y, hips + 1);
        monster.baloons.back()->Pop();
        EXPECT_TRUE(scene.RunUntil([&] { return !monster.combatActor->mind.IsInterrupted(); }, 20));
    }
}

TEST(Balloons, LiftCreaturesAndFlyersUntilTheyPop) {
    for (const GameObjectType type : {GameObjectType::ToiletCrab, GameObjectType::DedevuzGreen, GameObjectType::Ufo}) {
        SCOPED_TRACE(NameOf(type));
        BuilderScene scene;
        CharacterHealth::Instance()->immortalForever = true;
        InteractableGravyObject& thing = scene.Put(type, {0, 0, 14});
        thing.combatActor->Activate();
        scene.RunSeconds(2);
        const float before = thing.transform.Position().y;
        Tie(thing, int(thing.height) + 1);
        scene.RunSeconds(6);
        const float lifted = thing.transform.Position().y - before;
        EXPECT_GT(lifted, 2);
        EXPECT_LT(lifted, 10);
        thing.RemoveAllBaloons();
        scene.RunSeconds(6);
        EXPECT_LT(thing.transform.Position().y, before + 5);
        EXPECT_TRUE(thing.combatActor->isActive);
    }
}

TEST(Balloons, PopWhenTheirCreatureIsGluedOntoAVehicle) {
    BuilderScene scene;
    InteractableGravyObject& pig = scene.Put(GameObjectType::ZoochosisPig, {0, 0, 8});
    Tie(pig, 1);
    scene.RunSeconds(2);
    auto* vehicle = scene.Put(GameObjectType::PlatformCar, {6, 0, 8}).GetComponent<IVehicle>();
    GameObjectManager::ConnectPropsToPlatform(*vehicle, pig.gameObject);
    scene.RunSeconds(3);
    EXPECT_FALSE(FindComponent<Balloon>()) << "it flies off on an endless string";
}

TEST(Balloons, AndARopeLetAPersonGoOnlyWhenBothAreGone) {
    for (const bool popsFirst : {false, true}) {
        SCOPED_TRACE(popsFirst ? "the balloons pop first" : "the rope is removed first");
        BuilderScene scene;
        InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {0, 0, 8});
        InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, {3, 0, 8});
        auto& rope = *Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
        rope.SetStartPoint({man.transform, man.transform.Position()});
        ASSERT_TRUE(rope.SetEndPoint({fridge.transform, fridge.transform.Position()}));
        Tie(man, 3);
        scene.RunSeconds(1);
        const auto removeRope = [&] { Destroy(rope.gameObject); };
        popsFirst ? man.RemoveAllBaloons() : removeRope();
        scene.RunSeconds(1);
        EXPECT_TRUE(man.combatActor->roped);
        popsFirst ? removeRope() : man.RemoveAllBaloons();
        scene.RunSeconds(8);
        EXPECT_FALSE(man.combatActor->roped);
        EXPECT_FALSE(man.combatActor->mind.IsInterrupted()) << "he never walks again";
    }
}

TEST(Balloons, TooFewOfThemDoNotKeepATiedMonsterOnTheGround) {
    for (const GameObjectType type : {GameObjectType::ToiletCrab, GameObjectType::ZoochosisPig}) {
        SCOPED_TRACE(NameOf(type));
        BuilderScene scene;
        CharacterHealth::Instance()->immortalForever = true;
        InteractableGravyObject& monster = scene.Put(type, {0, 0, 9});
        InteractableGravyObject& barrel = scene.Put(GameObjectType::Barrel, {5, 0, 9});
        monster.combatActor->Activate();
        auto& rope = *Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
        rope.SetStartPoint({monster.transform, monster.transform.Position()});
        ASSERT_TRUE(rope.SetEndPoint({barrel.transform, barrel.transform.Position()}));
        Tie(monster, 1);
        scene.RunSeconds(1);
        monster.Push({1, 0.5f, 0}, 1);
        ASSERT_TRUE(monster.LyingDown);
        EXPECT_TRUE(scene.RunUntil([&] { return !monster.LyingDown; }, 15));
    }
}

// Balloons lift a monster only when they are tied to it, not when it becomes small enough for them.
TEST(Balloons, DoNotKeepAMonsterOnTheGroundThatWasMadeSmaller) {
    BuilderScene scene;
    CharacterHealth::Instance()->immortalForever = true;
    InteractableGravyObject& pig = scene.Put(GameObjectType::ZoochosisPig, {0, 0, 9});
    pig.combatActor->Activate();
    Tie(pig, 1);
    for (int i = 0; i < 5; ++i) pig.ChangeScale(false);
    scene.RunSeconds(1);
    ASSERT_TRUE(pig.Floats());
    pig.Push({1, 0.5f, 0}, 1);
    ASSERT_TRUE(pig.LyingDown);
    EXPECT_TRUE(scene.RunUntil([&] { return !pig.LyingDown; }, 15));
}

TEST(Balloons, AreNotTiedToWhatTakesNone) {
    BuilderScene scene;
    for (const GameObjectType type : {GameObjectType::Chair, GameObjectType::Banana}) {
        InteractableGravyObject& thing = scene.Put(type, {0, 0.1f, 20});
        Tie(thing, 1);
        EXPECT_TRUE(thing.baloons.empty()) << thing.Name();
        DestroyNow(thing.gameObject);
    }
    InteractableGravyObject& bomb = scene.Put(GameObjectType::GBU12, {0, 0.5f, 20});
    scene.RunSeconds(0.5);  // until the bomb has settled
    Tie(bomb, 7);
    EXPECT_TRUE(bomb.GetComponent<Bomb>()->rotateOnFall);
    Tie(bomb, 1);
    EXPECT_FALSE(bomb.GetComponent<Bomb>()->rotateOnFall);
}

TEST(Balloons, AreTiedToWhatThePlayerLooksAtAndNotToPeopleBehindIt) {
    BuilderScene scene;
    const Vector3 place = scene.player.transform.Position();
    InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, place + Vector3(0, 0, 12));
    Ombrevo::Kestrune::Weapon& gun = scene.Take(Ombrevo::Kestrune::WeaponType::BaloonGun);
    scene.LookAt(man.transform.Position() + Vector3(0.6f, 1, 0));
    gun.Fire(1);
    EXPECT_EQ(man.baloons.size(), 1u) << "the aim is only a little beside him";
    InteractableGravyObject& barrel = scene.Put(GameObjectType::Barrel, place + Vector3(0, 0, 5));
    scene.LookAt(barrel.transform.Position() + Vector3::Up * 0.5f);
    gun.Fire(1);
    EXPECT_EQ(barrel.baloons.size(), 1u);
    scene.AddWall(place + Vector3(0, 1, 8), {4, 6, 0.2f});
    scene.LookAt(place + Vector3(0, 1.7f, 8));
    gun.Fire(1);
    EXPECT_EQ(man.baloons.size(), 1u);
}

TEST(BlackHole, SwallowsWhatComesNearAndLetsTheRestGo) {
    BuilderScene scene;
    const Vector3 place(0, 0, 40);
    const Ref<GameObject> near[] = {scene.Put(GameObjectType::CameraMan, place + Vector3(4, 0.1f, 0)).gameObject,
                                    scene.Put(GameObjectType::WhiteCar, place + Vector3(-6, 0.1f, 0)).gameObject,
                                    scene.Put(GameObjectType::Barrel, place + Vector3(0, 0.1f, 5)).gameObject,
                                    scene.Put(GameObjectType::ZoochosisPig, place + Vector3(4, 0.1f, 4)).gameObject,
                                    Instantiate(*Resources().Load<GameObject>("PrefabsForLoad/RepoItems/Microwave"),
                                                place + Vector3(0, 0.1f, -5), Quaternion::Identity)};
    const Ref<GameObject> far = scene.Put(GameObjectType::CameraMan, place + Vector3(25, 0.1f, 0)).gameObject;
    const GameObject* original = GameObjectManager::Instance()->blackHole.Get();
    ASSERT_TRUE(original);
    const Ref<GameObject> hole = Instantiate(*original, place, Quaternion::Identity);
    scene.RunSeconds(8);
    for (const auto& each : near) EXPECT_FALSE(each) << each->name;
    EXPECT_TRUE(far && hole);
    scene.RunSeconds(6);
    EXPECT_FALSE(hole);

    // The player is drawn in too, and dies once.
    scene.player.MoveTo({5, 0.1f, 60});
    Instantiate(*original, Vector3(0, 0, 60), Quaternion::Identity);
    CharacterHealth& health = *scene.player.characterHealth;
    health.immortal = false;
    int deaths = 0;
    health.OnDied.Add([&] { ++deaths; });
    scene.RunSeconds(11);
    EXPECT_TRUE(health.died);
    EXPECT_EQ(deaths, 1);
}

TEST(BlackHole, AlsoSwallowsTheSecondOfTwoMonstersOnARail) {
    BuilderScene scene;
    const Ref first(scene.Put(GameObjectType::HuggyWaggy, {-6, 0, 9})),
        second(scene.Put(GameObjectType::ZoochosisPig, {6, 0, 9}));
    auto& rail = *Instantiate(*GameObjectManager::Instance()->railPrefab).GetComponent<Rail>();
    ASSERT_TRUE(rail.TrySetFirstPoint({first->transform, first->transform.Position()}) &&
                rail.TrySetSecondPoint({second->transform, second->transform.Position()}));
    Instantiate(*GameObjectManager::Instance()->blackHole, Vector3(-11, 0, 12), Quaternion::Identity);
    EXPECT_TRUE(scene.RunUntil([&] { return !first; }, 4));
    EXPECT_TRUE(scene.RunUntil([&] { return !second; }, 6));
}

// People on whom the tornado appears are thrown out, too: none sticks to its funnel.
TEST(Wind, ATornadoWhirlsPeopleUpAndThrowsThemOutInOnePiece) {
    const Vector3 middle(0, 0.1f, 20);
    for (const GameObjectType type : {GameObjectType::CameraMan, GameObjectType::ToiletCrab})
        for (const Vector3 from : {Vector3(0, 0, 0.3f), {1.5f, 0, 0}, {0, 0, 2}}) {
            SCOPED_TRACE(std::string(NameOf(type)) + ", " + std::to_string(from.Length()) + " m away");
            BuilderScene scene;
            InteractableGravyObject& victim = scene.Put(type, middle + from);
            scene.Put(GameObjectType::Tornado, middle);
            const Transform& body = victim.rootBone ? *victim.rootBone : victim.transform;
            float highest = 0;
            for (int i = 0; i < 360; ++i) {
                scene.RunFrames(1);
                highest = std::max(highest, body.Position().y);
            }
            EXPECT_GT(highest, 2);
            EXPECT_LT(highest, 20);
            const float away = (body.Position() - middle).WithY(0).Length();
            EXPECT_GT(away, 5);
            EXPECT_LT(away, 40);
            EXPECT_LT(Stretch(victim), 0.2f);
        }
    BuilderScene scene;
    scene.player.MoveTo(middle + Vector3(0.2f, 0, -1.5f));
    scene.Put(GameObjectType::Tornado, middle);
    EXPECT_TRUE(scene.RunUntil([&] { return scene.player.transform.Position().y > 5; }, 5)) << "nor does the player";
}

// Puts the player into the vehicle or onto the mount.
void GetOnto(BuilderScene& scene, InteractableGravyObject& thing) {
    scene.player.MoveTo(thing.transform.Position() + Vector3(3, 0.1f, 0));
    scene.RunSeconds(0.5);
    ASSERT_TRUE(thing.GetComponentInChildren<CarEnterTrigger>(true)->TryEnterCar());
    scene.RunSeconds(1);
}

TEST(BlackHole, SwallowsCraftAndMountsWithThePlayerOnThem) {
    for (const GameObjectType type :
         {GameObjectType::Quadcopter, GameObjectType::TornadoVehicle, GameObjectType::TitanCameraMan}) {
        BuilderScene scene;
        const Ref thing(scene.Put(type, {0, 0.1f, 20}));
        GetOnto(scene, *thing);
        Instantiate(*GameObjectManager::Instance()->blackHole, Vector3(0, 0, 27), Quaternion::Identity);
        EXPECT_TRUE(scene.RunUntil([&] { return !thing; }, 5)) << NameOf(type);
    }
}

TEST(BlackHole, WhoeverEscapesItHuntsOn) {
    for (const GameObjectType type : {GameObjectType::AngryMunci, GameObjectType::CameraMan}) {
        SCOPED_TRACE(NameOf(type));
        BuilderScene scene;
        CombatActorBase& actor = *scene.Put(type, {0, 0, 12}).combatActor;
        actor.Activate();
        const Ref<GameObject> hole =
            Instantiate(*GameObjectManager::Instance()->blackHole, Vector3(9, 0, 14), Quaternion::Identity);
        ASSERT_TRUE(scene.RunUntil([&] { return !actor.isActive; }));
        Destroy(*hole);
        EXPECT_TRUE(scene.RunUntil([&] { return actor.isActive; }, 20));
    }
}

TEST(Wind, BlowsLooseThingsAndThePlayerAway) {
    BuilderScene scene;
    const Transform& rotor = *scene.Put(GameObjectType::Fan, {0, 0.1f, 40}).transform.Find("Rotor");
    const Quaternion before = rotor.Rotation();
    scene.RunFrames(3);
    EXPECT_GT(Quaternion::Angle(rotor.Rotation(), before), 20) << "the fan stands still";
    InteractableGravyObject& person = scene.Put(GameObjectType::CameraMan, {0, 0.1f, 43});
    scene.RunSeconds(3);
    EXPECT_GT(person.rootBone->Position().z, 46);
    scene.player.MoveTo({0.3f, 0.1f, 43});
    scene.RunSeconds(2);
    EXPECT_GT(scene.player.transform.Position().z, 45);

    scene.Put(GameObjectType::Tornado, {60, 0.1f, 40});
    InteractableGravyObject& victim = scene.Put(GameObjectType::CameraMan, {62, 0.1f, 40});
    float highest = 0;
    for (int i = 0; i < 40; ++i) {
        scene.RunSeconds(0.1);
        highest = std::max(highest, victim.rootBone->Position().y);
    }
    EXPECT_GT(highest, 3);
}

TEST(Wind, LeavesMountsOnTheirFeet) {
    for (const GameObjectType trap : {GameObjectType::Fan, GameObjectType::Tornado}) {
        BuilderScene scene;
        InteractableGravyObject& mount = scene.Put(GameObjectType::SpiderSpeaker, {0, 0.1f, 20});
        GetOnto(scene, mount);
        Destroy(scene.Put(trap, {0, 0.1f, 16}).gameObject);
        scene.RunSeconds(3);
        const Vector3 place = mount.transform.Position();
        Input().Press(Key::W);
        scene.RunSeconds(2);
        EXPECT_GT(Vector3::Distance(mount.transform.Position(), place), 10) << NameOf(trap);
    }
}

TEST(Wind, BlownOverPeopleGetUpAgain) {
    for (const GameObjectType type : {GameObjectType::AngryMunci, GameObjectType::GToilet, GameObjectType::Afton})
        for (const float distance : {1.4f, 3.5f}) {
            BuilderScene scene;
            const Ref<InteractableGravyObject> blown(scene.Put(type, {0, 0.1f, 8}));
            scene.Put(GameObjectType::Fan, {0, 0.1f, 8 - distance});
            scene.RunSeconds(12);
            ASSERT_TRUE(blown);
            EXPECT_GT(blown->transform.Up().y, 0.9f) << NameOf(type) << " from " << distance;
        }
}

// A sofa consists of thirteen solids, a bottle of a single one, which lies low.
TEST(Wind, CarriesThingsAsFarWhateverTheyAreMadeOf) {
    for (const GameObjectType type : {GameObjectType::Sofa, GameObjectType::WaterBottle}) {
        SCOPED_TRACE(NameOf(type));
        BuilderScene scene;
        scene.Put(GameObjectType::Fan, {0, 0.1f, 20});
        const Transform& blown = scene.Put(type, {0, 0.1f, 23}).transform;
        scene.RunSeconds(5);
        EXPECT_GT(blown.Position().z, 30);
        EXPECT_LT(blown.Position().z, 50);

        const Transform& lifted = scene.Put(type, {61.5f, 0.1f, 20}).transform;
        scene.Put(GameObjectType::Tornado, {60, 0.1f, 20});
        float highest = 0;
        for (int i = 0; i < 300; ++i) {
            scene.RunFrames(1);
            highest = std::max(highest, lifted.Position().y);
        }
        EXPECT_GT(highest, 1);
        EXPECT_LT(highest, 15);
    }
}

TEST(Wind, ATornadoLiftsThingsNoHigherInSlowMotion) {
    BuilderScene scene;
    const Transform& fridge = scene.Put(GameObjectType::Fridge, {2, 0.1f, 20}).transform;
    scene.RunSeconds(0.5);
    FindComponent<SlowMoButton>(true)->SlowMo();
    scene.Put(GameObjectType::Tornado, {0, 0.1f, 20});
    scene.RunRealSeconds(20);
    EXPECT_GT(fridge.Position().y, 1);
    EXPECT_LT(fridge.Position().y, 15);
}

TEST(Wind, ATornadoAlsoLiftsHeavyFurnitureOfTheMap) {
    BuilderScene scene;
    const Transform& fridge = AddThingOfMap("fridge", 70, {2, 0.1f, 20}).transform;
    scene.RunSeconds(2);
    scene.Put(GameObjectType::Tornado, {0, 0.1f, 20});
    EXPECT_TRUE(scene.RunUntil([&] { return fridge.Position().y > 3; }, 10));
}

TEST(Wind, ATornadoLiftsWhatIsPlacedInItNoHigher) {
    BuilderScene scene;
    scene.Put(GameObjectType::Tornado, {0, 0.1f, 20});
    const Transform& bottle = scene.Put(GameObjectType::WaterBottle, {2, 0.1f, 20}).transform;
    float highest = 0;
    for (int frame = 0; frame < 400; ++frame) {
        scene.RunFrames(1);
        highest = std::max(highest, bottle.Position().y);
    }
    EXPECT_GT(highest, 1);
    EXPECT_LT(highest, 15);
}

// Metres from a fan to which it blows the player who stands before it.
template <class Scene> float WayBeforeAFan(Scene& world, Vector3 fan, float scale, float step) {
    LocalPlayer& player = *LocalPlayer::Instance();
    player.MoveTo(fan + Vector3(0, 0, 3));
    Time().SetScale(scale);
    Time().SetPhysicsStep(step);
    for (int i = 0; i < 1800; ++i) world.Step(1.0 / 60);
    return player.TargetTransform().Position().z - fan.z;
}

TEST(Wind, BlowsThePlayerNoFartherInSlowMotion) {
    float alone[2], inRoom[2];  // at the usual speed, in slow motion
    for (const bool slow : {false, true}) {
        {
            BuilderScene scene;
            scene.Put(GameObjectType::Fan, {0, 0.1f, 20});
            alone[slow] = WayBeforeAFan(scene, {0, 0.1f, 20}, slow ? 0.25f : 1, 0.02f);
        }
        BuildersRoom room(1);
        room.Place(0, GameObjectType::Fan, {0, 0, 8});
        auto as = room.As(0);
        inRoom[slow] = WayBeforeAFan(room, {0, 0.1f, 8}, slow ? 0.1f : 1, slow ? 0.002f : 0.02f);
    }
    EXPECT_NEAR(alone[true], alone[false], 2);
    EXPECT_NEAR(inRoom[true], inRoom[false], 2);
}

// Long bombs stick where they land.
TEST(Wind, ATornadoLiftsLongBombsWithoutSettingThemOff) {
    for (const GameObjectType type : {GameObjectType::CatUxo, GameObjectType::GBU12, GameObjectType::Tomahawk})
        for (const bool sticks : {false, true}) {
            SCOPED_TRACE(std::string(NameOf(type)) + (sticks ? " that sticks" : " that lies"));
            BuilderScene scene;
            const Ref<InteractableGravyObject> bomb(scene.Put(type, {2, 0.1f, 20}));
            if (sticks) {
                bomb->transform.SetPosition({2, 2.2f, 20});
                scene.RunSeconds(2);
                ASSERT_TRUE(bomb && bomb->rb->IsKinematic());
            }
            scene.Put(GameObjectType::Tornado, {0, 0.1f, 20});
            EXPECT_TRUE(scene.RunUntil([&] { return !bomb || bomb->transform.Position().y > 4; }, 5));
            EXPECT_TRUE(bomb);
        }
}

TEST(ElectricPuddle, ShocksTheLivingWhileTheyStandInIt) {
    BuilderScene scene;
    scene.Put(GameObjectType::ElectricPuddle, {0, 0.1f, 40});
    InteractableGravyObject& person = scene.Put(GameObjectType::CameraMan, {0, 0.4f, 40});
    CombatActorBase& actor = *person.combatActor;
    scene.RunSeconds(1);
    const float before = actor.health->currentHp;
    EXPECT_TRUE(actor.electric);
    EXPECT_TRUE(actor.IsInState({"Electric"})) << "he trembles";
    Destroy(scene.Put(GameObjectType::ElectricPuddle, {1, 0.1f, 40}).gameObject);
    scene.RunFrames(2);
    EXPECT_TRUE(actor.electric) << "the first puddle is still there";
    for (const double frames : {30.0, 90.0}) {  // the harm is the same at every frame rate
        const float start = actor.health->currentHp;
        scene.RunFrames(int(frames * 2), 1 / frames);
        EXPECT_NEAR(start - actor.health->currentHp, 12, 0.5f);
    }
    actor.transform.SetPosition({10, 0.1f, 40});
    scene.RunSeconds(0.3);
    EXPECT_FALSE(actor.electric);
    EXPECT_TRUE(actor.StandsIdle());
    const float after = actor.health->currentHp;
    EXPECT_LT(after, before);
    scene.RunSeconds(1);
    EXPECT_EQ(actor.health->currentHp, after);

    CharacterHealth& player = *scene.player.characterHealth;
    player.health = 100;
    scene.player.MoveTo({0, 0.4f, 40});
    scene.RunSeconds(2);
    EXPECT_NEAR(player.health, 90, 1.5f);
    FindComponent<SlowMoButton>(true)->SlowMo();
    scene.RunRealSeconds(20);  // two seconds of the game
    EXPECT_NEAR(player.health, 80, 1.5f);
}

TEST(KillArea, TakesThePlayerOnce) {
    BuilderScene scene;
    const Pose pose{scene.player.transform.Position(), {}};
    CharacterHealth& health = *scene.player.characterHealth;
    health.immortalForever = true;  // as with the free camera
    int deaths = 0;
    health.OnDied.Add([&] { ++deaths; });
    const auto* original = Resources().Load<GameObject>("Prefabs/World/KillArea");
    GameObject& harmless = Instantiate(*original, nullptr, &pose);
    scene.RunSeconds(0.5);
    EXPECT_FALSE(scene.player.DiedFromFall);
    Destroy(harmless);
    health.immortalForever = false;
    Instantiate(*original, nullptr, &pose);
    scene.RunSeconds(0.5);
    EXPECT_EQ(deaths, 1);
    EXPECT_TRUE(scene.player.DiedFromFall);
}

TEST(Traps, LeaveEachOtherStanding) {
    BuilderScene scene;
    CharacterHealth::Instance()->immortalForever = true;
    float x = 0;
    for (const auto& [first, second] : {std::pair{GameObjectType::Fan, GameObjectType::Fan},
                                        {GameObjectType::Fan, GameObjectType::ElectricPuddle},
                                        {GameObjectType::Tornado, GameObjectType::Tornado}}) {
        scene.Put(first, {x += 20, 0.05f, 20});
        const Transform& trap = scene.Put(second, {x, 0.05f, 24}).transform;
        const Vector3 place = trap.Position();
        scene.RunSeconds(4);
        EXPECT_LT(Vector3::Distance(trap.Position(), place), 0.1f) << NameOf(first) << " and " << NameOf(second);
    }
}

TEST(KillArea, LeavesADriverDead) {
    BuilderScene scene;
    auto& car = *scene.Put(GameObjectType::WhiteCar, {0, 0.3f, 8}).GetComponent<Trundor::CarController>();
    ViewController::Instance()->ActivateCar(car);
    scene.RunSeconds(1);
    scene.player.characterHealth->immortal = false;
    const Pose pose{car.transform.Position(), {}};
    Instantiate(*Resources().Load<GameObject>("Prefabs/World/KillArea"), nullptr, &pose);
    scene.RunSeconds(1);
    EXPECT_FALSE(scene.player.IsAlive());
    EXPECT_TRUE(scene.player.DiedFromFall);
    EXPECT_FALSE(scene.player.gameObject.ActiveInHierarchy()) << "he stands behind the death screen";
    EXPECT_TRUE(FindComponent<DeathObject>()) << "his corpse isn't shown";
}

TEST(KillArea, TakesThePlayerInATornadoOrAnAircraft) {
    for (const GameObjectType type : {GameObjectType::TornadoVehicle, GameObjectType::Quadcopter}) {
        SCOPED_TRACE(NameOf(type));
        BuilderScene scene;
        InteractableGravyObject& vehicle = scene.Put(type, {0, 0.1f, 10});
        GetOnto(scene, vehicle);
        scene.player.characterHealth->immortal = false;
        const Pose pose{vehicle.transform.Position(), {}};
        Instantiate(*Resources().Load<GameObject>("Prefabs/World/KillArea"), nullptr, &pose);
        scene.RunSeconds(0.5);
        EXPECT_FALSE(scene.player.IsAlive());
        EXPECT_TRUE(scene.player.DiedFromFall);
    }
}

}  // namespace
}  // namespace game
