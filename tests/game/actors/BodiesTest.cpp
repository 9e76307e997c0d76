#include <gtest/gtest.h>

#include "actors/ActorActiveSound.h"
#include "actors/ActorAnimator.h"
#include "actors/AreaBlow.h"
#include "actors/SeenBounds.h"
#include "catalogue/BonesAdjustmentSet.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/RagdollFigure.h"
#include "content/CharacterEditor.h"
#include "core/Format.h"
#include "core/Hit.h"
#include "engine/anim/HumanBones.h"
#include "engine/audio/AudioSource.h"
#include "engine/data/Files.h"
#include "engine/physics/Body.h"
#include "engine/physics/FixedJoint.h"
#include "engine/physics/MovingFloor.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "game/actors/ActorWorld.h"
#include "game/catalogue/BuilderScene.h"
#include "game/weapons/PlayerScene.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "scene/BonesStimulator.h"
#include "services/GameMapEventsSender.h"
#include "weapons/BalloonGun.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/Rail.h"
#include "weapons/Weld.h"

namespace game {
namespace {

// The dead lie still on the ground, though other actors run across them.
TEST(Bodies, TheDeadAreNotTroddenIntoTheGround) {
    ActorWorld world;
    CombatActorBase& dead = world.Place(Person, {0, 0, 0}, Animals);
    CombatActorBase& bait = world.Place(Person, {0, 0, 14}, Allias);
    std::vector<Ref<CombatActorBase>> runners;
    for (int i = 0; i < 6; ++i)
        runners.emplace_back(world.Place(Person, {float(i % 3) * 0.7f - 0.7f, 0, -8 - float(i)}, Enemies));
    world.RunSeconds(1);
    bait.health->currentHp = 1e6f;
    dead.Die();
    world.RunSeconds(1);
    for (int way = 0; way < 4; ++way) {
        bait.transform.SetPosition({0, 0, way % 2 ? -14.0f : 14.0f});
        for (const auto& runner : runners) {
            runner->StopFighting();
            runner->Activate();
        }
        world.RunSeconds(7);
    }
    for (const auto& runner : runners) runner->Deactivate();
    world.RunSeconds(3);
    for (const auto& limb : dead.Ragdoll()->rigidBodies) {
        EXPECT_GT(limb->WorldCenterOfMass().y, 0.03f) << limb->Name();
        EXPECT_LT(limb->WorldCenterOfMass().y, 0.6f) << limb->Name();
        EXPECT_LT(limb->Velocity().Length(), 0.1f) << limb->Name();
        EXPECT_LT(limb->AngularVelocity().Length(), 0.3f) << limb->Name();
    }
}

// Otherwise it would lie on their heads, or be pressed into the ground.
TEST(Bodies, ADeadCreatureFallsToTheGroundBetweenTheLiving) {
    ActorWorld world;
    std::vector<CombatActorBase*> living;
    for (const float side : {-0.6f, 0.6f})
        living.push_back(&world.Place(GameObjectType::ToiletScientist, {side, 0, 0}, Animals));
    CombatActorBase& dead = world.Spawn(GameObjectType::ToiletWoman, {10, 0, 0}, Animals);
    dead.transform.SetPosition({0, 4, 0});
    dead.Die();
    world.RunSeconds(5);
    EXPECT_NEAR(dead.deathCollider->GetBounds().Min().y, 0, 0.1f);
    dead.interactableGravyObject->SetHolded(true);
    for (const CombatActorBase* each : living)
        EXPECT_FALSE(Physics().IsCollisionIgnored(*dead.deathCollider, *each->interactableCollider)) << "thrown at it";
}

// After a battle, dozens of dead people would cost more than all that still happens on the map. Here, twelve lie in a
// heap, and four against the legs of a survivor.
TEST(Bodies, DeadPeopleSoonLieStill) {
    using enum GameObjectType;
    ActorWorld world;
    std::vector<CombatActorBase*> people;
    const auto place = [&](Vector3 where) {
        constexpr GameObjectType types[] = {CameraMan, Sonic, HuggyWaggy};
        people.push_back(&world.Place(types[people.size() % 3], where, Allias));
    };
    for (int i = 0; i < 12; ++i) place({float(i % 4) * 0.8f, 0, float(i / 4) * 0.8f});
    const Vector3 survivor(20, 0, 0);
    world.Place(TvMan, survivor, Allias);
    for (int i = 0; i < 4; ++i) place(survivor + Quaternion::Euler(0, float(i) * 90, 0) * Vector3(0, 0, 1.3f));
    world.RunSeconds(1);
    for (CombatActorBase* person : people) {
        if (const Vector3 way = survivor - person->transform.Position(); way.Length() < 2)
            person->interactableGravyObject->Push(way.Normalized(), 15);
        person->Die();
    }
    world.RunSeconds(2);
    const auto moves = [](const CombatActorBase* person) { return !person->Ragdoll()->root->IsSleeping(); };
    EXPECT_TRUE(world.RunUntil([&] { return std::ranges::none_of(people, moves); }, 60));
    people[0]->interactableGravyObject->Push(Vector3::Forward, 100);
    EXPECT_TRUE(world.RunUntil([&] { return moves(people[0]); }, 0.5)) << "a later hit doesn't move the dead";
}

TEST(Bodies, DeadCreaturesFallLieAndCanBeTaken) {
    for (const GameObjectType type : {GameObjectType::ZoochosisPig, GameObjectType::ZoochosisGiraffe,
                                      GameObjectType::SpiderSpeaker, GameObjectType::ZoochosisParasite})
        for (const auto& [height, isPulled] : {std::pair(0.0f, false), {6.0f, false}, {0.0f, true}}) {
            SCOPED_TRACE(Format("{0} killed at {1} m, pulled by a car: {2}", NameOf(type), height, isPulled));
            ActorWorld world;
            CombatActorBase& creature = world.Spawn(type, {0, 0, 0}, Monsters);
            creature.transform.SetPosition({0, height, 0});
            creature.Die();
            world.RunSeconds(0.3);
            if (isPulled) creature.interactableGravyObject->Attach(true);
            world.RunSeconds(6);
            EXPECT_TRUE(creature.deathCollider->Enabled());
            float lowest = 100;
            for (const auto* part : creature.visual->GetComponentsInChildren<Renderer>())
                lowest = std::min(lowest, part->GetBounds().Min().y);
            EXPECT_NEAR(lowest, 0, 0.1f) << "it sinks in or hovers";
            EXPECT_NEAR(creature.deathCollider->GetBounds().Min().y, 0, 0.08f);
            InteractableGravyObject& thing = *creature.interactableGravyObject;
            EXPECT_TRUE(thing.GORigidbody->IsKinematic()) << "it does not come to rest";
            ASSERT_TRUE(thing.Grab(true));
            thing.GORigidbody->SetVelocity({0, 8, 0});
            world.RunSeconds(0.3);
            EXPECT_GT(creature.transform.Position().y, 1);
            thing.Throw();
            world.RunSeconds(5);
            EXPECT_NEAR(creature.deathCollider->GetBounds().Min().y, 0, 0.15f) << "it fell through the ground";
        }
}

TEST(Bodies, DeadCreaturesThatGrowOrShrinkLieOnTheGround) {
    for (const bool grows : {false, true}) {
        ActorWorld world;
        CombatActorBase& creature = world.Spawn(GameObjectType::GToilet, {0, 0, 0}, Monsters);
        creature.Die();
        world.RunSeconds(3);
        for (int i = 0; i < 7; ++i) creature.ChangeScale(grows);
        world.RunSeconds(3);
        EXPECT_NEAR(creature.deathCollider->GetBounds().Min().y, 0, 0.1f) << grows;
    }
}

TEST(Bodies, CreaturesThatAreKnockedOverWhenTheyDieLie) {
    for (const GameObjectType type :
         {GameObjectType::ZoochosisPig, GameObjectType::GToilet, GameObjectType::SeaMonster, GameObjectType::AlphabetA})
        for (const float seconds : {-0.1f, 0.0f, 0.1f, 1.0f, 2.5f, 3.2f}) {
            SCOPED_TRACE(Format("{0} killed {1} s after the push", NameOf(type), seconds));
            ActorWorld world;
            CombatActorBase& creature = world.Spawn(type, {0, 0, 0}, Monsters);
            if (seconds < 0) {
                creature.Die();
                world.RunSeconds(-seconds);
            }
            creature.interactableGravyObject->Push({0, 0.5f, 1}, 1);
            if (seconds > 0) world.RunSeconds(seconds);
            creature.Die();
            const bool leaps = world.RunUntil([&] { return creature.transform.Position().y > 8; }, 6);
            EXPECT_FALSE(leaps);
            EXPECT_GT(Vector3::Angle(creature.visual->GetTransform().Up(), Vector3::Up), 45) << "it stands";
            EXPECT_NEAR(creature.deathCollider->GetBounds().Min().y, 0, 0.15f);
            EXPECT_FALSE(creature.interactableCollider->Enabled()) << "the place where it stood is solid";
        }
}

TEST(Bodies, ADeadSingerStaysAboveTheGroundWhenHeIsThrown) {
    ActorWorld world;
    CombatActorBase& singer = world.Spawn(GameObjectType::DedevuzGreen, {0, 0, 0}, Allias);
    singer.Die();
    world.RunSeconds(3);
    singer.interactableGravyObject->Grab(true);
    world.RunSeconds(0.2);
    singer.interactableGravyObject->Throw();
    world.RunSeconds(3);
    EXPECT_NEAR(singer.transform.Position().y, 0, 0.3f);
}

// Dead creatures of every shape lie on what is below them, and fall when it disappears.
TEST(Bodies, EveryDeadCreatureLiesOnTheGroundAndFallsWithIt) {
    ActorWorld world;
    constexpr float height = 3;
    GameObject& stage = world.AddBox({0, height - 0.5f, 0}, {900, 1, 900});
    world.AddBox({0, -0.5f, 0}, {900, 1, 900});
    std::vector<std::pair<std::string, Ref<CombatActorBase>>> dead;
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [type, row] : chapter.rows) {
            if (row.archetype != "creature" && row.archetype != "animal") continue;
            const auto* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
            const Pose pose{{float(dead.size() % 12) * 60 - 330, height, float(dead.size() / 12) * 60 - 330}, {}};
            dead.emplace_back(row.type, Instantiate(*original, nullptr, &pose).GetComponent<CombatActorBase>());
        }
    EXPECT_GT(dead.size(), 100u);
    world.RunSeconds(0.6);
    for (const auto& [name, creature] : dead) creature->Die();
    const auto expectThemAt = [&](float ground) {
        int left = 0;
        for (const auto& [name, creature] : dead) {
            // Some creatures dissolve.
            if (!creature || !creature->visual || !creature->visual->ActiveInHierarchy()) continue;
            const Bounds seen = SeenBounds(*creature->visual, stage.GetTransform());
            EXPECT_NEAR(seen.Min().y + height - 0.5f, ground, 0.08f) << name;
            ++left;
        }
        EXPECT_GT(left, 90);
    };
    world.RunSeconds(6);
    expectThemAt(height);
    stage.GetComponent<BoxCollider>()->SetEnabled(false);
    world.RunSeconds(4);
    expectThemAt(0);
}

// The deck of a truck or train, which can drive off.
Body& AddDeck(ActorWorld& world) {
    GameObject& deck = world.AddBox({0, 0.5f, 0}, {8, 0.4f, 8});
    deck.AddComponent<MovingFloor>();
    auto& body = deck.AddComponent<Body>();
    body.SetMass(5000);
    body.SetUsesGravity(false);
    body.SetFrozenAxes(Freeze::PositionY | Freeze::Rotation);
    return body;
}

void DriveOff(ActorWorld& world, Body& deck) {
    for (const float speed : {2, 4, 6}) {
        deck.SetVelocity({speed, 0, 0});
        world.RunSeconds(0.5);
    }
}

// The actors die before the deck drives off, or on the way.
TEST(Bodies, TheDeadStayOnTheDeckThatTheyLieOn) {
    for (const GameObjectType type : {GameObjectType::ZoochosisPig, Person})
        for (const bool diesOnTheWay : {false, true}) {
            SCOPED_TRACE(Format("{0} dies on the way: {1}", NameOf(type), diesOnTheWay));
            ActorWorld world;
            Body& deck = AddDeck(world);
            CombatActorBase& actor = world.Spawn(type, {0, 0.7f, 0}, Enemies);
            if (diesOnTheWay) DriveOff(world, deck);
            actor.Die();
            world.RunSeconds(3);
            if (!diesOnTheWay) DriveOff(world, deck);
            const Vector3 place = actor.Ragdoll() ? actor.Ragdoll()->root->Position() : actor.transform.Position();
            EXPECT_LT(Vector3::Distance(place, deck.transform.Position()), 2);
        }
}

TEST(Bodies, TheTiedAndTheFrozenRideAlong) {
    for (const bool isFrozen : {false, true}) {
        SCOPED_TRACE(isFrozen);
        ActorWorld world;
        Body& deck = AddDeck(world);
        CombatActorBase& actor = world.Spawn(isFrozen ? GameObjectType::ZoochosisPig : Person, {0, 0.7f, 0}, Enemies);
        isFrozen ? actor.FreezeIce() : actor.SetRoped();
        world.RunSeconds(1);
        DriveOff(world, deck);
        EXPECT_LT(Vector3::Distance(actor.transform.Position(), deck.transform.Position()), 1);
    }
}

// An actor that was knocked over can be touched where its limbs lie, and no longer where it stood.
TEST(Bodies, WhoWasKnockedOverIsWhereHeLies) {
    ActorWorld world;
    CombatActorBase& person = world.Spawn(Person, {0, 0, 0}, Enemies);
    InteractableGravyObject& thing = *person.interactableGravyObject;
    world.RunSeconds(2);  // a new actor cannot burn at first
    const auto feels = [&](Vector3 place) {
        return std::ranges::any_of(Physics().OverlapSphere(place, 0.4f, ~0u, Triggers::Ignore),
                                   [&](const Collider* each) { return each->transform.IsChildOf(person.transform); });
    };
    const Vector3 stood = person.transform.Position() + Vector3::Up;
    EXPECT_TRUE(feels(stood));
    thing.ActivatRagdoll();
    for (const auto& limb : person.Ragdoll()->rigidBodies) limb->SetVelocity({0, 3, 8});
    world.RunSeconds(1.5);
    const Vector3 lies = person.Ragdoll()->root->Position();
    ASSERT_GT(Vector3::Distance(stood, lies), 2);
    EXPECT_FALSE(feels(stood));
    EXPECT_TRUE(feels(lies));
    // A blow throws the body away from whoever strikes it.
    KnockAway(*person.health, lies - Vector3::Forward, 300);
    world.RunSeconds(0.5);
    EXPECT_GT(person.Ragdoll()->root->Position().z, lies.z + 1);
    // Other tools take hold of the actor and let go. The part of it that is left where it stood does not fall through
    // the ground.
    thing.Grab(false);
    thing.Throw();
    world.RunSeconds(1);
    EXPECT_NEAR(person.transform.Position().y, 0, 0.1f);

    const Pose ground{person.Ragdoll()->root->Position().WithY(0), Quaternion::LookRotation(Vector3::Up)};
    GameObject& fire = Instantiate(*Resources().Load<GameObject>("Prefabs/World/FireField"), nullptr, &ground);
    fire.SetActive(true);
    EXPECT_TRUE(world.RunUntil([&] { return person.fire.burned; }, 4));
    Destroy(fire);
    thing.GettingUp();
    ASSERT_TRUE(world.RunUntil([&] { return person.Ragdoll()->State() == RagdollState::Animated; }));
    EXPECT_TRUE(feels(person.transform.Position() + Vector3::Up));
}

TEST(Bodies, ThawedPeopleStandAsBefore) {
    ActorWorld world;
    CombatActorBase& person = world.Spawn(Person, {0, 0, 0}, Enemies);
    const Body& body = *person.interactableGravyObject->GORigidbody;
    const bool kinematic = body.IsKinematic();
    const int frozenAxes = body.FrozenAxes();
    for (const double seconds : {0.5, 5.0}) {
        person.FreezeIce();
        world.RunSeconds(seconds);
        person.UnFreeze();
        world.RunSeconds(1.5);
        EXPECT_EQ(body.IsKinematic(), kinematic);
        EXPECT_EQ(body.FrozenAxes(), frozenAxes);
        EXPECT_GT(person.transform.Up().y, 0.99f);
        EXPECT_NEAR(person.transform.Position().y, 0, 0.1f);
    }
}

TEST(Bodies, CapesSwingFromTheStart) {
    ActorWorld world;
    CombatActorBase& hero = world.Spawn(GameObjectType::SuperDrillManTitan, {0, 0, 0}, Allias);
    const auto capes = hero.GetComponentsInChildren<BonesStimulator>(true);
    ASSERT_FALSE(capes.empty());
    world.RunSeconds(1);
    for (const BonesStimulator* cape : capes) EXPECT_TRUE(cape->Enabled()) << cape->Name();
}

TEST(Bodies, TheCapeOfWhoFellAtOnceSwingsWhenHeIsUp) {
    PlayerScene scene;
    const Pose pose{scene.player.transform.Position() + Vector3(0, 0, 12), {}};
    const auto* original =
        Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::SuperDrillManTitan));
    auto& hero = *Instantiate(*original, nullptr, &pose).GetComponent<CombatActorBase>();
    FindComponent<GameMapEventsSender>()->IsMapLoaded = true;
    scene.RunFrames(4);
    hero.interactableGravyObject->ActivatRagdoll();
    scene.RunSeconds(1);
    hero.interactableGravyObject->GettingUp();
    ASSERT_TRUE(scene.RunUntil([&] { return hero.Ragdoll()->State() == RagdollState::Animated; }, 20));
    scene.RunSeconds(1.5);
    for (const BonesStimulator* cape : hero.GetComponentsInChildren<BonesStimulator>(true))
        EXPECT_TRUE(cape->Enabled()) << cape->Name();
}

TEST(Bodies, WhoStopsWalkingStandsStill) {
    ActorWorld world;
    CombatActorBase& person = world.Place(Person, {0, 0, 0}, Enemies);
    person.SelectedBehaviorType = ActorBehaviorType::Civilian;
    world.RunSeconds(1);
    person.Activate();
    int walked = 0, stood = 0;
    for (int i = 0; i < 600; ++i) {
        world.RunFrames(3);
        const bool moves = person.meshAgent->Velocity().Length() > 0.05f;
        (moves ? walked : stood) += 1;
        if (!moves) {
            EXPECT_EQ(person.anim->GetFloat("Blend"), 0) << "it steps on the spot";
        }
    }
    EXPECT_GT(walked, 20);
    EXPECT_GT(stood, 20);
}

TEST(Bodies, DancersDanceOnAfterPainAndLeaveFlyersAlone) {
    ActorWorld world;
    CombatActorBase& dancer = world.Place(GameObjectType::ToiletScientist, {0, 0, 0}, Enemies);
    dancer.SelectedBehaviorType = ActorBehaviorType::Dancer;
    CombatActorBase& flyer = world.Spawn(GameObjectType::ToiletHelicopter, {0, 0, 12}, Allias);
    const auto dances = [&] { return dancer.IsInState({"Dance1", "Dance2", "Dance3"}); };
    dancer.Activate();
    world.RunSeconds(3);
    EXPECT_TRUE(dances());
    EXPECT_EQ(flyer.health->currentHp, flyer.health->maxHP);
    dancer.fire.SetOnFire(1, 1);
    world.RunSeconds(0.5);
    EXPECT_FALSE(dances());
    world.RunSeconds(2);
    EXPECT_TRUE(dances());
}

TEST(Bodies, WhatHappensToThemIsSeenAndHeard) {
    ActorWorld world;
    CombatActorBase& person = world.Place(Person, {0, 0, 0}, Enemies);
    world.RunSeconds(2.5);  // a new actor cannot burn at first
    ASSERT_TRUE(person.health->hitFx);
    EXPECT_FALSE(person.health->hitFx->particleSystems.empty());
    person.fire.SetOnFire(5, 1);
    world.RunSeconds(1);
    const auto height = [&](HumanBone bone) { return person.anim->GetBone(bone)->Position().y; };
    EXPECT_GT(height(HumanBone::LeftHand), height(HumanBone::Chest)) << "people who burn throw up their arms";
    person.Virus();
    ASSERT_FALSE(person.virusFx.empty());
    EXPECT_TRUE(person.virusFx[0]->ActiveInHierarchy());
}

TEST(Bodies, FlamesAreHeardUntilTheyGoOutOrTheirBearerDiesOrFreezes) {
    using End = void (*)(CombatActorBase&);
    const End ends[] = {[](CombatActorBase& actor) { actor.fire.PutOutFire(); },
                        [](CombatActorBase& actor) { actor.Die(false, false, true); },
                        [](CombatActorBase& actor) { actor.FreezeIce(); }};
    BuilderScene scene;
    for (const GameObjectType type : {Person, GameObjectType::ZoochosisPig})
        for (const End& end : ends) {
            CombatActorBase& actor = *scene.Put(type, {0, 0.05f, 9}).combatActor;
            scene.RunSeconds(2.5);  // a new actor cannot burn at first
            actor.fire.Burn(60);
            scene.RunSeconds(0.3);
            const auto* crackling = actor.fireFx->GetComponentInChildren<AudioSource>(true);
            EXPECT_TRUE(crackling->IsPlaying()) << NameOf(type);
            end(actor);
            scene.RunSeconds(1);
            EXPECT_FALSE(crackling->IsPlaying()) << NameOf(type) << ' ' << &end - ends;
            Destroy(actor.gameObject);
            scene.RunFrames(2);
        }
}

TEST(Bodies, AFighterThatFreezesCanBeCarriedOff) {
    BuilderScene scene;
    Navigation().BuildNow();
    InteractableGravyObject& thing = scene.Put(Person, {0, 0, 9});
    CombatActorBase &fighter = *thing.combatActor,
                    &foe = *scene.Put(GameObjectType::SpeakerMan, {3, 0, 11}).combatActor;
    fighter.targets.SetAsEnemy();
    for (CombatActorBase* each : {&fighter, &foe}) each->health->currentHp = each->health->maxHP = 1e6f;
    fighter.Activate();
    ASSERT_TRUE(scene.RunUntil([&] { return fighter.isFighting && thing.block; }, 15));
    fighter.FreezeIce();
    scene.RunSeconds(0.2);
    scene.LookAt(fighter.interactableCollider->GetBounds().center);
    scene.Hold(true);
    EXPECT_EQ(scene.gun.interactableGravyObject, &thing);
}

TEST(Bodies, AMountIsNotThePlayerUntilHeRides) {
    PlayerScene scene;
    const CharacterHealth* own = scene.player.characterHealth.Get();
    ASSERT_TRUE(own);
    const Pose pose{scene.player.transform.Position() + Vector3(0, 0, 12), {}};
    const auto* original =
        Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::TitanSpeakerMan));
    auto& giant = *Instantiate(*original, nullptr, &pose).GetComponent<CombatActorBase>();
    scene.RunSeconds(1);
    ASSERT_TRUE(giant.GetComponentInChildren<CharacterHealth>(true));
    EXPECT_EQ(CharacterHealth::Instance(), own);
}

TEST(Bodies, BoneFilesStayInTheirFolderAndWithinReason) {
    ActorWorld world;
    const auto file = [](float scale) {
        return R"({"Bones":[{"Name":"Head","Scale":{"x":1e39,"y":1,"z":1}},{"Name":"Chest","Scale":{"x":)" +
               std::to_string(scale) + R"(,"y":1,"z":1}}]})";
    };
    ASSERT_TRUE(Files::Write(CharacterEditor::SavePath() / "wide", file(2)));
    ASSERT_TRUE(Files::Write(CharacterEditor::SavePath() / ".." / "secret", file(3)));
    CombatActorBase& person = world.Spawn(Person, {0, 0, 0}, Enemies);
    const Transform &head = *person.anim->GetBone(HumanBone::Head), &chest = *person.anim->GetBone(HumanBone::Chest);
    person.StartRoutine(person.size.TryToReadAdjustmentFile("../secret"));
    world.RunSeconds(0.2);
    EXPECT_EQ(chest.LocalScale().x, 1);
    person.StartRoutine(person.size.TryToReadAdjustmentFile("wide"));
    world.RunSeconds(0.2);
    EXPECT_EQ(chest.LocalScale().x, 2);
    EXPECT_EQ(head.LocalScale().x, 1);
}

TEST(Bodies, CreaturesGrowlWhileTheyHunt) {
    PlayerScene scene;
    const Pose pose{scene.player.transform.Position() + Vector3(0, 0, 30), {}};
    const auto* original =
        Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::SpiderSpeaker));
    auto& creature = *Instantiate(*original, nullptr, &pose).GetComponent<CombatActorBase>();
    scene.RunSeconds(1);
    const auto* growl = creature.GetComponent<ActorActiveSound>();
    ASSERT_TRUE(growl && growl->_activeSound);
    creature.Deactivate();
    scene.RunFrames(3);
    EXPECT_FALSE(growl->_activeSound->gameObject.ActiveSelf());
    creature.Activate();
    scene.RunFrames(3);
    EXPECT_TRUE(growl->_activeSound->IsPlaying());
}

// Giants get up however thick they are, and however large the size tool has made them.
TEST(Bodies, GiantsGetUpAgainAfterABlast) {
    for (const auto& [type, steps] : {std::pair(GameObjectType::TitanCameraMan, 0),
                                      {GameObjectType::Godzilla, 0},
                                      {GameObjectType::TitanCatnapMecha, 11},
                                      {Person, 11}}) {
        SCOPED_TRACE(NameOf(type));
        ActorWorld world;
        CombatActorBase& giant = world.Spawn(type, {0, 0, 0}, Enemies);
        for (int i = 0; i < steps; ++i) giant.ChangeScale(true);
        giant.health->currentHp = giant.health->maxHP = 1e6f;
        Shockwave wave;
        wave.center = {1, 0.3f, 1};
        wave.radius = 6;
        wave.force = 600;
        wave.Push(Hittable::Kind::Actor);
        ASSERT_TRUE(giant.Ragdoll()->IsRagdolled());
        EXPECT_TRUE(world.RunUntil([&] { return giant.Ragdoll()->State() == RagdollState::Animated; }, 20));
    }
}

// The limbs of the hedgehogs reach into each other. Those who also have a long spine come to rest with their hips in
// the air.
TEST(Bodies, PeopleWithTheLargestChestGetUpAfterAThrow) {
    using enum GameObjectType;
    const Vector3 back = Vector3(-0.6f, 0.5f, -1).Normalized(), away(0, 0.3f, 1);
    const struct {
        GameObjectType type;
        float spine;
        Vector3 way;
        float force;
    } cases[] = {{SonicRed, 1, back, 3},
                 {SonicShadow, 1, back, 3},
                 {MilesTails, 1, back, 3},
                 {Sonic, 2, away, 200},
                 {PowerRangerYellow, 2, away, 200}};
    for (const auto& [type, spine, way, force] : cases) {
        SCOPED_TRACE(NameOf(type));
        BuilderScene scene;
        const Task<GameObject*> made = GameObjectManager::Instance()->SpawnNewObject(
            Ref<GameObject>(scene.Template(type)), {0, 0.1f, 8}, Quaternion::Identity, false, false);
        auto& person = *made.Result()->GetComponent<CombatActorBase>();
        BonesAdjustmentSet set;
        set.Bones = {{std::string(Info(HumanBone::Chest).name), Vector3::One * 2},
                     {std::string(Info(HumanBone::Spine).name), Vector3::One * spine}};
        person.size.SetProportions(set);
        scene.RunSeconds(1.5);
        person.health->immortal = true;
        person.interactableGravyObject->Push(way, force);
        scene.RunSeconds(0.3);
        ASSERT_TRUE(person.Ragdoll()->IsRagdolled());
        EXPECT_TRUE(scene.RunUntil([&] { return person.Ragdoll()->State() == RagdollState::Animated; }, 15));
    }
}

TEST(Bodies, AnimalsStandOnTheLegsThatThePlayerGaveThem) {
    for (const float length : {0.5f, 2.0f}) {
        SCOPED_TRACE(length);
        BuilderScene scene;
        auto& pig = *scene.Put(GameObjectType::ZoochosisPig, {0, 0.1f, 8}).combatActor;
        const auto seen = [&] { return SeenBounds(*pig.visual, pig.transform); };
        const Bounds before = seen();
        BonesAdjustmentSet set;
        for (const char* part : {"Head", "LeftFrontLeg", "RightFrontLeg", "LeftBackLeg", "RightBackLeg"})
            set.Bones.push_back({part, Vector3::One * length});
        pig.size.SetProportions(set);
        scene.RunSeconds(1);
        EXPECT_NEAR(seen().Min().y, before.Min().y, 0.05f);
        EXPECT_GT(std::abs(seen().Max().y - before.Max().y), 0.15f);
        const Vector3 solid = pig.interactableCollider->GetBounds().Size();
        EXPECT_LT(Vector3::Distance(solid, seen().Size()), 0.15f) << "shots hit what is seen";
        pig.Die();
        scene.RunSeconds(4);
        EXPECT_NEAR(SeenBounds(*pig.visual, GameObject::Create("Ground").GetTransform()).Min().y, 0, 0.1f)
            << "it lies on the ground";
    }
}

// Teleporting switches a monster off for a moment.
TEST(Bodies, WhoHasTeleportedFallsWhenTheThingBelowIsTakenAway) {
    BuilderScene scene;
    GameObject& fridge = scene.Put(GameObjectType::ModernFridge, {0, 0.1f, 20}).gameObject;
    scene.RunSeconds(1);
    GameObject& monster = scene.Put(GameObjectType::Simon_2, {0, 2.1f, 20}).gameObject;
    scene.RunSeconds(2);
    monster.SetActive(false);
    scene.RunSeconds(1);
    monster.SetActive(true);
    scene.RunSeconds(1);
    EXPECT_GT(monster.GetTransform().Position().y, 1.5f);
    Destroy(fridge);
    EXPECT_TRUE(scene.RunUntil([&] { return monster.GetTransform().Position().y < 0.5f; }, 6));
}

// Something keeps the hips in the air, such as a weld or the pose in which the person came to rest. Without something
// below the feet, the person goes on hanging.
TEST(Bodies, PeopleGetUpOnceTheirFeetAreOnTheGround) {
    for (const bool welded : {true, false})
        for (const float height : {0.0f, 1.5f}) {
            ActorWorld world;
            CombatActorBase& person = world.Place(Person, {0, 0, 0}, Allias);
            CombatActorBase& holder = world.Place(Person, {2, 0, 0}, Allias);
            world.RunSeconds(1);
            person.transform.SetPosition({0, height, 0});
            Body& chest = *person.transform.FindChildByName("Chest")->GetComponent<Body>();
            if (welded)
                Weld::Join(chest, *holder.interactableGravyObject->rb);
            else
                chest.gameObject.AddComponent<FixedJoint>();
            person.interactableGravyObject->ActivatRagdoll();
            world.RunSeconds(1);
            EXPECT_GT(person.interactableGravyObject->rootBone->Position().y, 0.6f + height);
            const bool stands = world.RunUntil([&] { return !person.Ragdoll()->IsRagdolled(); }, 8);
            EXPECT_EQ(stands, height == 0) << person.interactableGravyObject->rootBone->Position().y;
        }
}

TEST(Bodies, WhoeverDiesJustBeforeHeGetsUpStaysDownUntilHeIsRevived) {
    ActorWorld world;
    CombatActorBase& person = world.Place(Person, {0, 0, 0}, Allias);
    world.RunSeconds(1);
    person.interactableGravyObject->ActivatRagdoll();
    person.Ragdoll()->RagdollOut();
    person.Die();
    world.RunSeconds(5);
    EXPECT_TRUE(person.Ragdoll()->IsRagdolled());
    person.ToolGunResurrect();
    EXPECT_TRUE(world.RunUntil([&] { return !person.dead && !person.Ragdoll()->IsRagdolled(); }));
}

// Nobody would attack a creature that lay there for good, and a battle in the arena would not end.
TEST(Bodies, PeopleWhoAreKnockedOverWhileTheyAreRevivedGetUpAllTheSame) {
    ActorWorld world;
    CombatActorBase& person = world.Spawn(Person, {0, 0, 0}, Allias);
    person.Die();
    world.RunSeconds(3);
    person.ToolGunResurrect();
    world.RunSeconds(0.3);
    person.interactableGravyObject->Push({0, 0.5f, 1}, 1);
    EXPECT_TRUE(world.RunUntil([&] { return !person.dead; }, 15));
}

TEST(Bodies, ACreatureThatFallsOntoADeadOneGetsUpAndFightsOn) {
    ActorWorld world;
    CombatActorBase& dead = world.Spawn(GameObjectType::TheRam, {0, 0, 0}, Animals);
    dead.Die();
    world.RunSeconds(4);
    CombatActorBase& creature = world.Spawn(GameObjectType::ToiletWoman, {20, 0, 0}, Enemies);
    creature.Activate();
    const Bounds below = dead.GetComponentInChildren<Collider>()->GetBounds();
    creature.transform.SetPosition(below.center.WithY(below.Max().y + 0.3f));
    creature.interactableGravyObject->Push(Vector3::Up, 0.05f);
    ASSERT_FALSE(creature.isActive);
    EXPECT_TRUE(world.RunUntil([&] { return creature.isActive; }, 15));
}

TEST(Bodies, FallWhenWhatTheyAreOnIsRemoved) {
    const struct {
        const char* when;
        std::function<void(ActorWorld&, CombatActorBase&)> begin;
    } cases[] = {
        {"awake without a target", [](auto& world, auto& actor) { actor.Activate(), world.RunSeconds(1); }},
        {"in the moment of getting up",
         [](auto& world, auto& actor) {
             actor.interactableGravyObject->ActivatRagdoll();
             EXPECT_TRUE(world.RunUntil([&] { return !actor.Ragdoll()->IsRagdolled(); }));
         }},
    };
    for (const auto& [when, begin] : cases) {
        SCOPED_TRACE(when);
        ActorWorld world;
        GameObject& box = world.AddBox({0, 1, 0}, {6, 2, 6});
        CombatActorBase& actor = world.Spawn(Person, {0, 2, 0}, Allias);
        begin(world, actor);
        const Transform& hips = *actor.interactableGravyObject->rootBone;
        EXPECT_GT(hips.Position().y, 2);
        Destroy(box);
        world.RunSeconds(1.5);
        EXPECT_LT(hips.Position().y, 1.2f);
    }
}

TEST(Bodies, FallAlsoWhenTheyAreTiedOrInIceOrHaveABalloon) {
    for (const char* what : {"rope", "ice", "balloon"}) {
        SCOPED_TRACE(what);
        BuilderScene scene;
        InteractableGravyObject& fridge = scene.Put(GameObjectType::ModernFridge, {0, 0, 5});
        fridge.Freeze(true);
        InteractableGravyObject& pig = scene.Put(GameObjectType::ZoochosisPig, {0, fridge.height + 0.1f, 5});
        if (what == std::string_view("rope")) pig.combatActor->SetRoped();
        if (what == std::string_view("ice")) pig.combatActor->FreezeIce();
        if (what == std::string_view("balloon")) {
            EXPECT_TRUE(BalloonGun::SetUpBallon(pig.transform, pig.transform.Position(), {}, false));
        }
        scene.RunSeconds(1);
        EXPECT_GT(pig.transform.Position().y, 1.5f);
        Destroy(fridge.gameObject);
        scene.RunSeconds(3);
        EXPECT_LT(pig.transform.Position().y, 0.3f);
    }
}

TEST(Bodies, HangOnTheirRailWhenTheirGroundIsRemoved) {
    BuilderScene scene;
    InteractableGravyObject& ground = scene.Put(GameObjectType::ModernFridge, {0, 0, 5});
    InteractableGravyObject& post = scene.Put(GameObjectType::ModernFridge, {2, 0.1f, 5});
    for (InteractableGravyObject* thing : {&ground, &post}) thing->Freeze(true);
    const InteractableGravyObject& person = scene.Put(GameObjectType::CameraMan, {0, ground.height + 0.1f, 5});
    Rail& rail = *Instantiate(*GameObjectManager::Instance()->railPrefab).GetComponent<Rail>();
    ASSERT_TRUE(rail.TrySetFirstPoint(MyRope::Hit(person.transform, person.transform.Position())));
    ASSERT_TRUE(rail.TrySetSecondPoint(MyRope::Hit(post.transform, post.transform.Position())));
    scene.RunSeconds(1);
    Destroy(ground.gameObject);
    scene.RunSeconds(3);
    EXPECT_GT(person.transform.Position().y, 1.5f);
    EXPECT_TRUE(post.IsFrozen());
}

TEST(Bodies, FallWhenTheEnemyWhomTheyStandOnIsRemoved) {
    ActorWorld world;
    CombatActorBase& below = world.Spawn(GameObjectType::ToiletSoldier, {}, Enemies);
    const float head = below.GetComponent<Collider>()->GetBounds().Max().y;
    const Transform& actor = world.Spawn(GameObjectType::ToiletSoldier, {0, head, 0}, Enemies).transform;
    world.RunSeconds(1);
    EXPECT_GT(actor.Position().y, head - 0.1f);
    Destroy(below.gameObject);
    world.RunSeconds(2);
    EXPECT_LT(actor.Position().y, 0.5f);
}

// Many people have a lamp or a screen for a head, which is larger than the heads of others.
TEST(Bodies, AreHitAtTheMiddleOfTheirHeads) {
    using enum GameObjectType;
    struct Case {
        GameObjectType type;
        float middle;  // of the head, in metres above the ground
    };
    ActorWorld world;
    float x = -30;
    for (const Case& each :
         {Case{Person, 1.8f}, {SCP096, 2.37f}, {Dent, 1.84f}, {ClockmanTitan, 8.05f}, {HellDt, 7.75f}}) {
        SCOPED_TRACE(NameOf(each.type));
        const CombatActorBase& actor = world.Spawn(each.type, {x += 12, 0, 0}, Enemies);
        for (const Vector3 side : {Vector3::Forward, Vector3::Right}) {
            const Vector3 head{x, each.middle, 0};
            const RaycastHit hit = Physics().Raycast({head + side * 5, -side}, 10, QueryLayers, Triggers::Ignore);
            EXPECT_TRUE(hit && hit.collider->transform.IsChildOf(actor.transform));
        }
    }
}

TEST(Bodies, PeopleWithLargeHeadsWhoFallInACrowdGetUp) {
    for (const auto type : {GameObjectType::TitanTVMan, GameObjectType::TitanUltimateTvMecha}) {
        BuilderScene scene;
        SetUpCollisionLayers();
        scene.player.MoveTo({0, 0.1f, -60});
        const Ref<GameObject> original(scene.Template(type));
        Navigation().BuildNow();
        const float apart = 0.45f * original->GetComponent<CombatActorBase>()->currentHeight;
        std::vector<InteractableGravyObject*> people;
        for (int i = 0; i < 9; ++i) {
            const Vector3 place(float(i % 3 - 1) * apart, 0.03f, 20 + float(i / 3 - 1) * apart);
            const Task<GameObject*> made =
                GameObjectManager::Instance()->SpawnNewObject(original, place, Quaternion::Identity, false, false);
            scene.RunUntil([&] { return made.IsDone(); });
            people.push_back(made.Result()->GetComponent<InteractableGravyObject>());
        }
        scene.RunSeconds(0.7);
        for (InteractableGravyObject* person : people) person->ActivatRagdoll();
        const auto stands = [](const auto* person) { return person->qelRagdoll->State() == RagdollState::Animated; };
        EXPECT_TRUE(scene.RunUntil([&] { return std::ranges::all_of(people, stands); }, 12)) << NameOf(type);
    }
}

TEST(Bodies, AMonsterThatWasThrownOntoSomebodyFallsWhenHeWalksOn) {
    BuilderScene scene;
    scene.player.MoveTo({-30, 0, -30});
    Transform& person = scene.Put(Person, {0, 0, 9}).transform;
    InteractableGravyObject& monster = scene.Put(GameObjectType::TriceradrumMonster, {0, 0, 20});
    monster.Push({0, 0.1f, 0}, 1);
    monster.transform.SetPosition({0, 2.6f, 9});
    monster.rb->SetVelocity({});
    scene.RunSeconds(8);
    ASSERT_GT(monster.transform.Position().y, 1.5f);
    for (int i = 0; i < 240; ++i) {
        person.SetPosition({0.05f * float(i), 0, 9});
        scene.RunFrames(1);
    }
    EXPECT_LT(monster.transform.Position().y, 0.5f);
}

// The arm of this figure turns by more than half a turn while it gets up.
TEST(Bodies, MoveEvenlyWhileTheyGetUp) {
    struct Figure : Tessiq::Flomerant::Scripts::Charachter::RagdollFigure {
        void GetUp() {
            FindBones();
            BeginGetUp();
        }
        void SetIsRagdolled(bool) override {}
    };
    TestWorld world;
    GameObject& body = GameObject::Create("Body");
    Transform& arm = body.AddChild("Arm").GetTransform();
    Figure& figure = body.AddComponent<Figure>();
    figure.GetUp();
    for (int frame = 0; figure.State() != RagdollState::Animated; ++frame) {
        ASSERT_LT(frame, 40);
        const Quaternion seen = arm.LocalRotation(), animated = Quaternion::Euler(0, 0, 120 + 4 * float(frame));
        arm.SetLocalRotation(animated);
        world.RunFrames(1);
        EXPECT_LT(Quaternion::Angle(arm.LocalRotation(), seen), 20) << frame;
        if (figure.State() == RagdollState::Animated) {
            EXPECT_LT(Quaternion::Angle(arm.LocalRotation(), animated), 1);
        }
    }
}

TEST(Bodies, OfPictureMonstersGoInAPuff) {
    ActorWorld world;
    const Ref<CombatActorBase> monster(world.Spawn(GameObjectType::AngryMunci, {}, Vorlims));
    const Ref<GameObject> puff = monster->bloodFx;
    monster->health->TakeHit({.amount = 1000});
    world.RunFrames(2);
    EXPECT_FALSE(monster);
    ASSERT_TRUE(puff);
    EXPECT_TRUE(puff->GetComponentInChildren<ParticleSystem>()->IsAlive());
    world.RunSeconds(3);
    EXPECT_FALSE(puff);
}

TEST(Bodies, ZonesAreNoGroundForMonsters) {
    ActorWorld world;
    world.AddBox({0, 20, 0}, {10, 1, 10}).GetComponent<BoxCollider>()->SetTrigger(true);
    CombatActorBase& monster = world.Place(GameObjectType::GToilet, {0, 20.5f, 0}, Enemies);
    monster.walk.CheckGrounded();
    EXPECT_FALSE(monster.walk.IsGrounded());
    monster.transform.SetPosition(Vector3::Zero);
    monster.walk.CheckGrounded();
    EXPECT_TRUE(monster.walk.IsGrounded());
}

}  // namespace
}  // namespace game
