#include <gtest/gtest.h>

#include <cmath>
#include <map>

#include "engine/physics/HingeJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/actors/ActorWorld.h"
#include "world/BuildingComponent.h"
#include "world/MapBuilder.h"

namespace game {
namespace {

// One actor of each size and build, with the side on which it is made.
std::map<std::string, std::pair<GameObjectType, TypeOfActor>> Families() {
    std::map<std::string, std::pair<GameObjectType, TypeOfActor>> families;
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [type, row] : chapter.rows) {
            const auto* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
            const auto* actor = original ? original->GetComponent<CombatActorBase>() : nullptr;
            if (!actor || actor->typeOfActor == Parasite) continue;
            const Vector3 size = actor->interactableCollider->GetBounds().Size();
            std::string build = row.archetype;
            for (int axis = 0; axis < 3; ++axis)
                build += ' ' + std::to_string(int(std::round(std::log2(std::max(size[axis], 0.5f)))));
            families.try_emplace(build, type, actor->typeOfActor);
        }
    return families;
}

TEST(Fights, EveryKindHurtsEveryOtherThatItMayFight) {
    const auto families = [] {
        TestWorld world;
        return Families();
    }();
    EXPECT_GT(families.size(), 10u);
    const auto strikes = [](const auto& attacker, const auto& victim) {
        ActorWorld world;
        CombatActorBase& hunter = world.Place(attacker.first, {0, 0, -6}, attacker.second);
        CombatActorBase& prey = world.Spawn(victim.first, {0, 0, 6}, attacker.second == Allias ? Enemies : Allias);
        if (prey.Flies() && !hunter.CanHuntFlyers()) return;
        prey.health->currentHp = 1e6f;
        hunter.Activate();
        EXPECT_TRUE(world.RunUntil([&] { return prey.health->currentHp < 1e6f; }, 15))
            << NameOf(attacker.first) << " never strikes " << NameOf(victim.first) << ", "
            << Vector3::Distance(hunter.transform.Position(), prey.transform.Position()) << " m away";
    };
    // Each kind attacks some of the others, and all kinds are attacked.
    std::vector<std::pair<GameObjectType, TypeOfActor>> kinds;
    for (const auto& [build, kind] : families) kinds.push_back(kind);
    for (size_t i = 0; i < kinds.size(); ++i)
        for (size_t apart = 0; apart < kinds.size(); apart += std::max<size_t>(1, kinds.size() / 2))
            if (kinds[i].second != Animals) strikes(kinds[i], kinds[(i + apart) % kinds.size()]);
}

// Asks the physics in every frame, as a player who looks about does.
class Onlooker : public Component {
public:
    void Update() override { Physics().Raycast({{0, 1, -20}, Vector3::Forward}, 60); }
    void LateUpdate() override { Physics().OverlapSphere({0, 1, 0}, 5); }
};

TEST(Fights, EndAlikeWhetherSomebodyLooksOnOrNot) {
    const auto endOf = [](bool isSeen) {
        ActorWorld world;
        world.SetRepeatable(true);
        std::vector<CombatActorBase*> fighters;
        for (int i = 0; i < 12; ++i) {
            const float side = i % 2 ? 1 : -1;
            fighters.push_back(&world.Place(Person, {float(i / 2) * 1.5f, 0, side * 4}, i % 2 ? Allias : Enemies));
            fighters.back()->MarkForActivationOnStart();
        }
        GameObject::Create("Onlooker").AddComponent<Onlooker>().SetEnabled(isSeen);
        world.RunSeconds(8);
        std::vector<Vector3> places;
        float hurt = 0;
        for (const CombatActorBase* fighter : FindComponents<CombatActorBase>()) {
            places.push_back(fighter->transform.Position());
            hurt += fighter->health->maxHP - fighter->health->currentHp;
        }
        EXPECT_GT(hurt, 100);
        return places;
    };
    EXPECT_EQ(endOf(true), endOf(false));
}

// --- Walls ---

GameObject& Build(GameObjectType part, Vector3 place, float yaw) {
    const Pose pose{place, Quaternion::Euler(0, yaw, 0)};
    return Instantiate(*Resources().Load<GameObject>(TemplatePath(ChapterType::Buildings, part)), nullptr, &pose);
}

TEST(Fights, OneComesInByTheDoorAndNotThroughTheWalls) {
    for (const bool hasDoor : {true, false}) {
        ActorWorld world;
        CombatActorBase& hunter = world.Place(Person, {0, 0, -7}, Enemies);
        CombatActorBase& prey = world.Place(Person, {0, 0, -1}, Allias);
        Build(GameObjectType::BaseWall, {0, 0, -2}, 0);
        Build(GameObjectType::BaseWall, {-2, 0, 0}, 90);
        Build(GameObjectType::BaseWall, {2, 0, 0}, 90);
        GameObject& back = Build(hasDoor ? GameObjectType::BaseWallDoor : GameObjectType::BaseWall, {0, 0, 2}, 0);
        world.RunSeconds(2);
        prey.health->currentHp = 1e6f;
        hunter.Activate();
        bool throughDoor = false;
        const bool struck = world.RunUntil(
            [&] {
                const Vector3 place = hunter.transform.Position();
                const bool inWall = std::max(std::abs(place.x), std::abs(place.z)) > 1.9f &&
                                    std::max(std::abs(place.x), std::abs(place.z)) < 2.1f;
                if (inWall) {
                    EXPECT_GT(place.z, 1.8f) << "through a wall";
                    EXPECT_LT(std::abs(place.x), 0.6f) << "beside the door";
                    for (const auto& door : back.GetComponent<BuildingComponent>()->doors)
                        EXPECT_GT(Quaternion::Angle(door.doorRb->transform.LocalRotation(), Quaternion::Identity), 45)
                            << "it is closed";
                    throughDoor = true;
                }
                return prey.health->currentHp < 1e6f;
            },
            hasDoor ? 25 : 12);
        EXPECT_EQ(struck, hasDoor);
        EXPECT_EQ(throughDoor, hasDoor);
        if (hasDoor) continue;
        // A wall that was carried away no longer bars the way.
        back.GetTransform().SetPosition({0, 0, 20});
        EXPECT_TRUE(world.RunUntil([&] { return prey.health->currentHp < 1e6f; }, 25));
    }
}

TEST(Fights, FastAndWideMonstersLeaveDoorsOnTheirHinges) {
    for (const auto type : {GameObjectType::AlphabetO, GameObjectType::ZoochosisZebraMonster}) {
        SCOPED_TRACE(NameOf(type));
        ActorWorld world;
        for (const float side : {-22.0f, 22.0f}) world.AddBox({side, 2, 0}, {40, 4, 0.2f});
        const auto& wall = *Build(GameObjectType::BaseWallDoor, {0, 0, 0}, 0).GetComponent<BuildingComponent>();
        const Transform& leaf = wall.doors.front().doorRb->transform;
        CombatActorBase& hunter = world.Place(type, {0, 0, 6}, Enemies);
        CombatActorBase& prey = world.Spawn(Person, {0, 0, -6}, Allias);
        const Vector3 hung = leaf.Position();
        hunter.Activate();
        float torn = 0;  // metres
        EXPECT_TRUE(world.RunUntil(
            [&] {
                torn = std::max(torn, Vector3::Distance(leaf.Position(), hung));
                return prey.health->currentHp < prey.health->maxHP;
            },
            12));
        EXPECT_LT(torn, 0.1f);
    }
}

TEST(Fights, GiantsReachOverAFenceAndPeopleDoNot) {
    for (const auto& [type, reaches] : {std::pair(Person, false), {GameObjectType::TitanUltimateTvMecha, true}}) {
        ActorWorld world;
        for (const float side : {-1.5f, 1.5f}) {
            world.AddBox({side, 0.6f, 0}, {0.15f, 1.2f, 3.15f});
            world.AddBox({0, 0.6f, side}, {3.15f, 1.2f, 0.15f});
        }
        CombatActorBase& hunter = world.Place(type, {0, 0, 10}, Enemies);
        CombatActorBase& prey = world.Place(Person, {0, 0, 0}, Allias);
        prey.health->currentHp = 1e6f;
        hunter.superPowers.clear();
        hunter.Activate();
        EXPECT_EQ(world.RunUntil([&] { return prey.health->currentHp < 1e6f; }, 12), reaches) << NameOf(type);
    }
}

TEST(Fights, GiantsStrikeFoesOnRoofsThatTheyOverlookAndPeopleDoNot) {
    for (const auto& [type, reaches] : {std::pair(Person, false), {GameObjectType::TitanUltimateTvMecha, true}}) {
        ActorWorld world;
        world.AddBox({0, 2.5f, 0}, {2, 5, 2});
        CombatActorBase& hunter = world.Place(type, {0, 0, 10}, Enemies);
        CombatActorBase& prey = world.Place(Person, {0, 5, 0}, Allias);
        prey.health->currentHp = 1e6f;
        hunter.superPowers.clear();
        hunter.Activate();
        EXPECT_EQ(world.RunUntil([&] { return prey.health->currentHp < 1e6f; }, 12), reaches) << NameOf(type);
    }
}

// The doors and crates of a map have no tag by which actors could know them.
TEST(Fights, TheDoorsAndCratesOfAMapBarBlowsAndNotTheWay) {
    for (const bool door : {true, false}) {
        SCOPED_TRACE(door ? "door" : "crate");
        ActorWorld world;
        MapData map;
        map.ground.land = false;
        MapData::Thing& thing = map.things.emplace_back();
        thing.at = {0, 0};
        (door ? thing.house : thing.model) = door ? "corner-shop" : "crate";
        if (!door) thing.mass = 40, thing.scale = 1.6f;
        MapBuilder().Build(map);
        Navigation().BuildNow();
        // The two actors stand on both sides of the thing.
        Vector3 middle, out = Vector3::Forward;
        if (door)
            for (const auto* hinge : FindComponents<HingeJoint>()) {
                const Vector3 place = hinge->GetComponentInChildren<Collider>()->GetBounds().center;
                if (place.z > middle.z) middle = place.WithY(0);
            }
        CombatActorBase& hunter = world.Place(Person, middle + out * 1.3f, Enemies);
        CombatActorBase& prey = world.Place(Person, middle - out * 1.3f, Allias);
        world.RunSeconds(1);
        prey.health->currentHp = 1e6f;
        hunter.Activate();
        EXPECT_TRUE(world.RunUntil([&] { return prey.health->currentHp < 1e6f; }, 20)) << "it never gets there";
        const RaycastHit between =
            Physics().Linecast(hunter.transform.Position() + Vector3::Up, prey.transform.Position() + Vector3::Up,
                               Layer::Mask(Layer::Default, Layer::GravyGunObject), Triggers::Ignore);
        EXPECT_TRUE(!between || between.collider->GetComponentInParent<CombatActorBase>()) << "it strikes through it";
    }
}

}  // namespace
}  // namespace game
