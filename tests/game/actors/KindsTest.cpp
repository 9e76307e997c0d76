#include <gtest/gtest.h>

#include <set>

#include "actors/EvilVehicleBrain.h"
#include "actors/SkillEditor.h"
#include "actors/kinds/AiController.h"
#include "actors/kinds/AiNickname.h"
#include "actors/kinds/CompositeCharacter.h"
#include "actors/kinds/CompositeWeapon.h"
#include "actors/kinds/Drone.h"
#include "actors/kinds/FlyingEnemy.h"
#include "actors/kinds/ShooterActor.h"
#include "actors/kinds/Stalker.h"
#include "actors/kinds/WormAnimation.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/data/Files.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/actors/ActorWorld.h"
#include "game/catalogue/BuilderScene.h"
#include "game/world/OpenMap.h"
#include "online/session/NetCore.h"
#include "player/CharacterHealth.h"
#include "player/ViewController.h"
#include "vehicles/ai/AIPath.h"
#include "weapons/Bullet.h"
#include "weapons/MyRope.h"
#include "weapons/Pool.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/attachments/Attachments.h"
#include "world/MapData.h"
#include "world/MapScenes.h"

namespace game {
namespace {

// All types whose line of the catalogue names one of these kinds.
std::vector<GameObjectType> AllOf(std::set<std::string> kinds) {
    const TestWorld world;
    std::vector<GameObjectType> types;
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [type, row] : chapter.rows)
            if (kinds.contains(row.kind)) types.push_back(type);
    return types;
}

// These kinds hurt their foe without coming near.
TEST(Kinds, StalkersGunmenAndFlyersFightFromAfar) {
    const auto types = AllOf({"stalker", "omnidroid", "gunman", "flyer"});
    EXPECT_GE(types.size(), 17u);
    for (const GameObjectType type : types) {
        SCOPED_TRACE(NameOf(type));
        ActorWorld world;
        CombatActorBase& fighter = world.Place(type, {0, 0, 0}, Enemies);
        CombatActorBase& victim = world.Spawn(Person, {0, 0, 12}, Allias);
        const float healthy = victim.health->currentHp;
        fighter.Activate();
        EXPECT_TRUE(world.RunUntil([&] { return victim.health->currentHp < healthy; }, 12));
        EXPECT_GT(Vector3::Distance(fighter.transform.Position(), victim.transform.Position()), 4);
    }
}

TEST(Kinds, AWallStopsBeamsAndShots) {
    for (const GameObjectType type : AllOf({"stalker", "omnidroid", "gunman"})) {
        SCOPED_TRACE(NameOf(type));
        ActorWorld world;
        world.AddBox({0, 5, 6}, {78, 10, 1});  // from edge to edge: nobody gets round it
        CombatActorBase& fighter = world.Place(type, {0, 0, 0}, Enemies);
        CombatActorBase& victim = world.Spawn(Person, {0, 0, 12}, Allias);
        const float healthy = victim.health->currentHp;
        fighter.Activate();
        world.RunSeconds(4);
        EXPECT_EQ(victim.health->currentHp, healthy);
    }
}

TEST(Kinds, AStalkerBurnsAndRests) {
    ActorWorld world;
    auto& stalker = static_cast<Stalker&>(world.Place(GameObjectType::Stallker, {0, 0, 0}, Enemies));
    CombatActorBase& victim = world.Spawn(Person, {0, 0, 8}, Allias);
    victim.health->immortal = true;
    stalker.Activate();
    const auto burns = [&] { return !stalker.beams.states.empty() && stalker.beams.states[0]; };
    ASSERT_TRUE(world.RunUntil(burns, 3));
    world.RunSeconds(stalker.attackTime + 0.3);
    EXPECT_FALSE(burns());
    world.RunSeconds(stalker.pauseTime);
    EXPECT_TRUE(burns());
    stalker.Die();
    EXPECT_FALSE(burns()) << "the dead burn nobody";
}

TEST(Kinds, AFlyerRisesAndFallsDead) {
    ActorWorld world;
    CombatActorBase& flyer = world.Spawn(GameObjectType::ToiletHelicopter, {0, 0, 0}, Enemies);
    world.RunSeconds(2);
    EXPECT_NEAR(flyer.transform.Position().y, 15, 0.5f);
    flyer.Die();
    world.RunSeconds(5);
    EXPECT_LT(flyer.transform.Position().y, 2);
    flyer.ToolGunResurrect();
    world.RunSeconds(5);
    EXPECT_GT(flyer.transform.Position().y, 12);
}

TEST(Kinds, AFlyerThatWasKnockedOverFightsOnOnceItIsUp) {
    ActorWorld world;
    CombatActorBase& flyer = world.Spawn(GameObjectType::Ufo, {0, 0, 0}, Enemies);
    flyer.Activate();
    world.RunSeconds(2);
    flyer.interactableGravyObject->Push({0, 0, 1}, 100);
    flyer.FreezeIce();
    world.RunSeconds(3);
    flyer.UnFreeze();
    EXPECT_TRUE(world.RunUntil([&] { return flyer.isActive && flyer.transform.Position().y > 12; }));
    EXPECT_FALSE(flyer.interactableGravyObject->LyingDown);
}

TEST(Kinds, AFlyerIsNotFoughtByTheFrozen) {
    ActorWorld world;
    CombatActorBase& flyer = world.Place(GameObjectType::ToiletHelicopter, {0, 0, 9}, Enemies);
    CombatActorBase& foe = world.Place(GameObjectType::ToiletScientist, {0, 0, 0}, Allias);
    world.RunSeconds(2.2);
    flyer.health->currentHp = flyer.health->maxHP = 1e5f;
    ASSERT_TRUE(foe.GetSuperPowerByType(SuperPowerAttackType::Range));
    foe.FreezeIce();
    foe.Activate();
    const auto usesPower = [&] { return foe.AtLeastOneSuperPowerIsActive(); };
    EXPECT_FALSE(world.RunUntil(usesPower, 5));
    foe.UnFreeze();
    EXPECT_TRUE(world.RunUntil(usesPower, 10));
}

TEST(Kinds, AFlyerWhoseFoesAreGoneStaysWhereItIs) {
    ActorWorld world;
    CombatActorBase& flyer = world.Spawn(GameObjectType::Ufo, {0, 0, 0}, Enemies);
    const Ref<GameObject> victim(world.Spawn(Person, {0, 0, 30}, Allias).gameObject);
    flyer.Activate();
    ASSERT_TRUE(world.RunUntil([&] { return flyer.transform.Position().z > 2; }));
    Destroy(*victim);
    world.RunSeconds(1);
    const Vector3 place = flyer.transform.Position();
    world.RunSeconds(5);
    EXPECT_LT(Vector3::Distance(flyer.transform.Position(), place), 0.5f);
}

TEST(Kinds, AFlyerStaysUnderTheRoofAndFiresFromThere) {
    ActorWorld world;
    world.AddBox({0, 7.25f, 0}, {40, 0.5f, 40});
    CombatActorBase& flyer = world.Spawn(GameObjectType::Ufo, {0, 0, 0}, Enemies);
    world.RunSeconds(2);
    EXPECT_GT(flyer.transform.Position().y, 2);
    EXPECT_LT(flyer.transform.Position().y, 7);
    CombatActorBase& victim = world.Spawn(Person, {0, 0, 9}, Allias);
    flyer.Activate();
    EXPECT_TRUE(world.RunUntil([&] { return victim.health->currentHp < victim.health->maxHP; }, 10));
    EXPECT_LT(flyer.transform.Position().y, 7);
}

// Ice also brings down a flyer that nobody has woken yet.
TEST(Kinds, IceBringsAFlyerDownAndItRisesWhenItThaws) {
    ActorWorld world;
    CombatActorBase& flyer = world.Spawn(GameObjectType::ToiletUfo, {0, 0, 0}, Enemies);
    world.RunSeconds(2);
    flyer.FreezeIce();
    world.RunSeconds(3);
    EXPECT_LT(flyer.transform.Position().y, 2);
    flyer.UnFreeze();
    world.RunSeconds(3);
    EXPECT_NEAR(flyer.transform.Position().y, 15, 0.5f);
}

TEST(Kinds, ASaucerAboveItsFoeDoesNotStandOnItsRim) {
    ActorWorld world;
    auto& saucer = static_cast<FlyingEnemy&>(world.Spawn(GameObjectType::Ufo, {0, 0, 0}, Enemies));
    world.Spawn(Person, {0, 0, 3}, Allias).health->immortal = true;
    world.RunSeconds(2.5);  // until the saucer has risen
    saucer.Activate();
    world.RunSeconds(0.2);
    saucer.taretDir = {0, 15, 0};
    world.RunSeconds(6);
    EXPECT_LT(saucer.transform.Forward().y, -0.9f) << "it aims at him";
    EXPECT_GT(saucer.transform.Find("Body")->Up().y, 0.8f);
}

TEST(Kinds, AWormTrailsBehindItsHeadAndGrowsWhenItKills) {
    ActorWorld world;
    CombatActorBase& worm = world.Spawn(GameObjectType::HungryWorm, {0, 0, 0}, Enemies);
    const auto& rings = worm.GetComponent<WormAnimation>()->_bodyParts;
    const auto shown = [&] {
        return std::ranges::count_if(rings, [](const auto& ring) { return ring->gameObject.ActiveSelf(); });
    };
    ASSERT_EQ(shown(), 7);
    CombatActorBase& victim = world.Spawn(Person, {6, 0, 6}, Allias);
    worm.Activate();
    ASSERT_TRUE(world.RunUntil([&] { return worm.isFighting; }, 10));
    const Vector3 way = worm.transform.Position() - rings[6]->Position();
    EXPECT_GT(way.Length(), 1.5f);
    EXPECT_LT(way.Length(), 6);
    victim.health->currentHp = 1;
    ASSERT_TRUE(world.RunUntil([&] { return victim.dead; }, 5));
    EXPECT_EQ(shown(), 8);
    const auto ice = std::make_shared<Material>();
    worm.looks.CoverWith(ice);
    EXPECT_EQ(rings[7]->GetComponentInChildren<Renderer>()->materials.front(), ice) << "what has grown freezes, too";
    worm.looks.Uncover();
    for (int i = 0; i < 11; ++i) worm.ChangeScale(true);
    world.RunSeconds(1);
    for (const auto& ring : rings) EXPECT_GT(ring->Position().y, 0.5f) << "a giant is in the ground";
    for (int i = 0; i < 11; ++i) worm.ChangeScale(false);
    worm.Die();
    world.RunSeconds(3);
    for (const auto& ring : rings) EXPECT_LT(ring->Position().y, 1) << "the tail of the dead rises";
}

TEST(Kinds, AWormInTheHandTurnsTheWayItIsCarried) {
    ActorWorld world;
    for (const auto type : {GameObjectType::HungryWorm, GameObjectType::HungryWormGreen}) {
        CombatActorBase& worm = world.Spawn(type, {0, 0, 0}, Enemies);
        worm.interactableGravyObject->holded = true;
        for (int i = 0; i < 180; ++i) {
            worm.transform.SetPosition({float(i) * 0.05f, 3, 0});
            world.RunFrames(1);
        }
        EXPECT_GT(worm.transform.Forward().x, 0.8f) << NameOf(type);
        Destroy(worm.gameObject);
    }
}

SavedCharacter Record(std::vector<SavedCharacter::Configuration> parts) {
    SavedCharacter saved;
    saved.modType = GameObjectType::CompositeAgent;
    saved.typeOfActor = int(Allias);
    saved.configurations = std::move(parts);
    return saved;
}

TEST(Kinds, ACharacterIsMadeOfTheRecordedParts) {
    using Part = CharacterPartsCategoryType;
    ActorWorld world;
    CombatActorBase& actor = world.Spawn(GameObjectType::CompositeAgent, {0, 0, 0}, Enemies);
    const auto* composite = actor.GetComponentInChildren<CompositeCharacter>();
    const auto shown = [&](Part part) {
        std::string names;
        for (const auto& category : composite->categories)
            if (category.categoryType == part)
                for (const Transform* child : category.categoryParent->GetTransform().Children())
                    if (child->gameObject.ActiveSelf()) names += child->Name();
        return names;
    };
    CompositeCharacter::Build(actor,
                              Record({{int(Part::Heads), 3}, {int(Part::Accessories), -1}, {int(Part::Bodies), 1}}));
    EXPECT_EQ(shown(Part::Heads), "people/head-tv");
    EXPECT_EQ(shown(Part::Accessories), "");
    EXPECT_EQ(actor.typeOfActor, Allias);

    // Records come from other players, and may hold anything.
    CombatActorBase& other = world.Spawn(GameObjectType::CompositeAgent, {5, 0, 0}, Enemies);
    composite = other.GetComponentInChildren<CompositeCharacter>();
    SavedCharacter hostile = Record({{int(Part::Heads), 99}, {int(Part::Bodies), -7}, {1234, 5}, {-1, -1}});
    hostile.typeOfActor = 77;
    CompositeCharacter::Build(other, hostile);
    EXPECT_EQ(shown(Part::Heads), "");
    EXPECT_EQ(shown(Part::Bodies), "jumper") << "it is left without a body";
    EXPECT_EQ(other.typeOfActor, Enemies);
    world.RunSeconds(0.5);
}

TEST(Kinds, SoIsTheGunOfThePlayer) {
    using Part = CharacterPartsCategoryType;
    using Ombrevo::Kestrune::WeaponType;
    ActorWorld world;
    GameObject& inventory = GameObject::Create("Inventory");
    ShotPools pools;
    BuildWeapon(inventory, WeaponType::CompositeWeapon, WeaponRows().at(WeaponType::CompositeWeapon), pools);
    auto& gun = *inventory.GetComponentInChildren<CompositeWeapon>(true);
    const auto shown = [&] {
        std::string names;
        for (const auto& category : gun.categories)
            if (category.categoryParent)
                for (const Transform* part : category.categoryParent->GetTransform().Children())
                    if (part->gameObject.ActiveSelf()) names += part->Name() + ' ';
        return names;
    };
    SavedCharacter saved = Record({{int(Part::WeaponBodies), 2}, {int(Part::Scopes), 1}, {int(Part::Silencers), -1}});
    saved.damage = 40;
    saved.roundsPerMinute = 299.9f;
    gun.BuildWeapon(saved);
    EXPECT_EQ(shown(), "smg scope-long ");
    EXPECT_EQ(gun.weapon->controller, gun.bodies[2].controller);
    EXPECT_EQ(gun.weapon->icon, gun.bodies[2].ico);
    const Vector3 end = gun.bodies[2].silencersAttach->Position();
    const auto fromEnd = [&](const Component* part) { return Vector3::Distance(part->transform.Position(), end); };
    EXPECT_LT(fromEnd(gun.weapon->GetComponentInChildren<Ombrevo::Kestrune::Muzzle>(true)), 1e-3f)
        << "it flashes where another one ends";
    EXPECT_LT(fromEnd(gun.weapon->GetComponentInChildren<Ombrevo::Kestrune::Laser>(true)), 0.05f)
        << "its laser hangs in the air";
    const auto& paint = gun.bodies[2].boby->GetComponent<MeshRenderer>()->materials;
    saved.configurations = {{int(Part::Colors), 1}, {int(Part::DetailsColors), 5}};
    gun.BuildWeapon(saved);
    EXPECT_EQ(paint.at(0)->name, "blue") << "details";
    EXPECT_EQ(paint.at(1)->name, "red");
    EXPECT_GE(paint.size(), 3u) << "grip and barrel keep their colours";
    EXPECT_EQ(gun.weapon->damage, 40);
    EXPECT_EQ(gun.weapon->roundsPerMinutes, 299);

    gun.BuildWeapon(Record({{int(Part::WeaponBodies), 2}}));
    EXPECT_EQ(shown(), "smg ");
    EXPECT_EQ(paint.at(0)->name + paint.at(1)->name, "DetailsMain") << "nothing stays of the gun that he had before";

    saved.configurations = {{int(Part::WeaponBodies), 99}, {int(Part::Scopes), -8}, {int(Part::Colors), 1000}, {77, 1}};
    saved.damage = NAN;
    saved.roundsPerMinute = -1e30f;
    gun.BuildWeapon(saved);
    EXPECT_EQ(shown(), "rifle ");
    EXPECT_EQ(gun.weapon->damage, 40);
    EXPECT_EQ(gun.weapon->roundsPerMinutes, 299);
}

TEST(Kinds, TheGunmanWhoPlaysByHimselfBuildsFightsAndComesBack) {
    ActorWorld world;
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    Navigation().BuildNow();
    auto& gunman =
        *Instantiate(*Resources().Load<GameObject>("Prefabs/Characters/AiGunman")).GetComponent<AiController>();
    EXPECT_TRUE(world.RunUntil([] { return !FindComponents<InteractableGravyObject>().empty(); }, 60))
        << "he builds nothing";
    world.RunSeconds(240);
    EXPECT_LE(FindComponents<InteractableGravyObject>().size(), 12u) << "the map fills up";
    GameObject& victim = GameObject::Create("Victim");
    victim.SetLayer(Layer::Character);
    victim.AddComponent<BoxCollider>().SetCenter({0, 1, 0});
    EXPECT_TRUE(world.RunUntil(
        [&] {
            victim.GetTransform().SetPosition(gunman.transform.Position() + gunman.transform.Forward() * 8);
            return std::ranges::any_of(FindComponents<Bullet>(), &Bullet::IsActiveAndEnabled);
        },
        20))
        << "he does not shoot";
    gunman.GetComponent<CombatActorHealth>()->TakeHit({.amount = INFINITY});  // the strongest bomb
    ASSERT_TRUE(gunman.dead);
    Destroy(victim);
    world.RunSeconds(10.2);
    EXPECT_FALSE(gunman.dead);
    EXPECT_LT(gunman.transform.Position().Length(), 3);
}

TEST(Kinds, TheGunmanBuildsNothingOnTheWayOfComputerDrivers) {
    ActorWorld world;
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    Navigation().BuildNow();
    GameObject::Create("Way").AddComponent<Trundor::AIPath>([](Trundor::AIPath& path) {
        for (int i = 0; i < 55; ++i) {  // to and fro over the eastern half
            Transform& point = path.transform.AddChild("Point");
            point.SetPosition({8.0f * float(i / 11 + 1), 0, 8.0f * float(i % 11 - 5)});
            path.Waypoints.push_back({Ref<Transform>(point)});
        }
    });
    Instantiate(*Resources().Load<GameObject>("Prefabs/Characters/AiGunman"));
    for (int i = 0; i < 180; ++i) {
        world.RunSeconds(1);
        for (const auto* thing : FindComponents<InteractableGravyObject>())
            ASSERT_LT(thing->transform.Position().x, 4) << thing->Name();
    }
    EXPECT_FALSE(FindComponents<InteractableGravyObject>().empty());
}

TEST(Kinds, TheGunmanDoesNotShootAtHousesOfPlayers) {
    for (const bool hasWall : {false, true}) {
        ActorWorld world;
        if (hasWall) {
            GameObject& wall = world.AddBox({0, 5, 4}, {78, 10, 0.3f});
            wall.SetLayer(Layer::GravyGunObject);
            wall.SetTag("Buildings");
        }
        Navigation().BuildNow();
        Instantiate(*Resources().Load<GameObject>("Prefabs/Characters/AiGunman"));
        GameObject& victim = GameObject::Create("Victim");
        victim.GetTransform().SetPosition({0, 0, 8});
        victim.SetLayer(Layer::Character);
        victim.AddComponent<BoxCollider>().SetCenter({0, 1, 0});
        const bool shoots = world.RunUntil(
            [] { return std::ranges::any_of(FindComponents<Bullet>(), &Bullet::IsActiveAndEnabled); }, 5);
        EXPECT_EQ(shoots, !hasWall);
    }
}

TEST(Kinds, TheGunmanStandsOnSomeMapsAndInNoRoom) {
    std::vector<std::string> maps;
    {
        TestWorld world;
        for (const std::string& map : MapScenes()) {
            const auto data = Resources().Load<MapData>("maps/" + map);
            if (data && std::ranges::count(data->things, "Characters/AiGunman", &MapData::Thing::prefab))
                maps.push_back(map);
        }
    }
    EXPECT_GE(maps.size(), 2u);
    for (const std::string& map : maps) {
        TestWorld world;
        OpenMap(map);
        world.RunSeconds(1);
        const auto* gunman = FindComponent<AiController>();
        ASSERT_TRUE(gunman) << map;
        const Vector3 start = gunman->transform.Position();
        EXPECT_TRUE(world.RunUntil([&] { return Vector3::Distance(gunman->transform.Position(), start) > 3; }, 30))
            << "he does not move on " << map;
        const auto* name = gunman->GetComponentInChildren<AiNickname>();
        ASSERT_TRUE(name && Camera::Main()) << map;
        EXPECT_TRUE(Camera::Main()->layerMask >> name->txt->gameObject.Layer() & 1) << "nobody reads his name";
        gunman->inventory->Child(0).gameObject.SetActive(true);
        const auto* shots = gunman->inventory->Child(0).gameObject.GetComponentInChildren<Pool>(true);
        ASSERT_FALSE(shots->ignoreCollisionWith.empty());
        for (const Ref<Collider>& passed : shots->ignoreCollisionWith)
            ASSERT_TRUE(passed->transform.IsChildOf(gunman->transform)) << "his shots pass through " << passed->Name();
    }
    TestWorld world;
    TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
    const Ref<GameObject> gunman(Instantiate(*Resources().Load<GameObject>("Prefabs/Characters/AiGunman")));
    world.RunFrames(2);
    EXPECT_FALSE(gunman);
}

// CameraMan turns into CameraManMonster. SeaMonster is no such form, as it was always a monster.
TEST(Kinds, OnlyTheOtherFormsOfSomebodyAreOnTheSideOfMonsters) {
    TestWorld world;
    int forms = 0;
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [type, row] : chapter.rows) {
            const auto* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
            const auto* actor = original ? original->GetComponent<CombatActorBase>() : nullptr;
            if (!actor) continue;
            const bool form =
                row.type.ends_with("Monster") && EnumFromName<GameObjectType>(row.type.substr(0, row.type.size() - 7));
            EXPECT_EQ(actor->typeOfActor == Monsters, form) << row.type;
            forms += form;
            if (type == GameObjectType::SeaMonster || type == GameObjectType::TriceradrumMonster) {
                EXPECT_EQ(actor->typeOfActor, Enemies) << row.type;
            }
        }
    EXPECT_GT(forms, 10);
}

TEST(Kinds, TheDroneTakesItsPlaceAndShootsWhoHuntsThePlayer) {
    ActorWorld world;
    GameObject& player = GameObject::Create("Player");
    GameObject::Create("View").AddComponent<ViewController>().currentTarget = player.GetTransform();
    const GameObject* original = Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::Drone));
    auto& drone = *Instantiate(*original, {20, 1, 20}, {}).GetComponent<Drone>();
    EXPECT_TRUE(world.RunUntil([&] { return drone.currentState == FlyingStates::OnPoint; }, 15));
    CombatActorBase& friendly = world.Place(Person, {3, 0, 12}, Allias);
    CombatActorBase& foe = world.Spawn(Person, {-3, 0, 12}, Enemies);
    const float healthy = foe.health->currentHp, unhurt = friendly.health->currentHp;
    foe.isActive = friendly.isActive = true;
    EXPECT_TRUE(world.RunUntil([&] { return foe.health->currentHp < healthy; }, 10));
    EXPECT_EQ(friendly.health->currentHp, unhurt);

    // A drone that is hidden in the middle of a fight goes on when it is shown again.
    for (int i = 0; i < 2; ++i) {
        drone.gameObject.SetActive(false);
        world.RunSeconds(0.5);
        drone.gameObject.SetActive(true);
        foe.health->currentHp = foe.health->maxHP;
        EXPECT_TRUE(world.RunUntil([&] { return foe.health->currentHp < foe.health->maxHP; }, 15));
    }

    Destroy(foe.gameObject);
    friendly.SetCurrentBehaviour(ActorBehaviorType::Loner);
    EXPECT_TRUE(world.RunUntil([&] { return friendly.health->currentHp < unhurt; }, 10)) << "he fights all";

    // The drone keeps up with a player who runs.
    Destroy(friendly.gameObject);
    for (int i = 0; i < 300; ++i) {
        player.GetTransform().SetPosition({0, 0, -float(i) * 0.12f});
        world.RunFrames(1);
    }
    EXPECT_LT(Vector3::Distance(drone.transform.Position(), player.GetTransform().Position()), 20);

    const Ref<GameObject> blast = drone.explosive;
    drone.Die();
    world.RunSeconds(1);
    EXPECT_TRUE(blast && blast->ActiveInHierarchy());
    world.RunSeconds(5);
    EXPECT_FALSE(blast);
}

TEST(Kinds, ADroneStaysInTheAirWhereTheGravityGunLetsItGo) {
    BuilderScene scene;
    InteractableGravyObject& drone = scene.Put(GameObjectType::Drone, {0, 1.5f, 6});
    scene.RunUntil([&] { return drone.GetComponent<Drone>()->currentState == FlyingStates::OnPoint; }, 10);
    scene.LookAt(drone.transform.Position());
    scene.Hold(true);
    ASSERT_TRUE(drone.holded);
    scene.LookAt({0, 2, 6});
    scene.RunSeconds(1);
    scene.Hold(false);
    scene.RunSeconds(3);
    EXPECT_GT(drone.transform.Position().y, 1);
}

TEST(Kinds, GunmenOfTheGangDoNotShootThePlayerInTheBack) {
    BuilderScene scene;
    SetUpCollisionLayers();
    Navigation().BuildNow();
    CombatActorBase& mate = *scene.Put(GameObjectType::ToiletSoldier, {0, 0, -5}).combatActor;
    CombatActorBase& foe = *scene.Put(GameObjectType::ToiletSoldier, {0, 0, 14}).combatActor;
    foe.damage = 0;
    foe.health->currentHp = foe.health->maxHP = 5000;
    scene.RunSeconds(0.7);
    mate.SetCurrentBehaviour(ActorBehaviorType::GangMember);
    mate.Activate();
    EXPECT_TRUE(scene.RunUntil([&] { return foe.health->currentHp < 5000; }, 15));
    EXPECT_EQ(scene.player.characterHealth->health, scene.player.characterHealth->maxHealth);
}

TEST(Kinds, AlliesThrowAtThePlayerOnceTheyHuntHim) {
    for (const bool isInfected : {false, true}) {
        SCOPED_TRACE(isInfected ? "infected" : "told to fight all");
        BuilderScene scene;
        SetUpCollisionLayers();
        Navigation().BuildNow();
        CombatActorBase& ally = *scene.Put(GameObjectType::PlumberWoman, {0, 0, 9}).combatActor;
        CombatActorBase& foe = *scene.Put(GameObjectType::GToilet, {0, 0, 16}).combatActor;
        ally.damage = foe.damage = 0;
        ally.Activate();
        ASSERT_TRUE(scene.RunUntil([&] { return foe.health->currentHp < foe.health->maxHP; }, 15));
        Destroy(foe.gameObject);
        isInfected ? ally.Virus() : ally.SetCurrentBehaviour(ActorBehaviorType::Loner);
        const CharacterHealth& health = *scene.player.characterHealth;
        EXPECT_TRUE(scene.RunUntil([&] { return health.health < health.maxHealth; }, 15));
    }
}

TEST(Kinds, TheDroneAlsoShootsInAHouseOfPlayers) {
    ActorWorld world;
    const auto build = [&](Vector3 center, Vector3 size) {
        GameObject& wall = world.AddBox(center, size);
        wall.SetLayer(Layer::GravyGunObject);
        wall.SetTag("Buildings");
    };
    for (const float side : {-1.0f, 1.0f}) {
        build({side * 6, 2, 0}, {1, 4, 13});
        build({0, 2, side * 6}, {13, 4, 1});
    }
    build({0, 4.5f, 0}, {13, 1, 13});
    GameObject& player = GameObject::Create("Player");
    player.GetTransform().SetPosition({0, 1.5f, 0});
    GameObject::Create("View").AddComponent<ViewController>().currentTarget = player.GetTransform();
    const GameObject* original = Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::Drone));
    Instantiate(*original, {1, 1, -3}, {});
    CombatActorBase& foe = world.Spawn(Person, {-3, 0, -3}, Enemies);
    foe.isActive = true;
    EXPECT_TRUE(world.RunUntil([&] { return foe.health->currentHp < foe.health->maxHP; }, 15));
}

TEST(Kinds, TheDroneShootsTheMonsterThatItSeesAndNotAtTheWallOfALockedOne) {
    BuilderScene scene;
    CharacterHealth::Instance()->immortalForever = true;
    const Vector3 cell(-6, 0, 12);
    for (const float side : {-2.0f, 2.0f}) {
        scene.AddWall(cell + Vector3(side, 1.5f, 0), {0.3f, 3, 4.3f});
        scene.AddWall(cell + Vector3(0, 1.5f, side), {4.3f, 3, 0.3f});
    }
    scene.AddWall(cell + Vector3(0, 3.1f, 0), {4.3f, 0.3f, 4.3f});
    Navigation().BuildNow();
    scene.LookAt({0, 1.5f, 30});
    scene.Put(GameObjectType::Drone, {2, 4, 6});
    scene.RunSeconds(2.5);
    CombatActorBase& locked = *scene.Put(GameObjectType::ToiletCrab, cell).combatActor;
    CombatActorBase& free = *scene.Put(GameObjectType::ToiletCrab, {6, 0, 13}).combatActor;
    locked.Activate();
    free.Activate();
    EXPECT_TRUE(scene.RunUntil([&] { return free.dead; }, 20));
}

// --- Size, forms and riders ---

TEST(Kinds, AGiantWalksFightsAndFallsInItsSize) {
    ActorWorld world;
    CombatActorBase& giant = world.Spawn(Person, {0, 0, 0}, Enemies);
    const float height = giant.currentHeight;
    for (int i = 0; i < 20; ++i) giant.ChangeScale(true);
    EXPECT_GT(giant.currentHeight, 2.7f * height);
    CombatActorBase& victim = world.Spawn(Person, {0, 0, 14}, Allias);
    giant.Activate();
    EXPECT_TRUE(world.RunUntil([&] { return victim.health->currentHp < victim.health->maxHP; }, 15));
    giant.Die();
    world.RunSeconds(3);
    for (const HumanBone bone :
         {HumanBone::Chest, HumanBone::Head, HumanBone::LeftLowerArm, HumanBone::RightLowerLeg}) {
        const HumanBoneInfo& info = Info(bone);
        const float length = info.position.Length() * giant.transform.LossyScale().y;
        EXPECT_NEAR(
            Vector3::Distance(giant.anim->GetBone(bone)->Position(), giant.anim->GetBone(info.parent)->Position()),
            length, length * 0.2f)
            << info.name;
    }
    EXPECT_LT(giant.anim->GetBone(HumanBone::Head)->Position().y, 2.5f) << "it stands";
}

TEST(Kinds, AMonsterReachesEquallyFarWhereverItFacedWhenItWasPlaced) {
    ActorWorld world;
    const auto* original =
        Resources().Load<GameObject>(TemplatePath(ChapterType::Downloadable, GameObjectType::Godzilla));
    std::vector<float> sizes;
    for (const float yaw : {0.0f, 90.0f, 180.0f}) {
        const Pose pose{{}, Quaternion::Euler(0, yaw, 0)};
        GameObject& giant = Instantiate(*original, nullptr, &pose);
        sizes.push_back(giant.GetComponent<CombatActorBase>()->currentSize);
        EXPECT_LT(Quaternion::Angle(giant.GetTransform().Rotation(), pose.rotation), 0.01f);
        DestroyNow(giant);
    }
    EXPECT_NEAR(sizes[1], sizes[0], 0.01f);
    EXPECT_NEAR(sizes[2], sizes[0], 0.01f);
}

TEST(Kinds, TheStrengthThatThePlayerChoseStaysWhenARowIsMissing) {
    ActorWorld world;
    const auto path = Files::Root() / "SkillsSettings";
    ASSERT_TRUE(Files::Write(path, R"({"characterSkills":[{"character":5,"hp":77,"dmg":3}]})"));
    GameObject& screen = GameObject::Create("Screen");
    screen.SetActive(false);
    auto& editor = screen.AddComponent<SkillEditor>();
    editor.categories = {ChapterType::Enemies};
    editor.skillPanelPrefab = Resources().Load<GameObject>("Menu/SkillRow");
    editor.defaultParent = screen.GetTransform();
    screen.SetActive(true);
    world.RunFrames(3);
    auto* row = screen.GetComponentInChildren<SkillPanel>();
    ASSERT_TRUE(row);
    row->sliderHp->SetValue(12);
    const GameObjectType changed = row->typeOfActor;
    screen.SetActive(false);  // long before all rows have been made
    EXPECT_EQ(SkillEditor::GetSkillsByType(changed).hp, 12);
    EXPECT_EQ(SkillEditor::GetSkillsByType(GameObjectType(5)).hp, 77);
    ASSERT_TRUE(Files::Write(path, "{\"characterSkills\": 3"));
    EXPECT_EQ(SkillEditor::GetSkillsByType(changed).hp, 0) << "a damaged file counts as none";

    screen.SetActive(true);
    EXPECT_EQ(row->GetSkills().hp, 12);
    const int usualDamage = row->GetSkills().dmg;
    row->sliderDmg->SetValue(77);
    screen.SetActive(false);
    EXPECT_EQ(SkillEditor::GetSkillsByType(changed).dmg, 77);
    screen.SetActive(true);
    row->sliderDmg->SetValue(float(usualDamage));
    screen.SetActive(false);
    EXPECT_EQ(SkillEditor::GetSkillsByType(changed).dmg, usualDamage) << "the player has taken the change back";
    screen.SetActive(true);
    row->sliderHp->SetValue(0);
    world.RunFrames(1);
    EXPECT_EQ(row->txtHp->GetText() + " " + row->txtDmg->GetText(), "usual usual");
    screen.SetActive(false);
    EXPECT_EQ(SkillEditor::GetSkillsByType(changed).hp, 0);
    EXPECT_EQ(SkillEditor::GetSkillsByType(changed).dmg, 0) << "he strikes as usual again";
    screen.SetActive(true);
    EXPECT_GT(row->GetSkills().hp, 0) << "it shows the usual strength again";
    EXPECT_EQ(row->GetSkills().dmg, usualDamage);
    row->sliderDmg->SetValue(0);
    EXPECT_EQ(row->GetSkills().dmg, 1) << "with 0 he would strike as hard as usual";
}

TEST(Kinds, CharactersStartAsStrongAsThePlayerWants) {
    ActorWorld world;
    const CombatActorBase& usual = world.Spawn(Person, {0, 0, 0}, Enemies);
    struct Case {
        const char* skills;
        float health, damage;
    };
    const float health = usual.health->maxHP, damage = usual.damage;
    for (const Case& c : {Case{R"("hp":250,"dmg":3)", 250, 3},
                          {R"("hp":0,"dmg":9)", health, 9},
                          {R"("hp":40)", 40, damage},
                          {R"("hp":-5,"dmg":-7)", health, damage},
                          {R"("hp":2147483647,"dmg":1e99)", 1e9f, damage},
                          {R"("hp":"many","dmg":[])", health, damage}}) {
        const std::string row = R"({"character":)" + std::to_string(int(Person)) + ",";
        ASSERT_TRUE(Files::Write(Files::Root() / "SkillsSettings",
                                 R"({"characterSkills":[)" + row + c.skills + "}," + row + R"("hp":1,"dmg":1}]})"));
        const CombatActorBase& actor = world.Spawn(Person, {5, 0, 0}, Enemies);
        EXPECT_EQ(actor.health->currentHp, c.health) << c.skills;
        EXPECT_EQ(actor.damage, c.damage) << c.skills;
    }

    constexpr auto Gunman = GameObjectType::Combine;
    ASSERT_TRUE(Files::Write(Files::Root() / "SkillsSettings",
                             R"({"characterSkills":[{"character":)" + std::to_string(int(Gunman)) + R"(,"dmg":3}]})"));
    const CombatActorBase& foe = world.Spawn(Person, {0, 0, 10}, Allias);
    world.Spawn(Gunman, {0, 0, 20}, Enemies).Activate();
    ASSERT_TRUE(world.RunUntil([&] { return foe.health->currentHp < foe.health->maxHP; }, 10));
    EXPECT_EQ(foe.health->maxHP - foe.health->currentHp, 3) << "he shoots as before";
}

TEST(Kinds, AnEvilCarHuntsThePlayer) {
    ActorWorld world;
    Navigation().BuildNow();
    GameObject& player = GameObject::Create("Player");
    player.SetLayer(Layer::Character);
    player.AddComponent<BoxCollider>().SetCenter({0, 1, 0});
    GameObject::Create("View").AddComponent<ViewController>().currentTarget = player.GetTransform();
    const auto* original = Resources().Load<GameObject>(TemplatePath(ChapterType::Vehicles, GameObjectType::WhiteCar));
    auto& brain = *Instantiate(*original, {25, 0.3f, 0}, {}).GetComponent<EvilVehicleBrain>();
    world.RunSeconds(2);
    EXPECT_GT(brain.transform.Position().x, 24) << "it starts by itself";
    brain.evilMode = true;
    EXPECT_TRUE(world.RunUntil([&] { return brain.transform.Position().Length() < 4; }, 12));

    // An evil car that lies on its roof gets up, and a heavy one is no slower to turn round.
    const auto* truck = Resources().Load<GameObject>(TemplatePath(ChapterType::Vehicles, GameObjectType::CarTruck));
    auto& other = *Instantiate(*truck, {0, 2, 25}, Quaternion::Euler(0, 0, 170)).GetComponent<EvilVehicleBrain>();
    world.RunSeconds(2);
    other.evilMode = true;
    EXPECT_TRUE(world.RunUntil([&] { return other.transform.Position().Length() < 5; }, 20));
    EXPECT_GT(other.transform.Up().y, 0.8f);
}

TEST(Kinds, AnEvilCarThatBacksIntoAWallDrivesOnAgain) {
    ActorWorld world;
    world.AddBox({0, 1, 28.3f}, {10, 2, 1});  // right behind the car
    Navigation().BuildNow();
    GameObject& player = GameObject::Create("Player");
    GameObject::Create("View").AddComponent<ViewController>().currentTarget = player.GetTransform();
    const auto* original = Resources().Load<GameObject>(TemplatePath(ChapterType::Vehicles, GameObjectType::WhiteCar));
    auto& brain = *Instantiate(*original, {0, 0.3f, 25}, Quaternion::Euler(0, 180, 0)).GetComponent<EvilVehicleBrain>();
    GameObject& barrier = world.AddBox({0, 1, 21.7f}, {10, 2, 1});
    world.RunSeconds(1);
    brain.evilMode = true;
    ASSERT_TRUE(world.RunUntil([&] { return brain.backGear; }));
    world.RunSeconds(1);
    Destroy(barrier);
    EXPECT_TRUE(world.RunUntil([&] { return brain.transform.Position().Length() < 5; }, 12));
}

// Somebody who stands doesn't hold an evil car like a post, and neither does a parked car. A thing that is frozen does.
TEST(Kinds, AnEvilCarDragsAlongPeopleAndParkedCarsButNothingFrozen) {
    struct Case {
        ChapterType chapter;
        GameObjectType type;
        bool frozen;
    };
    for (const Case& each : {Case{ChapterType::Allies, Person, false},
                             {ChapterType::Vehicles, GameObjectType::PoliceCar, false},
                             {ChapterType::Buildings, GameObjectType::Fridge, true}}) {
        SCOPED_TRACE(NameOf(each.type));
        ActorWorld world;
        Navigation().BuildNow();
        GameObject& player = GameObject::Create("Player");
        GameObject::Create("View").AddComponent<ViewController>().currentTarget = player.GetTransform();
        const auto spawn = [](ChapterType chapter, GameObjectType type, Vector3 place) -> InteractableGravyObject& {
            const auto* original = Resources().Load<GameObject>(TemplatePath(chapter, type));
            return *Instantiate(*original, place, {}).GetComponent<InteractableGravyObject>();
        };
        const auto& car = spawn(ChapterType::Vehicles, GameObjectType::WhiteCar, {0, 0.3f, -25});
        auto& tied = spawn(each.chapter, each.type, {0, 0.1f, -31});
        world.RunSeconds(1);
        if (each.frozen) tied.Freeze(true);
        auto& rod = *Instantiate(*Resources().Load<GameObject>("Prefabs/Tools/Rod")).GetComponent<MyRope>();
        rod.SetStartPoint({tied.transform, tied.transform.Position() + Vector3::Up * 0.5f});
        ASSERT_TRUE(rod.SetEndPoint({car.transform, car.transform.Position() + Vector3::Up * 0.5f}));
        world.RunSeconds(1);
        car.GetComponent<EvilVehicleBrain>()->evilMode = true;
        EXPECT_NE(world.RunUntil([&] { return car.transform.Position().Length() < 8; }, 15), each.frozen);
    }
}

TEST(Kinds, ACarLeavesAnotherOneFrozenInTheAir) {
    ActorWorld world;
    const auto* car = Resources().Load<GameObject>(TemplatePath(ChapterType::Vehicles, GameObjectType::WhiteCar));
    auto& frozen = *Instantiate(*car, {0, 1.1f, 0}, {}).GetComponent<InteractableGravyObject>();
    auto& other = *Instantiate(*car, {0, 0.3f, -8}, {}).GetComponent<Body>();
    world.RunFrames(1);
    frozen.Freeze(true);
    for (int i = 0; i < 120; ++i) {
        other.SetVelocity({0, 0, 8});
        world.RunFrames(1);
    }
    EXPECT_TRUE(frozen.rb->IsKinematic());
}

TEST(Kinds, AnAngelIsToldByItsWingsAndALonerByItsFlag) {
    ActorWorld world;
    for (const auto type : {Person, GameObjectType::ToiletCrab}) {
        CombatActorBase& actor = world.Spawn(type, {0, 0, 0}, Enemies);
        const auto shows = [&](const char* part) {
            const Transform* found = actor.transform.FindChildByName(part);
            return found && found->gameObject.ActiveInHierarchy();
        };
        EXPECT_FALSE(shows("WingsHolder"));
        actor.SetCurrentBehaviour(ActorBehaviorType::Angel);
        EXPECT_TRUE(shows("WingsHolder") && shows("NimbusHolder"));
        actor.SetCurrentBehaviour(ActorBehaviorType::Loner);
        EXPECT_TRUE(shows("FlagHolder") && !shows("WingsHolder"));
        actor.SetCurrentBehaviour(ActorBehaviorType::Default);
        EXPECT_FALSE(shows("WingsHolder") || shows("NimbusHolder") || shows("FlagHolder"));
    }
}

}  // namespace
}  // namespace game
