#include <gtest/gtest.h>

#include "actors/behaviour/StatusEffectsHandler.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/anim/Animator.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Preferences.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "game/actors/ActorWorld.h"
#include "weapons/Alchemy.h"
#include "weapons/MyRope.h"

namespace game {
namespace {

void Touch(CombatActorBase& actor, int times) {
    while (times-- > 0) actor.fire.Burn();
}

TEST(Fire, CatchesAfterFiftyContactsAndGoesOutByItself) {
    ActorWorld world;
    CombatActorBase& actor = world.Spawn(Person, {0, 0, 0}, Enemies);
    actor.health->maxHP = actor.health->currentHp = 1000;
    Touch(actor, 200);
    EXPECT_FALSE(actor.fire.burned) << "what has just been spawned does not burn";
    world.RunSeconds(2);
    Touch(actor, 49);
    EXPECT_FALSE(actor.fire.burned);
    Touch(actor, 1);
    EXPECT_TRUE(actor.fire.burned);
    EXPECT_TRUE(actor.fireFx->ActiveSelf());

    // The burning actor runs about, and burns on while it is in a burning field.
    GameObject& field = world.AddBox({0, 0.5f, 0}, {120, 1, 120});
    field.SetLayer(Layer::FireField);
    field.GetComponent<BoxCollider>()->SetTrigger(true);
    world.RunSeconds(6);
    EXPECT_GT(actor.transform.Position().Length(), 1);
    EXPECT_TRUE(actor.fire.burned);
    EXPECT_FALSE(actor.fire.PutOutFire());
    Destroy(field);
    world.RunSeconds(6);
    EXPECT_FALSE(actor.fire.burned);
    EXPECT_FALSE(actor.fireFx->ActiveSelf());
    EXPECT_TRUE(actor.steamFx->ActiveInHierarchy());
    const float left = actor.health->currentHp;
    EXPECT_NEAR(left, 1000 - 10 * 21, 20);
    world.RunSeconds(2);
    EXPECT_EQ(actor.health->currentHp, left);
}

TEST(Fire, OfASpellLastsAsLongAsItSaysInRealTime) {
    ActorWorld world;
    CombatActorBase& actor = world.Spawn(Person, {0, 0, 0}, Enemies);
    world.RunSeconds(2);
    actor.health->maxHP = actor.health->currentHp = 1000;
    world.Time().SetScale(0.1f);
    actor.fire.SetOnFire(3, 5);
    world.RunRealSeconds(2.9);
    EXPECT_TRUE(actor.fire.burned);
    world.RunRealSeconds(0.5);
    EXPECT_FALSE(actor.fire.burned);
    EXPECT_EQ(actor.health->currentHp, 1000 - 6 * 5);
}

TEST(Fire, SteamsEachTimeItGoesOutAndDoesNotOutlastIce) {
    ActorWorld world;
    CombatActorBase& actor = world.Spawn(Person, {0, 0, 0}, Enemies);
    world.RunSeconds(2);
    actor.health->maxHP = actor.health->currentHp = 1000;
    for (int i = 0; i < 2; ++i) {
        actor.fire.SetOnFire(60, 1);
        ASSERT_TRUE(actor.fire.PutOutFire());
        world.RunSeconds(0.2);
        EXPECT_TRUE(actor.steamFx->GetComponent<ParticleSystem>()->IsAlive());
        world.RunSeconds(3);
        EXPECT_FALSE(actor.steamFx->GetComponent<ParticleSystem>()->IsAlive());
    }
    actor.fire.SetOnFire(60, 1);
    actor.Freeze(FreezeType::Ice);
    world.RunSeconds(1);
    actor.UnFreeze();
    EXPECT_FALSE(actor.fire.burned);
    Touch(actor, 50);
    EXPECT_TRUE(actor.fire.burned) << "it can catch fire again";
}

TEST(Fire, GoesOnOnlyWhereTheGroundBurnsUnderTheBody) {
    for (const bool lands : {false, true}) {
        SCOPED_TRACE(lands ? "thrown into the burning ground" : "thrown out of it");
        ActorWorld world;
        CombatActorBase& actor = world.Spawn(Person, {0, 0, 0}, Enemies);
        world.RunSeconds(2);
        GameObject& field = world.AddBox({lands ? 8.0f : 0.0f, 0.5f, 0}, {6, 1, 6});
        field.SetLayer(Layer::FireField);
        field.GetComponent<BoxCollider>()->SetTrigger(true);
        Touch(actor, 50);
        actor.Ragdoll()->RagdollIn();
        actor.Ragdoll()->ApplyVelocity({9, 6, 0});
        world.RunSeconds(1.5);
        ASSERT_GT(Vector3::Distance(actor.BodyPosition(), actor.transform.Position()), 5);
        EXPECT_EQ(actor.fire.PutOutFire(), !lands);
    }
}

// A burning tornado also picks up the dead.
TEST(Fire, OfATornadoAlsoGoesOutOnBodiesThatHadBurned) {
    ActorWorld world;
    CombatActorBase& actor = world.Spawn(Person, {0, 0, 0}, Enemies);
    world.RunSeconds(2);
    actor.health->currentHp = 10;
    Touch(actor, 50);
    world.RunSeconds(1);
    ASSERT_TRUE(actor.dead);
    EXPECT_FALSE(actor.fireFx->ActiveSelf());
    actor.fire.SetOnFireDead();
    world.RunSeconds(1);
    EXPECT_TRUE(actor.fireFx->ActiveSelf());
    actor.fire.StopFireDeadDelayed();
    world.RunSeconds(4.1);
    EXPECT_FALSE(actor.fireFx->ActiveSelf());
}

TEST(Fire, OnceOutLetsAFighterStrikeAgain) {
    ActorWorld world;
    CombatActorBase& victim = world.Place(Person, {0, 0, 0}, Allias);
    CombatActorBase& fighter = world.Spawn(Person, {2, 0, 0}, Enemies);
    victim.health->currentHp = 10000;
    world.RunSeconds(2);
    fighter.Activate();
    ASSERT_TRUE(world.RunUntil([&] { return fighter.isFighting; }));
    fighter.fire.SetOnFire(2, 0);
    world.RunSeconds(1);
    EXPECT_TRUE(fighter.IsInState({"Agony"}));
    world.RunSeconds(3);
    EXPECT_TRUE(fighter.isFighting);
    EXPECT_FALSE(fighter.IsInState({"Agony"}));
}

TEST(Ice, HoldsAnActorUntilItThawsOrBreaks) {
    ActorWorld world;
    CombatActorBase& actor = world.Spawn(Person, {0, 0, 0}, Enemies);
    world.Spawn(Person, {12, 0, 0}, Allias);
    actor.Activate();
    world.RunSeconds(0.5);
    const auto looks = actor.looks.renderers.front()->materials;
    actor.Freeze(FreezeType::Ice);
    const Vector3 place = actor.transform.Position();
    world.RunSeconds(1);
    EXPECT_LT(Vector3::Distance(place.WithY(0), actor.transform.Position().WithY(0)), 1.2f);
    actor.Virus();
    EXPECT_EQ(actor.typeOfActor, Enemies);

    actor.UnFreeze();
    EXPECT_EQ(actor.looks.renderers.front()->materials, looks);
    EXPECT_TRUE(world.RunUntil([&] { return Vector3::Distance(place, actor.transform.Position()) > 3; }))
        << "it does not go on hunting";

    for (const float damage : {0.0f, INFINITY}) {  // the slightest touch, the strongest bomb
        const Ref<CombatActorBase> other(world.Spawn(Person, {-12, 0, 0}, Allias));
        world.RunFrames(2);
        other->Freeze(FreezeType::Lava);
        other->health->TakeHit({.amount = damage});
        world.RunFrames(1);
        EXPECT_FALSE(other) << damage;
    }
}

// The player drops the actors, and freezes them before they are up again.
TEST(Ice, HoldsTheFallenAndTheyFightOnWhenItThaws) {
    using enum GameObjectType;
    for (const GameObjectType type : {Person, TitanCameraMan, SeaMonster, SpiderMecha, ToiletCrab, TvVantus})
        for (const double lies : {0.3, 1.2, 2.5}) {
            SCOPED_TRACE(std::string(NameOf(type)) + " after " + std::to_string(lies) + " s");
            ActorWorld world;
            GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
            CombatActorBase& actor = world.Place(type, {0, 0, -8}, Enemies);
            CombatActorBase& foe = world.Spawn(Person, {0, 0, 8}, Allias);
            foe.health->currentHp = foe.health->maxHP = 1e5f;
            foe.damage = 0;
            actor.Activate();
            InteractableGravyObject& body = *actor.interactableGravyObject;
            ASSERT_TRUE(body.Grab(true));
            for (int frame = 0; frame < 30; ++frame) {
                body.rb->SetVelocity({0, 4, 0});
                world.RunFrames(1);
            }
            body.Throw();
            world.RunSeconds(lies);
            actor.FreezeIce();
            for (int frame = 0; frame < 300 && !HasFailure(); ++frame) {
                world.RunFrames(1);
                EXPECT_EQ(LeftOfAttack(actor), "nothing") << frame;
            }
            actor.ToolGunResurrect();
            EXPECT_TRUE(world.RunUntil([&] { return foe.health->currentHp < 1e5f; }, 25)) << "he fights on";
        }
}

TEST(Ice, LetsCreaturesGetUpThatWereKickedOverInIt) {
    for (const GameObjectType type : {GameObjectType::ToiletCrab, GameObjectType::SmurfCat}) {
        ActorWorld world;
        CombatActorBase& hunter = world.Spawn(type, {}, Enemies);
        hunter.Activate();
        hunter.FreezeIce();
        hunter.interactableGravyObject->Push({0, 0.3f, 1}, 30);
        world.RunSeconds(5);
        hunter.UnFreeze();
        EXPECT_TRUE(world.RunUntil([&] { return hunter.isActive; }, 10)) << NameOf(type);
    }
}

TEST(Infection, ChangesSidesOnce) {
    ActorWorld world;
    CombatActorBase& ally = world.Place(Person, {0, 0, 0}, Allias);
    CombatActorBase& animal = world.Place(Person, {4, 0, 0}, Animals);
    CombatActorBase& monster = world.Spawn(Person, {8, 0, 0}, Monsters);
    for (int i = 0; i < 2; ++i)
        for (CombatActorBase* actor : {&ally, &animal, &monster}) actor->Virus();
    EXPECT_EQ(ally.typeOfActor, Enemies);
    EXPECT_EQ(animal.typeOfActor, Animals);
    EXPECT_EQ(monster.typeOfActor, Allias);
    EXPECT_TRUE(ally.targets.IsEnemy(monster));
}

TEST(Infection, FireAndWaterGivePictureMonstersAnotherForm) {
    const auto becomes = [](GameObjectType type, Alchemy element) {
        ActorWorld world;
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        CombatActorBase& monster = world.Spawn(type, {0, 0, 0}, Vorlims);
        monster.Activate();
        world.RunSeconds(2.1);  // a new actor cannot burn at first
        element == Alchemy::Fire ? monster.fire.Burn() : void(monster.Transformation(element));
        world.RunSeconds(1);
        std::string alive;
        for (const CombatActorBase* each : FindComponents<CombatActorBase>())
            if (!each->dead)
                alive += std::string(NameOf(each->gameObjectType)) + (each->isActive ? " hunts" : " waits");
        return alive;
    };
    EXPECT_EQ(becomes(GameObjectType::AngryMunci, Alchemy::Fire), "AngryMunciFire hunts");
    EXPECT_EQ(becomes(GameObjectType::Banana, Alchemy::Water), "BananaWater hunts");
    EXPECT_EQ(becomes(GameObjectType::Banana, Alchemy::Fire), "Banana hunts") << "it has no burning form";
}

TEST(Infection, ParasitesTurnAnimalsIntoMonsters) {
    ActorWorld world;
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    const Ref<CombatActorBase> pig(world.Spawn(GameObjectType::ZoochosisPig, {0, 0, 0}, Animals));
    const Ref<CombatActorBase> parasite(world.Spawn(GameObjectType::ZoochosisParasite, {6, 0, 0}, Parasite));
    parasite->Activate();
    const auto findMonster = [] {
        for (auto& actor : ActorsController::Instance()->CombatActors)
            if (actor && actor->gameObjectType == GameObjectType::ZoochosisPigMonster) return actor.Get();
        return static_cast<CombatActorBase*>(nullptr);
    };
    ASSERT_TRUE(world.RunUntil(findMonster, 15));
    world.RunSeconds(2);
    EXPECT_FALSE(pig);
    EXPECT_FALSE(parasite);
    EXPECT_EQ(findMonster()->typeOfActor, Monsters);
    EXPECT_EQ(Preferences().GetInt("ZoochosisPigMonster", 0), 1) << "the player can place it from now on";
}

TEST(Ailments, AreSeenWhereTheBodyLies) {
    ActorWorld world;
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    CombatActorBase& actor = world.Spawn(Person, {0, 0, 0}, Allias);
    QelRagdoll& body = *actor.Ragdoll();
    const auto fling = [&] {
        body.RagdollIn();
        body.ApplyVelocity({9, 6, 0});
        world.RunSeconds(1.5);
        return body.root->Position();
    };
    EXPECT_GT(Vector3::Distance(fling(), actor.transform.Position()), 5);
    for (const Ref<GameObject>& effect : {actor.fireFx, actor.bloodFx, actor.virusFx.front()})
        EXPECT_LT(Vector3::Distance(effect->GetTransform().Position(), body.root->Position()), 1) << effect->name;
    body.GetUp();
    world.RunSeconds(1);
    EXPECT_LT(Vector3::Distance(actor.fireFx->GetTransform().Position(), actor.transform.Position()), 0.01f);

    const Vector3 place = fling();
    actor.Transformation(Alchemy::Fire);
    world.RunSeconds(0.5);
    const auto& all = ActorsController::Instance()->CombatActors;
    ASSERT_FALSE(all.empty());
    EXPECT_EQ(all.back()->gameObjectType, GameObjectType::CameraManMonster);
    EXPECT_LT(Vector3::Distance(all.back()->transform.Position(), place), 2);
}

TEST(Ailments, AreSeenOnStoutMonstersToo) {
    for (const GameObjectType type :
         {GameObjectType::ZoonomalyBoss, GameObjectType::MonsterPoo, GameObjectType::ToiletCrab}) {
        ActorWorld world;
        const CombatActorBase& actor = world.Spawn(type, {0, 0, 0}, Enemies);
        for (const Ref<GameObject>& effect : {actor.fireFx, actor.virusFx.front()}) {
            effect->SetActive(true);
            world.RunSeconds(1);
            float farthest = 0;
            for (const auto* part : effect->GetComponentsInChildren<ParticleSystem>())
                for (const Particle& each : part->Particles())
                    farthest = std::max(farthest, (each.position - actor.transform.Position()).WithY(0).Length());
            EXPECT_GT(farthest, actor.girth * 0.6f)
                << NameOf(type) << " " << effect->name << ": all of it is in the body";
        }
    }
}

TEST(Infection, ParasitesLeaveAloneWhoCannotChange) {
    ActorWorld world;
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    const Ref<CombatActorBase> hero(world.Spawn(GameObjectType::SuperMan, {0, 0, 0}, Allias));
    const Ref<CombatActorBase> friendOfHis(world.Spawn(GameObjectType::SpeakerMan, {6, 0, 0}, Allias));
    const Ref<CombatActorBase> parasite(world.Spawn(GameObjectType::ZoochosisParasite, {-4, 0, 0}, Parasite));
    parasite->Activate();
    friendOfHis->Activate();
    EXPECT_TRUE(world.RunUntil([&] { return !friendOfHis; }, 15));
    EXPECT_TRUE(hero && !hero->dead);
    bool hunts = false;
    for (const CombatActorBase* each : FindComponents<CombatActorBase>())
        hunts |= each->gameObjectType == GameObjectType::SpeakerManMonster && each->isActive;
    EXPECT_TRUE(hunts) << "it was in the middle of a hunt";
}

TEST(Kick, LeavesCreaturesOnTheGround) {
    ActorWorld world;
    CombatActorBase& actor = world.Spawn(GameObjectType::ToiletSoldier, {0, 0, 0}, Enemies);
    actor.interactableGravyObject->Push(Vector3(0, 0.5f, 1), 1);
    world.RunSeconds(10);
    EXPECT_NEAR(actor.transform.Position().y, 0, 0.3f);
    EXPECT_GT(actor.transform.Up().y, 0.98f);
}

// Effects that hold an actor stop what it does. It goes on when the last of them is gone.
TEST(StatusEffects, InterruptTheBehaviour) {
    ActorWorld world;
    CombatActorBase& actor = world.Spawn(Person, {0, 0, 0}, Enemies);
    actor.Activate();
    IExtendedState* hunting = actor.mind.GetActiveState();
    for (StatusEffectType type : {StatusEffectType::Burning, StatusEffectType::Virus, StatusEffectType::None}) {
        actor.mind.AddStatusEffect(type);
        EXPECT_EQ(actor.mind.GetActiveState(), hunting) << NameOf(type);
    }
    actor.mind.AddStatusEffect(StatusEffectType::Fall);
    actor.mind.AddStatusEffect(StatusEffectType::Fall);
    actor.mind.AddStatusEffect(StatusEffectType::Balloons);
    EXPECT_NE(actor.mind.GetActiveState(), hunting);
    actor.mind.RemoveStatusEffect(StatusEffectType::Fall);
    EXPECT_NE(actor.mind.GetActiveState(), hunting);
    actor.mind.RemoveStatusEffect(StatusEffectType::Balloons);
    EXPECT_EQ(actor.mind.GetActiveState(), hunting);
}

TEST(HitPoints, AreRoundedToOneDecimalAndNeverGrowByDamage) {
    ActorWorld world;
    CombatActorBase& actor = world.Spawn(Person, {0, 0, 0}, Enemies);
    CombatActorHealth& health = *actor.health;
    struct Case {
        float before, damage, after;
    };
    for (const Case& c : {Case{12.25f, 10, 2.2f}, {12.75f, 10, 2.8f}, {50, -20, 50}, {50, NAN, 50}, {50, 0.04f, 50}}) {
        health.currentHp = c.before;
        health.TakeDamage(c.damage, true);
        EXPECT_FLOAT_EQ(health.currentHp, c.after) << c.before << " - " << c.damage;
    }
    health.immortal = true;
    health.TakeDamage(1000, true);
    EXPECT_FALSE(actor.dead);
}

TEST(Death, OfOneJustSpawnedIsNotForgotten) {
    ActorWorld world;
    CombatActorBase& actor = world.Place(Person, {0, 0, 0}, Enemies);
    world.RunSeconds(0.2);
    actor.Die();
    world.RunSeconds(1);
    EXPECT_TRUE(ActorsController::Instance()->CombatActors.empty());
    EXPECT_EQ(ActorsController::Instance()->DeadActors.size(), 1u);
    EXPECT_TRUE(actor.mind.HasStatusEffect(StatusEffectType::Death));
}

TEST(Death, CanBeUndone) {
    ActorWorld world;
    CombatActorBase& actor = world.Spawn(Person, {0, 0, 0}, Enemies);
    CombatActorBase& vorlim = world.Spawn(GameObjectType::Banana, {8, 0, 0}, Vorlims);
    int deaths = 0;
    CombatActorBase::OnDie->Add([&](CombatActorBase*) { ++deaths; });
    actor.Activate();
    actor.health->TakeDamage(1000, true);
    actor.Die();
    EXPECT_EQ(deaths, 1);
    EXPECT_TRUE(actor.dead);
    world.RunSeconds(2);
    EXPECT_LT(actor.GetComponentInChildren<Animator>()->GetBone(HumanBone::Head)->Position().y, 0.9f)
        << "it stands about dead";

    actor.ToolGunResurrect();
    ASSERT_TRUE(world.RunUntil([&] { return !actor.dead; }, 8));
    world.RunSeconds(2);
    EXPECT_EQ(actor.health->currentHp, actor.health->maxHP);
    EXPECT_TRUE(actor.isActive);
    EXPECT_GT(actor.GetComponentInChildren<Animator>()->GetBone(HumanBone::Head)->Position().y, 1.2f);
    EXPECT_TRUE(ActorsController::Instance()->DeadActors.empty());
    EXPECT_EQ(actor.fire.burnHp, 100);

    const Ref<CombatActorBase> gone(vorlim);
    vorlim.SetControlledByTornado(true);
    world.RunSeconds(4);
    EXPECT_TRUE(gone) << "the tornado kills them when it lets go";
    gone->SetControlledByTornado(false);
    world.RunSeconds(2.4);
    EXPECT_TRUE(gone);
    world.RunSeconds(0.3);
    EXPECT_FALSE(gone);
}

// Things that take hold of an actor in the middle of a fight.
enum class Hold { Ice, Rope, Hand, Storm, Death };

// Tries an actor of each kind of attack. Five seconds later it is silent and still, and when it is let go it fights on.
TEST(Ailments, NothingOfAnAttackOutlastsIt) {
    using enum GameObjectType;
    for (const GameObjectType type :
         {Stallker, DoeyStalker, OmniDroidLvl12, Sun_1, ToiletHelicopter, ToiletCrab, HungryWormGreen,
          ToiletGmanUpgraded, Kinger, Alpha, ToiletFlameThrower, ThePrototype, TitanCameraMan})
        for (const Hold hold : {Hold::Ice, Hold::Rope, Hold::Hand, Hold::Storm, Hold::Death}) {
            SCOPED_TRACE(std::string(NameOf(type)) + ", " + std::to_string(int(hold)));
            ActorWorld world;
            GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
            Transform& post = world.AddBox({3, 1, -6}, {0.3f, 2, 0.3f}).GetTransform();
            CombatActorBase& actor = world.Place(type, {0, 0, -4}, Enemies);
            CombatActorBase& foe = world.Place(Person, {0, 0, actor.currentSize + 1}, Allias);
            world.RunSeconds(0.7);
            actor.health->currentHp = actor.health->maxHP = foe.health->currentHp = foe.health->maxHP = 1e5f;
            foe.damage = 0;
            actor.Activate();
            const auto strikes = [&] {
                const float before = foe.health->currentHp;
                return world.RunUntil([&] { return foe.health->currentHp < before; }, 20);
            };
            ASSERT_TRUE(strikes());
            InteractableGravyObject& body = *actor.interactableGravyObject;
            Ref<MyRope> rope;
            switch (hold) {
                case Hold::Ice: actor.FreezeIce(); break;
                case Hold::Rope:
                    rope = Instantiate(*Resources().Load<GameObject>("Prefabs/Tools/Rope"), Vector3(), {})
                               .GetComponent<MyRope>();
                    rope->SetStartPoint({actor.transform, actor.transform.Position() + Vector3::Up});
                    rope->SetEndPoint({post, post.Position()});
                    break;
                case Hold::Hand:
                    body.block = false;  // as on the device of another player
                    ASSERT_TRUE(body.Grab(true));
                    break;
                case Hold::Storm: actor.SetControlledByTornado(true); break;
                case Hold::Death: actor.Die(); break;
            }
            world.RunSeconds(5);
            EXPECT_EQ(LeftOfAttack(actor), "nothing");
            if (hold == Hold::Storm || hold == Hold::Death) continue;  // no actor fights on after these
            if (hold == Hold::Ice) actor.UnFreeze();
            if (rope) Destroy(rope->gameObject);
            if (hold == Hold::Hand) body.Throw();
            EXPECT_TRUE(strikes()) << "he fights on";
        }
}

}  // namespace
}  // namespace game
