#include <gtest/gtest.h>

#include "actors/ActorNavMeshAgent.h"
#include "actors/CombatActorBase.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/nav/NavArea.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/ui/CanvasSystem.h"
#include "game/catalogue/BuilderScene.h"
#include "game/world/OpenMap.h"
#include "player/CharacterHealth.h"
#include "player/PlayerMobileInput.h"
#include "player/ViewController.h"
#include "scene/MapBounds.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "world/Bomb.h"
#include "world/CarKamikadze.h"
#include "world/Cauldron.h"
#include "world/Cell_Building.h"
#include "world/Cell_Door.h"
#include "world/Lift.h"
#include "world/MusicBox.h"
#include "world/ObjectShaker.h"

namespace game {
namespace {

using enum GameObjectType;

TEST(KamikazeCar, IsDrivenFromAfarAndBlownUpThere) {
    BuilderScene world;
    const Vector3 place = world.player.transform.Position();
    InteractableGravyObject& thing = world.Put(CarKamikadze, {0, 0.3f, 6});
    auto& car = *thing.GetComponent<Trundor::CarController>();
    const Ref<GameObject> figure = thing.GetComponent<game::CarKamikadze>()->cameraManModel;
    const Ref<CombatActorBase> victim = world.Put(SpeakerMan, {0, 0, 60}).combatActor;
    ViewController& view = *ViewController::Instance();
    view.ActivateCar(car);
    world.RunSeconds(0.5);
    ASSERT_TRUE(figure->ActiveInHierarchy());
    EXPECT_LT(Vector3::Distance(figure->GetTransform().Position(), place), 0.3f);
    EXPECT_GT(Vector3::Dot(figure->GetTransform().Forward(), Vector3::Forward), 0.9f) << "he watches the car";

    car.transform.SetPosition({0, 0.4f, 55});
    world.RunSeconds(0.3);
    const float whole = world.player.characterHealth->health;
    world.Tap("CarExplosiveButton");
    EXPECT_FALSE(view.IsLocalVehicleViewActive());
    EXPECT_LT(Vector3::Distance(world.player.transform.Position().WithY(0), place.WithY(0)), 0.5f);
    EXPECT_FALSE(figure->ActiveInHierarchy());
    world.RunSeconds(1.5);
    EXPECT_TRUE(!victim || victim->dead) << "nothing exploded";
    EXPECT_EQ(world.player.characterHealth->health, whole);
    world.RunSeconds(12);
    EXPECT_FALSE(figure) << "he outlives his car";
}

TEST(KamikazeCar, SparesItsDriverAlsoWhenItIsShotDown) {
    BuilderScene world;
    const Ref<Trundor::CarController> car(*world.Put(CarKamikadze, {0, 0.3f, 40}).MyCarController);
    const Ref<Bomb> charge = car->GetComponent<game::CarKamikadze>()->bomb;
    ViewController::Instance()->ActivateCar(*car);
    world.RunSeconds(0.5);
    car->TakeHit({.amount = 200});
    EXPECT_TRUE(world.RunUntil([&] { return charge && charge->active; }, 1)) << "it didn't explode";
    world.RunSeconds(1);
    EXPECT_FALSE(car);
    EXPECT_FALSE(world.player.characterHealth->died);
}

TEST(Cauldron, SwallowsWhatFallsInAndSetsOffBombs) {
    BuilderScene world;
    InteractableGravyObject& pot = world.Put(GameObjectType::Cauldron, {0, 0.05f, 8});
    const Vector3 brew = pot.transform.Position() + Vector3(0, 2.2f, 0);
    InteractableGravyObject& bottle = world.Put(WaterBottle, {3, 0.1f, 3});
    const Ref<GameObject> swallowed(bottle.gameObject);
    bottle.transform.SetPosition(brew);
    world.RunSeconds(1);
    EXPECT_FALSE(swallowed);
    const Ref<CombatActorBase> victim = world.Put(CameraMan, {-4, 0.1f, 8}).combatActor;
    victim->transform.SetPosition(brew - Vector3(0, 1, 0));
    EXPECT_TRUE(world.RunUntil([&] { return !victim; }, 3));
    InteractableGravyObject& car = world.Put(CarKamikadze, {0, 0.3f, 30});
    const Ref<Bomb> charge = car.GetComponent<game::CarKamikadze>()->bomb;
    pot.rb->SetKinematic(true);
    car.transform.SetPosition(brew - Vector3(0, 1, 0));
    world.RunSeconds(1);
    EXPECT_FALSE(charge) << "it is still in the car";
    const Vector3 other = world.Put(GameObjectType::Cauldron, {-30, 0.05f, 8}).transform.Position();
    const Ref<Bomb> shell(world.Put(Mortar, {-34, 0.1f, 8}).GetComponent<Bomb>());
    shell->transform.SetPosition(other + Vector3(0, 2.2f, 0));
    EXPECT_TRUE(world.RunUntil([&] { return !shell || shell->active; }, 2));
    EXPECT_TRUE(shell) << "it vanished without a blast";
}

TEST(Cauldron, IsNoTrapForPeopleWhoWalkAbout) {
    for (const GameObjectType type : {CameraMan, TitanCameraMan}) {
        BuilderScene world;
        world.Put(GameObjectType::Cauldron, {0, 0.05f, 8});
        const Ref<CombatActorBase> walker = world.Put(type, {-4, 0.1f, 8}).combatActor;
        Navigation().BuildNow();
        walker->ActorNavMeshAgent->EnableAgent();
        walker->ActorNavMeshAgent->SetDestination({4, 0, 8});
        EXPECT_TRUE(world.RunUntil([&] { return !walker || walker->transform.Position().x > 3.5f; }, 10));
        ASSERT_TRUE(walker) << NameOf(type);
    }
}

TEST(Cauldron, DrownsWhoSitsInWhatItSwallows) {
    BuilderScene world;
    const Vector3 brew = world.Put(GameObjectType::Cauldron, {0, 0.05f, 8}).transform.Position();
    InteractableGravyObject& car = world.Put(WhiteCar, {0, 0.3f, 30});
    ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
    world.RunSeconds(1.2);
    car.transform.SetPosition(brew + Vector3(0, 1.2f, 0));
    world.RunSeconds(1);
    EXPECT_TRUE(world.player.characterHealth->died);
    EXPECT_FALSE(ViewController::Instance()->IsLocalVehicleViewActive());
}

TEST(Cell, IsLockedAndUnlockedByWhoStandsBeforeItsDoor) {
    for (const GameObjectType type : {Cell_01, Cell_02}) {
        BuilderScene world;
        InteractableGravyObject& cell = world.Put(type, {0, 0, 7});
        cell.transform.SetRotation(Quaternion::Euler(0, 180, 0));  // turns its door to the player
        auto& door = *cell.GetComponentInChildren<Cell_Door>();
        const Vector3 closed = door._obstacle->GetTransform().Position();
        EXPECT_FALSE(FindTapPoint("CellDoorButton"));
        world.player.SetPosition(closed + cell.transform.TransformDirection({0.5f, 0.1f, 1.3f}));
        world.LookAt(closed + cell.transform.TransformDirection({0.5f, 1.4f, 0}));
        world.RunSeconds(0.5);
        world.Tap("CellDoorButton");
        world.RunSeconds(0.6);
        EXPECT_FALSE(door._locked);
        EXPECT_GT(Vector3::Distance(door._obstacle->GetTransform().Position(), closed), 1);
        // The player walks straight into the cell.
        world.player.OnMove({0, 1});
        world.RunSeconds(0.6);
        world.player.OnMove({});
        EXPECT_GT(cell.transform.InverseTransformPoint(world.player.transform.Position()).z, -2);
        EXPECT_LT(cell.transform.InverseTransformPoint(world.player.transform.Position()).z, 1.2f) << "it is barred";

        auto& holds = *cell.GetComponent<Cell_Building>();
        EXPECT_TRUE(holds.IsEmpty());
        world.Put(Fridge, cell.transform.TransformPoint({0, 0.4f, 0}));
        EXPECT_FALSE(holds.IsEmpty());
    }
}

TEST(Cell, LetsItsPrisonerOutWhileItsDoorIsOpen) {
    for (const GameObjectType type : {Cell_01, Cell_02}) {
        BuilderScene world;
        const Transform& cell = world.Put(type, {0, 0, 9}).transform;
        auto& door = *cell.GetComponentInChildren<Cell_Door>();
        Navigation().BuildNow();
        for (const bool open : {false, true, false}) {
            open ? door.Unlock() : door.Lock();
            world.RunSeconds(1.5);
            EXPECT_EQ(Navigation().CanReach(cell.Position(), cell.TransformPoint({0, 0, 4})), open) << NameOf(type);
        }
    }
}

TEST(MusicBox, PlaysOpensAndCanBePlayedAgain) {
    BuilderScene world;
    GameObject& object = Instantiate(*Resources().Load<GameObject>("Prefabs/Props/MusicBox"), {0, 0, 9}, {});
    auto& box = *object.GetComponent<game::MusicBox>();
    world.RunSeconds(0.2);
    EXPECT_FALSE(FindTapPoint("MusicBoxButton"));
    world.player.SetPosition({0, 0.1f, 7.6f});
    world.RunSeconds(0.5);
    ASSERT_TRUE(FindTapPoint("MusicBoxButton"));
    auto* seat = world.Put(WhiteCar, {4, 0.1f, 7.6f}).GetComponentInChildren<CarEnterTrigger>(true);
    ASSERT_TRUE(seat->TryEnterCar());
    world.RunSeconds(0.5);
    EXPECT_FALSE(FindTapPoint("MusicBoxButton")) << "it covers the driver's view";
    ViewController::Instance()->ActivateCharacter(false);
    world.player.SetPosition({0, 0.1f, 7.6f});
    world.RunSeconds(0.5);
    const Quaternion crank = box._handle->LocalRotation();
    world.Tap("MusicBoxButton");
    world.RunSeconds(1);
    EXPECT_NE(box._handle->LocalRotation(), crank);
    EXPECT_FALSE(FindTapPoint("MusicBoxButton"));
    EXPECT_LT(box.jack->LocalScale().y, 0.1f);
    EXPECT_TRUE(world.RunUntil([&] { return box.jack->LocalScale().y > 0.9f; }, 12));
    EXPECT_TRUE(world.RunUntil([&] { return FindTapPoint("MusicBoxButton").has_value(); }, 7)) << "it stays open";
    world.RunSeconds(0.5);
    EXPECT_LT(box.jack->LocalScale().y, 0.1f);
}

TEST(MusicBox, ShakesBeforeItOpensAlsoInSlowMotion) {
    BuilderScene world;
    GameObject& object = Instantiate(*Resources().Load<GameObject>("Prefabs/Props/MusicBox"), {0, 0, 9}, {});
    auto& box = *object.GetComponent<game::MusicBox>();
    world.RunFrames(2);
    Time().SetScale(0.25f);
    box.OnButtonClick();
    EXPECT_TRUE(world.RunUntil([&] { return box.transform.Up().y < 0.9999f; }, 9));
    EXPECT_LT(box.jack->LocalScale().y, 0.1f);
}

TEST(Foothold, WhoStandsOnAHelicopterDoesNotHoldItDown) {
    BuilderScene world;
    InteractableGravyObject& craft = world.Put(VehicleHellicopter, {0, 0.2f, 10});
    const RaycastHit roof = Physics().Raycast({craft.transform.Position() + Vector3::Up * 15, Vector3::Down}, 15);
    world.Put(CameraMan, roof.point);
    const float ground = craft.transform.Position().y;
    ViewController::Instance()->ActivateCar(*craft.GetComponent<IVehicle>());
    world.RunSeconds(2);
    EXPECT_GT(craft.transform.Position().y, ground + 3);
}

TEST(Foothold, BombsAndFansRideOnATruckAndDoNotHoldItFast) {
    for (const GameObjectType type : {CatUxo, GBU12, Fan}) {
        SCOPED_TRACE(NameOf(type));
        BuilderScene world;
        InteractableGravyObject& truck = world.Put(CarTruck, {0, 0.1f, 10});
        const RaycastHit bed = Physics().Raycast({truck.transform.TransformPoint({0, 9, -1.8f}), Vector3::Down}, 9);
        const InteractableGravyObject& load = world.Put(type, bed.point + Vector3::Up * 0.3f);
        world.RunSeconds(3);
        const float parked = truck.transform.Position().z;
        EXPECT_NEAR(parked, 10, 4) << "the fan drives it";
        ViewController::Instance()->ActivateCar(*truck.GetComponent<IVehicle>());
        Input().Press(Key::W);
        world.RunSeconds(4);
        EXPECT_GT(truck.transform.Position().z, parked + 10);
        EXPECT_LT(Vector3::Distance(load.transform.Position(), truck.transform.Position()), 4);
    }
}

TEST(Foothold, ALongBombFallsWhenTheRoofInWhichItStuckIsGone) {
    for (const GameObjectType type : {GBU12, Tomahawk}) {
        BuilderScene world;
        GameObject& roof = world.AddWall({0, 4, 20}, {6, 0.3f, 6});
        InteractableGravyObject& bomb = world.Put(type, {0, 0.3f, 10});
        bomb.SetRbKinematic(true);
        bomb.transform.SetPose({0, 5.5f, 20}, Quaternion::LookRotation(Vector3::Down));
        world.RunSeconds(1);
        EXPECT_NEAR(bomb.transform.Position().y, 5.5f, 0.01f) << NameOf(type);
        Destroy(roof);
        world.RunSeconds(0.8);
        EXPECT_LT(bomb.transform.Position().y, 5) << NameOf(type);
    }
}

TEST(Lift, TakesThePlayerToTheTopAndBack) {
    TestWorld world;
    SetUpCollisionLayers();
    OpenMap("Hotel");
    world.RunRealSeconds(2.5);
    FindComponent<PlayerMobileInput>()->SetEnabled(false);  // the test moves the player itself
    auto& lift = *FindComponent<game::Lift>();
    ASSERT_EQ(lift.doors.size(), 5u);
    auto& player = *Ombrevo::Kestrune::Character::Instance();
    const auto isAt = [&](size_t storey) {
        return std::abs(lift.transform.Position().y - lift.doors[storey].height) < 0.01f;
    };
    ASSERT_TRUE(world.RunUntil([&] { return isAt(0); }, 60));
    player.SetPosition(lift.transform.Position() + Vector3(0, 0.05f, 0));
    GameObject& crate = GameObject::Create("Crate");
    crate.GetTransform().SetPosition(lift.transform.Position() + Vector3(0.5f, 0.2f, 0.5f));
    crate.AddComponent<BoxCollider>().SetSize(Vector3::One * 0.4f);
    crate.AddComponent<Body>();
    for (const size_t storey : {4u, 0u}) {
        float farthest = 0, highest = 0;
        EXPECT_TRUE(world.RunUntil(
            [&] {
                const Vector3 feet = player.transform.Position() - lift.transform.Position();
                farthest = std::max(farthest, feet.Length());
                highest = std::max(highest, crate.GetTransform().Position().y - lift.transform.Position().y);
                return isAt(storey);
            },
            40));
        EXPECT_LT(farthest, 0.3f) << "he does not stand firmly";
        EXPECT_LT(highest, 0.35f) << "the crate hops";
    }
    // The lift's door lets the player out.
    world.RunSeconds(1);
    const Vector3 out = lift.transform.Forward();
    player.SetPosition(player.transform.Position());
    player.transform.SetRotation(Quaternion::LookRotation(out));
    player.OnMove({0, 1});
    world.RunSeconds(1.2);
    player.OnMove({});
    EXPECT_GT(Vector3::Dot(player.transform.Position() - lift.transform.Position(), out), 1.3f);
    world.RunSeconds(4);
    ASSERT_FALSE(isAt(0));
    EXPECT_TRUE(lift.doors[0].left->GetComponentInChildren<Collider>(true)->Enabled()) << "one falls into the shaft";
}

// In slow motion, and where few pictures a second are drawn, the physics steps and the server's time part.
TEST(Lift, KeepsItsLoad) {
    const struct {
        float scale;
        double frame;  // seconds
    } cases[] = {{0.1f, 1 / 60.0}, {1, 1 / 8.0}};
    for (const auto& [scale, frame] : cases) {
        SCOPED_TRACE(frame);
        TestWorld world;
        SetUpCollisionLayers();
        OpenMap("Hotel");
        world.RunRealSeconds(2.5);
        const auto& lift = *FindComponent<game::Lift>();
        GameObject& crate = GameObject::Create("Crate");
        crate.GetTransform().SetPosition(lift.transform.Position() + Vector3(0, 0.2f, 0));
        crate.AddComponent<BoxCollider>().SetSize(Vector3::One * 0.4f);
        crate.AddComponent<Body>();
        world.RunSeconds(0.5);
        Time().SetScale(scale);
        Time().SetPhysicsStep(0.02f * scale);
        for (double passed = 0; passed < 30; passed += frame) {
            world.Step(frame);
            ASSERT_LT(Vector3::Distance(crate.GetTransform().Position(), lift.transform.Position()), 0.6f) << passed;
        }
    }
}

TEST(Lift, ClosesItsDoorOnNobody) {
    TestWorld world;
    SetUpCollisionLayers();
    OpenMap("Hotel");
    world.RunRealSeconds(2.5);
    FindComponent<PlayerMobileInput>()->SetEnabled(false);
    auto& lift = *FindComponent<game::Lift>();
    auto& player = *Ombrevo::Kestrune::Character::Instance();
    const game::Lift::Door& door = lift.doors[0];
    const auto isOpen = [&] { return Vector3::Distance(door.left->Position(), door.leftPlace) > 0.4f; };
    for (const float inwards : {0.01f, -0.01f}) {
        ASSERT_TRUE(world.RunUntil([&] { return !isOpen(); }, 60) && world.RunUntil(isOpen, 60));
        player.SetPosition((door.leftPlace + door.rightPlace) / 2 - door.left->Forward() * inwards);
        for (int i = 0; i < 100; ++i) {
            world.Step(0.05);
            const float height = player.transform.Position().y;
            const float floor = inwards > 0 ? lift.transform.Position().y : door.height;
            ASSERT_NEAR(height, floor, 0.2f) << "after " << i << " pictures, " << inwards;
        }
    }
}

TEST(Curtain, LetsThePlayerThroughAndNothingElse) {
    BuilderScene world;
    Instantiate(*Resources().Load<GameObject>("Prefabs/Props/Curtain"), {0, 0, 3}, {});
    InteractableGravyObject& thrown = world.Put(Fridge, {1.5f, 0.1f, 1});
    thrown.rb->SetVelocity({0, 0, 6});
    world.player.OnMove({0, 1});
    world.RunSeconds(1.5);
    world.player.OnMove({});
    EXPECT_GT(world.player.transform.Position().z, 4);
    EXPECT_LT(thrown.transform.Position().z, 3);
}

TEST(MapBounds, GivesPointsWithinItsAreasAndBesideTallThings) {
    TestWorld world;
    auto& bounds = GameObject::Create("Bounds").AddComponent<MapBounds>();
    bounds.areas = {{{10, 0, 0}, {4, 3, 8}}, {{-30, 0, 5}, {2, 3, 2}}};
    GameObject& tower = GameObject::Create("Tower");
    tower.GetTransform().SetPosition({10, 0, 4});
    tower.AddComponent<BoxCollider>().SetSize({8, 80, 8});
    world.RunFrames(2);
    bool second = false;
    for (int i = 0; i < 100; ++i) {
        const Vector3 point = bounds.GetRandomPoint();
        EXPECT_EQ(point.y, 100);
        const bool there = std::abs(point.x + 30) <= 2 && std::abs(point.z - 5) <= 2;
        EXPECT_TRUE(there || (std::abs(point.x - 10) <= 4 && point.z >= -8 && point.z <= 0))
            << point.x << ' ' << point.z;
        second |= there;
    }
    EXPECT_TRUE(second);
    tower.AddComponent<BoxCollider>().SetSize({200, 80, 200});  // no free point is left
    world.RunFrames(2);
    EXPECT_EQ(bounds.GetRandomPoint().y, 100);
}

TEST(ObjectShaker, ComesToRestAsItWas) {
    TestWorld world;
    GameObject& object = GameObject::Create("Shaken");
    object.GetTransform().SetLocalScale({2, 1, 1});
    object.GetTransform().SetLocalRotation(Quaternion::Euler(0, 40, 0));
    auto& shaker = object.AddComponent<game::ObjectShaker>();
    world.RunFrames(2);
    shaker.StartShake();
    world.RunSeconds(0.9);
    shaker.StartShake();  // the shaking goes on, but doesn't last longer for this
    EXPECT_NE(object.GetTransform().LocalScale(), Vector3(2, 1, 1));
    world.RunSeconds(0.9);
    EXPECT_EQ(object.GetTransform().LocalScale(), Vector3(2, 1, 1));
    EXPECT_EQ(object.GetTransform().LocalRotation(), Quaternion::Euler(0, 40, 0));
}

// The navigation marks the ground some time after the map has begun. Only then can the weapons be laid out.
TEST(HiddenWeapons, LieApartOnWalkableGround) {
    TestWorld world;
    auto& ground = GameObject::Create("Ground").AddComponent<BoxCollider>();
    ground.SetSize({240, 1, 240});
    ground.transform.SetPosition({0, -0.5f, 0});
    auto& loot = GameObject::Create("Loot").AddComponent<NavArea>();
    loot.size = {240, 6, 240};
    loot.area = 4;
    Navigation().NameArea(4, "loot");
    const Transform& hidden = Instantiate(*Resources().Load<GameObject>("Prefabs/Props/HiddenWeapons")).GetTransform();
    world.RunFrames(2);
    EXPECT_EQ(hidden.ChildCount(), 0);
    Navigation().BuildNow();
    world.RunFrames(2);
    ASSERT_EQ(hidden.ChildCount(), 6);
    for (const Transform* one : hidden.Children())
        for (const Transform* other : hidden.Children())
            EXPECT_TRUE(one == other || Vector3::Distance(one->Position(), other->Position()) >= 25);
}

}  // namespace
}  // namespace game
