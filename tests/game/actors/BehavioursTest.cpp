#include <gtest/gtest.h>

#include "catalogue/InteractableGravyObject.h"
#include "engine/data/Resources.h"
#include "game/actors/ActorWorld.h"
#include "game/catalogue/BuilderScene.h"
#include "game/weapons/PlayerScene.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"
#include "weapons/MyRope.h"

namespace game {
namespace {

using enum ActorBehaviorType;

CombatActorBase& PlaceAs(ActorBehaviorType behaviour, ActorWorld& world, GameObjectType type, Vector3 place) {
    CombatActorBase& actor = world.Place(type, place, Enemies);
    actor.SelectedBehaviorType = behaviour;
    return actor;
}

// A loner fights everybody, in the same way as others of its type.
TEST(Behaviours, LonersFightAsTheirKindDoes) {
    struct Case {
        GameObjectType type;
        bool fromAfar;
    };
    for (const auto& [type, fromAfar] :
         {Case{Person, false}, Case{GameObjectType::ToiletSoldier, true}, Case{GameObjectType::Stallker, true},
          Case{GameObjectType::ToiletHelicopter, true}}) {
        SCOPED_TRACE(NameOf(type));
        ActorWorld world;
        CombatActorBase& loner = PlaceAs(Loner, world, type, {0, 0, -8});
        CombatActorBase& friendOfHis = world.Spawn(Person, {0, 0, 8}, Enemies);
        loner.Activate();
        const float healthy = friendOfHis.health->currentHp;
        ASSERT_TRUE(world.RunUntil([&] { return friendOfHis.health->currentHp < healthy; }, 15));
        const float apart = Vector3::Distance(loner.transform.Position(), friendOfHis.transform.Position());
        EXPECT_EQ(apart > 8, fromAfar) << apart;
    }
}

// The second one can strike from afar, and the third one has no ragdoll.
TEST(Behaviours, AngelsGoToWhomTheyHug) {
    for (const GameObjectType type : {Person, GameObjectType::Bonnie, GameObjectType::DedevuzGray}) {
        SCOPED_TRACE(NameOf(type));
        ActorWorld world;
        CombatActorBase& angel = PlaceAs(Angel, world, type, {0, 0, -8});
        CombatActorBase& hugged = world.Spawn(Person, {0, 0, 0}, Allias);
        angel.Activate();
        for (const Vector3 place : {Vector3(0, 0, 0), Vector3(12, 0, 0)}) {
            hugged.transform.SetPosition(place);
            EXPECT_TRUE(world.RunUntil(
                [&] { return angel.IsInState({"Hug"}) && Vector3::Distance(angel.transform.Position(), place) < 3; },
                15));
        }
        EXPECT_EQ(hugged.health->currentHp, hugged.health->maxHP);
    }
}

TEST(Behaviours, WanderersAndBurnersNeverStopForGood) {
    for (const ActorBehaviorType behaviour : {Civilian, OnFire})
        for (const GameObjectType type : {Person, GameObjectType::SmurfCat, GameObjectType::ToiletCrab}) {
            SCOPED_TRACE(std::string(NameOf(type)) + " " + std::string(NameOf(behaviour)));
            ActorWorld world;
            CombatActorBase& walker = PlaceAs(behaviour, world, type, {});
            world.RunSeconds(0.6);
            walker.Activate();
            for (int stretch = 0; stretch < 8; ++stretch) {
                const Vector3 before = walker.transform.Position();
                EXPECT_TRUE(
                    world.RunUntil([&] { return Vector3::Distance(before, walker.transform.Position()) > 1; }, 8))
                    << "stretch " << stretch;
                world.RunSeconds(4);
            }
        }
}

TEST(Behaviours, WhoWasKnockedOverWalksOn) {
    ActorWorld world;
    CombatActorBase& walker = PlaceAs(Civilian, world, Person, {});
    world.RunSeconds(0.6);
    walker.Activate();
    world.RunSeconds(2);
    walker.interactableGravyObject->ActivatRagdoll();
    world.RunSeconds(1);
    walker.interactableGravyObject->GettingUp();
    ASSERT_TRUE(world.RunUntil([&] { return walker.Ragdoll()->State() == RagdollState::Animated; }));
    const Vector3 rose = walker.transform.Position();
    EXPECT_TRUE(world.RunUntil([&] { return Vector3::Distance(rose, walker.transform.Position()) > 2; }, 15));
}

// An actor that walked while he lies would drag his limbs along. If he was tied, they would whirl about.
TEST(Behaviours, WhoeverIsWokenOrThawsWhileHeLiesWalksOnlyOnceHeStands) {
    for (const bool thaws : {false, true}) {
        SCOPED_TRACE(thaws ? "thaws" : "is woken");
        ActorWorld world;
        CombatActorBase& walker = PlaceAs(Civilian, world, Person, {});
        world.RunSeconds(1);
        if (thaws) walker.Activate();
        walker.interactableGravyObject->ActivatRagdoll();
        if (thaws) walker.FreezeIce();
        world.RunSeconds(0.5);
        thaws ? walker.UnFreeze() : walker.Activate();
        const Vector3 fell = walker.transform.Position();
        world.RunSeconds(1);
        ASSERT_TRUE(walker.Ragdoll()->IsRagdolled());
        EXPECT_LT(Vector3::Distance(fell, walker.transform.Position()), 0.1f);
        walker.interactableGravyObject->GettingUp();
        EXPECT_TRUE(world.RunUntil([&] { return Vector3::Distance(fell, walker.transform.Position()) > 2; }, 15));
    }
}

// Each shot wakes all actors.
TEST(Behaviours, CreaturesThatWereKickedOverLieThoughSomebodyShoots) {
    ActorWorld world;
    CombatActorBase& walker = PlaceAs(Civilian, world, GameObjectType::SmurfCat, {});
    world.RunSeconds(1);
    walker.Activate();
    world.RunSeconds(1);
    walker.interactableGravyObject->Push({0, 0.3f, 1}, 30);
    world.RunSeconds(0.5);
    walker.Activate();
    world.RunSeconds(1.5);
    EXPECT_GT(Vector3::Angle(walker.transform.Up(), Vector3::Up), 45);
    ASSERT_TRUE(world.RunUntil([&] { return !walker.interactableGravyObject->LyingDown; }));
    const Vector3 rose = walker.transform.Position();
    EXPECT_TRUE(world.RunUntil([&] { return Vector3::Distance(rose, walker.transform.Position()) > 2; }, 15));
}

TEST(Behaviours, TheFrozenWhoWerePushedWalkOnlyOnceTheyThaw) {
    for (const GameObjectType type : {Person, GameObjectType::ToiletCrab}) {
        ActorWorld world;
        CombatActorBase& walker = PlaceAs(Civilian, world, type, {});
        world.RunSeconds(1);
        walker.FreezeIce();
        world.RunSeconds(1);
        walker.interactableGravyObject->Push({0, 0.3f, 1}, 30);
        world.RunSeconds(4);
        const Vector3 lies = walker.transform.Position();
        walker.Activate();
        world.RunSeconds(3);
        EXPECT_LT(Vector3::Distance(lies, walker.transform.Position()), 0.1f) << NameOf(type);
        walker.UnFreeze();
        EXPECT_TRUE(world.RunUntil([&] { return Vector3::Distance(lies, walker.transform.Position()) > 2; }, 15));
    }
}

TEST(Behaviours, WanderersWhoAreTiedStandUntilTheRopeIsGone) {
    for (const bool walks : {false, true}) {
        SCOPED_TRACE(walks ? "tied on his way" : "woken while he is tied");
        ActorWorld world;
        Transform& post = world.AddBox({0, 1, -6}, {0.3f, 2, 0.3f}).GetTransform();
        CombatActorBase& walker = PlaceAs(Civilian, world, Person, {});
        world.RunSeconds(0.6);
        if (walks) {
            walker.Activate();
            ASSERT_TRUE(world.RunUntil([&] { return walker.transform.Position().Length() > 1; }, 15));
        }
        auto& rope =
            *Instantiate(*Resources().Load<GameObject>("Prefabs/Tools/Rope"), Vector3(), {}).GetComponent<MyRope>();
        rope.SetStartPoint({walker.transform, walker.transform.Position() + Vector3::Up});
        ASSERT_TRUE(rope.SetEndPoint({post, post.Position()}));
        if (!walks) walker.Activate();
        world.RunSeconds(1);
        const Vector3 tied = walker.transform.Position();
        for (int i = 0; i < 8; ++i) {
            world.RunSeconds(1);
            EXPECT_LT(Vector3::Distance(tied, walker.transform.Position()), 0.3f);
        }
        Destroy(rope.gameObject);
        EXPECT_TRUE(world.RunUntil([&] { return Vector3::Distance(tied, walker.transform.Position()) > 2; }, 15));
    }
}

TEST(Behaviours, AnimalsWalkAboutInTheirPen) {
    ActorWorld world;
    for (const float side : {-4.0f, 4.0f}) {
        world.AddBox({side, 1, 0}, {0.2f, 2, 8});
        world.AddBox({0, 1, side}, {8, 2, 0.2f});
    }
    CombatActorBase& pig = world.Spawn(GameObjectType::ZoochosisPig, {}, Animals);
    pig.Activate();
    for (int stretch = 0; stretch < 12; ++stretch) {
        const Vector3 before = pig.transform.Position();
        EXPECT_TRUE(world.RunUntil([&] { return Vector3::Distance(before, pig.transform.Position()) > 1; }, 10))
            << "stretch " << stretch;
    }
    EXPECT_LT(pig.transform.Position().WithY(0).Length(), 5.6f);
}

TEST(Behaviours, AnimalsWalkOnOnceTheyAreUpAliveOrFree) {
    ActorWorld world;
    CombatActorBase& pig = world.Spawn(GameObjectType::ZoochosisPig, {}, Animals);
    const auto walksOn = [&] {
        const Vector3 place = pig.transform.Position();
        return world.RunUntil([&] { return Vector3::Distance(place, pig.transform.Position()) > 2; }, 15);
    };
    pig.Activate();
    pig.interactableGravyObject->Push({0, 0.4f, 1}, 40);
    world.RunSeconds(5);
    EXPECT_TRUE(walksOn()) << "after it was pushed over";
    pig.Die();
    world.RunSeconds(2);
    pig.ToolGunResurrect();
    EXPECT_TRUE(walksOn()) << "after it was revived";
    pig.roped = true;
    world.RunSeconds(0.5);
    pig.roped = false;
    EXPECT_TRUE(walksOn()) << "after it was tied";
}

TEST(Behaviours, NobodyGlidesAlongAfterPain) {
    ActorWorld world;
    CombatActorBase& walker = PlaceAs(Civilian, world, Person, {});
    world.RunSeconds(2.1);  // a new actor cannot burn at first
    walker.Activate();
    int glides = 0;
    for (int pain = 0; pain < 6; ++pain) {
        walker.fire.SetOnFire(0.5f, 0);
        for (int i = 0; i < 100; ++i) {
            const Vector3 before = walker.transform.Position();
            world.RunFrames(2);
            glides +=
                Vector3::Distance(before, walker.transform.Position()) > 0.03f && walker.IsInState({"mixamo_com_idle"});
        }
    }
    EXPECT_LT(glides, 12);
}

TEST(Behaviours, WhoIsToBurnBurnsOnWhateverElseGoesOut) {
    ActorWorld world;
    CombatActorBase& burner = PlaceAs(OnFire, world, Person, {});
    world.RunSeconds(2.1);
    burner.Activate();
    burner.fire.SetOnFire(0.5f, 0);
    world.RunSeconds(1.5);
    EXPECT_TRUE(burner.fireFx->ActiveSelf());
    burner.FreezeIce();
    world.RunSeconds(0.5);
    EXPECT_FALSE(burner.fireFx->ActiveSelf());
    burner.UnFreeze();
    world.RunSeconds(0.5);
    EXPECT_TRUE(burner.fireFx->ActiveSelf());
}

TEST(Behaviours, WhoIsWokenWhileHeRunsAboutBurningHuntsAfterwards) {
    ActorWorld world;
    CombatActorBase& person = world.Spawn(Person, {}, Enemies);
    CombatActorBase& foe = world.Spawn(Person, {0, 0, 15}, Allias);
    world.RunSeconds(2);
    person.health->currentHp = 1000;
    person.fire.Burn(50);
    world.RunSeconds(0.5);
    person.Activate();
    const float healthy = foe.health->currentHp;
    EXPECT_TRUE(world.RunUntil([&] { return foe.health->currentHp < healthy; }, 20));
}

TEST(Behaviours, FollowersWalkOnAfterTheyWereKnockedOverAndKeepApart) {
    PlayerScene scene;
    Navigation().BuildNow();
    std::vector<CombatActorBase*> followers;
    for (int i = 0; i < 8; ++i) {
        const Pose pose{scene.player.transform.Position() + Vector3(float(i % 2), 0, 20 + float(i)), {}};
        const auto* original = Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, Person));
        followers.push_back(Instantiate(*original, nullptr, &pose).GetComponent<CombatActorBase>());
        followers.back()->SelectedBehaviorType = GangMember;
    }
    scene.RunSeconds(1);
    for (CombatActorBase* follower : followers) follower->Activate();
    scene.RunSeconds(1.5);
    followers[0]->interactableGravyObject->ActivatRagdoll();
    scene.RunSeconds(1);
    followers[0]->interactableGravyObject->GettingUp();
    scene.RunSeconds(20);
    const auto apart = [](const Component& one, const Component& other) {
        return Vector3::Distance(one.transform.Position(), other.transform.Position());
    };
    for (const CombatActorBase* one : followers) {
        EXPECT_LT(apart(*one, scene.player), 8);
        for (const CombatActorBase* other : followers) EXPECT_TRUE(one == other || apart(*one, *other) > 0.4f);
    }
}

CombatActorBase& PlaceBeside(PlayerScene& scene, ChapterType chapter, GameObjectType type, Vector3 place) {
    const Pose pose{scene.player.transform.Position() + place, {}};
    return *Instantiate(*Resources().Load<GameObject>(TemplatePath(chapter, type)), nullptr, &pose)
                .GetComponent<CombatActorBase>();
}

TEST(Behaviours, FollowersAndHuggersDoNotBarThePlayersWay) {
    for (const auto& [chapter, type, behaviour] :
         {std::tuple(ChapterType::Allies, Person, GangMember),
          {ChapterType::Enemies, GameObjectType::Labubu_1, GangMember},  // its head is wider than its body
          {ChapterType::Enemies, GameObjectType::ToiletScientist, Angel}}) {
        SCOPED_TRACE(NameOf(type));
        PlayerScene scene;
        const Vector3 start = scene.player.transform.Position();
        for (const float side : {-1.75f, 1.75f}) scene.AddWall(start + Vector3(side, 1, 5), {2, 3, 6});
        Navigation().BuildNow();
        CombatActorBase& actor = PlaceBeside(scene, chapter, type, {0, 0, 4});
        actor.SelectedBehaviorType = behaviour;
        scene.RunSeconds(1);
        actor.Activate();
        scene.RunSeconds(1);
        scene.player.LookAlong({});
        scene.player.OnMove({0, 1});
        EXPECT_TRUE(scene.RunUntil([&] { return scene.player.transform.Position().z > start.z + 9; }, 6));
    }
}

TEST(Behaviours, FollowersAreNotSentFarAwayByAPlayerWhoIsThrownAgainstThem) {
    PlayerScene scene;
    Navigation().BuildNow();
    CombatActorBase& follower = PlaceBeside(scene, ChapterType::Allies, Person, {0, 0, 3});
    follower.SelectedBehaviorType = GangMember;
    scene.RunSeconds(1);
    follower.Activate();
    scene.RunSeconds(1);
    const Vector3 start = follower.transform.Position();
    scene.player.ApplyVelocity({0, 2, 20});
    float farthest = 0;
    scene.RunUntil(
        [&] {
            farthest = std::max(farthest, Vector3::Distance(start, follower.transform.Position()));
            return false;
        },
        3);
    EXPECT_GT(farthest, 0.5f);
    EXPECT_LT(farthest, 7);
}

TEST(Behaviours, FollowersWalkRoundParkedVehicles) {
    for (const GameObjectType type : {GameObjectType::WhiteCar, GameObjectType::Plane}) {
        SCOPED_TRACE(NameOf(type));
        PlayerScene scene;
        Navigation().BuildNow();
        const Pose place{scene.player.transform.Position() + Vector3(0, 0.1f, 10), {}};
        const Transform& vehicle =
            Instantiate(*Resources().Load<GameObject>(TemplatePath(ChapterType::Vehicles, type)), nullptr, &place)
                .GetTransform();
        CombatActorBase& follower = PlaceBeside(scene, ChapterType::Allies, Person, {0.3f, 0, 20});
        follower.SelectedBehaviorType = GangMember;
        scene.RunSeconds(2);
        const Vector3 parked = vehicle.Position();
        follower.Activate();
        EXPECT_TRUE(scene.RunUntil(
            [&] { return Vector3::Distance(follower.transform.Position(), scene.player.transform.Position()) < 6; },
            15));
        EXPECT_LT(Vector3::Distance(vehicle.Position(), parked), 0.1f);
    }
}

TEST(Behaviours, FollowersRunAfterTheCarThatThePlayerDrives) {
    for (const GameObjectType type : {GameObjectType::WhiteCar, GameObjectType::CarKamikadze}) {
        SCOPED_TRACE(NameOf(type));
        BuilderScene scene;
        Navigation().BuildNow();
        const Vector3 start = scene.player.transform.Position();
        InteractableGravyObject& car = scene.Put(type, start + Vector3(3, 0.3f, 0));
        CombatActorBase& follower = PlaceBeside(scene, ChapterType::Allies, Person, {0, 0, -3});
        follower.SelectedBehaviorType = GangMember;
        scene.RunSeconds(1);
        follower.Activate();
        ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
        car.transform.SetPosition(start + Vector3(0, 0.3f, 30));
        scene.RunSeconds(12);
        const bool staysOutside = type == GameObjectType::CarKamikadze;  // its driver steers it from afar
        const Vector3 player = staysOutside ? start : car.transform.Position();
        EXPECT_LT(Vector3::Distance(follower.transform.Position(), player), 8);
    }
}

TEST(Behaviours, MonstersReachThePlayerOnAParkedVehicleAndComeDownFromOne) {
    for (const bool playerIsOnIt : {true, false}) {
        SCOPED_TRACE(playerIsOnIt ? "the player is on it" : "the monster is on it");
        PlayerScene scene;
        Navigation().BuildNow();
        const Pose place{scene.player.transform.Position() + Vector3(0, 0.1f, 12), {}};
        Instantiate(*Resources().Load<GameObject>(TemplatePath(ChapterType::Vehicles, GameObjectType::T72)), nullptr,
                    &place);
        scene.RunSeconds(1);
        CombatActorBase& monster = PlaceBeside(scene, ChapterType::Enemies, GameObjectType::GToilet,
                                               playerIsOnIt ? Vector3(0, 0, 24) : Vector3(0, 2, 12));
        if (playerIsOnIt) scene.player.MoveTo(place.position + Vector3::Up * 2);
        scene.RunSeconds(1.5);
        monster.Activate();
        const auto& health = *scene.player.characterHealth;
        EXPECT_TRUE(scene.RunUntil([&] { return health.health < health.maxHealth; }, 15));
    }
}

TEST(Behaviours, GiantsWaitOutsideOfTheHouseThatThePlayerIsIn) {
    PlayerScene scene;
    Navigation().BuildNow();
    CombatActorBase& giant = PlaceBeside(scene, ChapterType::Allies, GameObjectType::TitanCameraMan, {0, 0, 25});
    giant.SelectedBehaviorType = GangMember;
    LocalPlayer::Instance()->maxUnitHeight = 3;
    scene.RunSeconds(1);
    giant.Activate();
    const auto distance = [&] {
        return Vector3::Distance(giant.transform.Position(), scene.player.transform.Position());
    };
    scene.RunSeconds(5);
    EXPECT_GT(distance(), 24);
    LocalPlayer::Instance()->maxUnitHeight = 100;
    EXPECT_TRUE(scene.RunUntil([&] { return distance() < 10; }, 15));
}

TEST(Behaviours, GangMembersComeBackWhenTheirFoeIsGone) {
    PlayerScene scene;
    Navigation().BuildNow();
    CombatActorBase& member = PlaceBeside(scene, ChapterType::Allies, Person, {0, 0, 3});
    member.SelectedBehaviorType = GangMember;
    CombatActorBase& foe = PlaceBeside(scene, ChapterType::Enemies, GameObjectType::ToiletScientist, {0, 0, 22});
    scene.RunSeconds(1);
    foe.health->currentHp = 1e6f;
    member.health->currentHp = 1e6f;
    member.Activate();
    ASSERT_TRUE(scene.RunUntil([&] { return member.isFighting; }, 15));
    foe.Remove();
    const auto apart = [&] {
        return Vector3::Distance(member.transform.Position(), scene.player.transform.Position());
    };
    EXPECT_GT(apart(), 12);
    EXPECT_TRUE(scene.RunUntil([&] { return apart() < 8; }, 15));
    scene.RunSeconds(3);
    EXPECT_EQ(member.anim->GetFloat("Blend"), 0) << "it steps on the spot";
}

TEST(Behaviours, GangMembersKeepOffThePlayerHoweverLargeTheyAre) {
    BuilderScene scene;
    Navigation().BuildNow();
    CombatActorBase& giant = *scene.Put(GameObjectType::BusEater, {0, 0.1f, 25}).combatActor;
    giant.size.SetScale(Vector3::One * 3);
    giant.SetCurrentBehaviour(ActorBehaviorType::GangMember);
    giant.Activate();
    scene.RunSeconds(12);
    const Vector3 place = scene.player.transform.Position();
    scene.RunSeconds(3);
    EXPECT_LT(Vector3::Distance(scene.player.transform.Position(), place), 0.1f) << "the giant pushes the player along";
}

}  // namespace
}  // namespace game
