#include <gtest/gtest.h>

#include "catalogue/MainKelvaryPanel.h"
#include "core/Layers.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Solids.h"
#include "game/catalogue/BuilderScene.h"
#include "game/world/OpenMap.h"
#include "player/GamePlayStatsTracker.h"
#include "player/LocalPlayer.h"
#include "player/RotateButtonsManager.h"
#include "world/BuildingComponent.h"
#include "world/Cell_Building.h"

namespace game {
namespace {

using enum GameObjectType;

// A player who selects building parts, aims and fires, as in the game.
class BuildingSite : public BuilderScene {
public:
    BuildingSite() { SetUpCollisionLayers(); }

    BuildingComponent& Ghost(GameObjectType type, Vector3 aim) {
        Select(type);
        gun.newBuildingSystem = true;
        if (!gun.buildingMode) gun.SwitchBuildingMode(true);
        LookAt(aim);
        RunSeconds(0.7);
        return *gun.currentBuildingComponent;
    }
    BuildingComponent& Build(GameObjectType type, Vector3 aim) {
        BuildingComponent& part = Ghost(type, aim);
        Fire();
        return part;
    }
    // The part that was built first.
    InteractableGravyObject& Thing() { return *FindComponent<BuildingComponent>()->interactableGravyObject; }
    void TakeOut() {
        LookAt(Thing().transform.Position() + Vector3::Up * 2);
        Hold(true);
        LookAt({6, 1, 6});
        RunSeconds(1);
        EXPECT_FALSE(FindComponent<BuildingComponent>()->buildingInstalled);
    }
};

TEST(HouseBuilding, PartsStandWhereTheyMayAndStandFast) {
    BuildingSite site;
    BuildingComponent& wall = site.Ghost(BaseWall, site.eyes.Position() + Vector3(0, 3, 5));
    EXPECT_TRUE(wall.block) << "it would hang in the air";
    site.Fire();
    EXPECT_FALSE(wall.buildingInstalled);
    site.LookAt({0, 0, 7});
    site.RunSeconds(0.5);
    EXPECT_FALSE(wall.block);
    site.Fire();
    ASSERT_TRUE(wall.buildingInstalled);
    const Vector3 place = wall.transform.Position();
    EXPECT_LT(Vector3::Distance(place, {0, 0, 7}), 0.2f);
    EXPECT_GT(wall.transform.Up().y, 0.999f);

    BuildingComponent* next = site.gun.currentBuildingComponent.Get();
    ASSERT_TRUE(next && next != &wall) << "there is no next part in hand";
    site.gun.SwitchBuildingMode(false);
    site.RunSeconds(0.2);
    EXPECT_EQ(FindComponents<BuildingComponent>().size(), 1u) << "the ghost stays behind";
    InteractableGravyObject& thrown = site.Put(Fridge, {0, 0.2f, 4});
    thrown.rb->SetVelocity({0, 0, 20});
    site.RunSeconds(1);
    EXPECT_LT(Vector3::Distance(wall.transform.Position(), place), 0.001f);

    // A wall that is taken out follows the player's aim and can be built elsewhere.
    site.LookAt(place + Vector3(0, 2, 0));
    site.Hold(true);
    EXPECT_FALSE(wall.buildingInstalled);
    site.LookAt({5, 0, 6});
    site.RunSeconds(1);
    site.Fire();
    EXPECT_TRUE(wall.buildingInstalled);
    EXPECT_LT(Vector3::Distance(wall.transform.Position(), {5, 0, 6}), 0.2f);
}

TEST(HouseBuilding, TheArrowKeysAndRTurnAPartBeforeItStands) {
    BuildingSite site;
    BuildingComponent& stairs = site.Ghost(BaseStairs, {0, 0, 7});
    const float before = stairs.transform.EulerAngles().y;
    Input().Press(Key::LeftArrow);
    site.RunSeconds(1);
    Input().Release(Key::LeftArrow);
    EXPECT_NEAR(std::abs(Vector3::SignedAngle(Quaternion::Euler(0, before, 0) * Vector3::Forward,
                                              stairs.transform.Forward(), Vector3::Up)),
                90, 5);
    for (const auto& arrow : RotateButtonsManager::Instance()->buttons)
        EXPECT_FALSE(arrow->gameObject.ActiveSelf()) << "it hangs in the view of somebody with keys";
    const Vector3 turned = stairs.transform.Forward();
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    Input().Press(Key::R);
    Input().Release(Key::R);
    site.RunSeconds(0.2);
    const Vector3 way = stairs.transform.Forward();
    EXPECT_NEAR(Vector3::Angle(turned, way), 90, 3);
    site.Fire();
    EXPECT_TRUE(stairs.buildingInstalled);
    EXPECT_LT(Vector3::Angle(stairs.transform.Forward(), way), 1);
}

TEST(HouseBuilding, AGhostStaysAboveTheGroundWhateverThePlayerLooksAt) {
    BuildingSite site;
    site.AddWall({0, 0.5f, 2.5f}, {2, 1, 1});  // no part can be built on the side of this block
    site.LookAt({0, 0.6f, 2});
    site.Select(BaseWall);
    site.gun.newBuildingSystem = true;
    site.gun.SwitchBuildingMode(false);
    site.gun.SwitchBuildingMode(true);
    const BuildingComponent& wall = *site.gun.currentBuildingComponent;
    EXPECT_GT(wall.transform.Position().y, -0.1f);
    site.RunSeconds(1);
    EXPECT_GT(wall.transform.Position().y, -0.1f);
    EXPECT_LT(Vector3::Distance(wall.transform.Position(), {0, 0.6f, 2}), 1.5f);

    // A ghost that is below the ground of a map comes up again.
    auto ground = std::make_shared<Mesh>();
    ground->Append(Solids::Box({60, 0.02f, 60}, 0), {});
    GameObject::Create("Ground").AddComponent<MeshCollider>().SetMesh(ground);
    site.gun.currentBuildingComponent->transform.SetPosition({3, -3, 6});
    site.LookAt({3, 0, 6});
    site.RunSeconds(1);
    EXPECT_GT(site.gun.currentBuildingComponent->transform.Position().y, -0.1f);
}

TEST(HouseBuilding, PartsJoin) {
    struct Case {
        const char* what;
        GameObjectType first, second;
        Vector3 aim;    // where the player aims, from the first part, which stands at (0, 0, 7) and faces the player
        Vector3 place;  // where the second part must stand, from the first one; x to the player's right
        float turn;     // degrees between the two parts
    };
    const Case cases[] = {
        {"a wall goes on", BaseWall, BaseWall, {1.8f, 1.3f, -0.1f}, {4, 0, 0}, 0},
        {"a wall across the end", BaseWall, BaseWall, {0.5f, 1.3f, -0.1f}, {2, 0, -2}, 90},
        {"a wall on a wall", BaseWall, BaseWallDoor, {0.3f, 2.8f, -0.1f}, {0, 3, 0}, 0},
        {"a floor at the foot of a wall", BaseWall, BaseFloor, {0.3f, 1.3f, -0.1f}, {0, 0, -2}, 180},
        {"a floor at the top of a wall", BaseWall, BaseFloor, {0.3f, 2.8f, -0.1f}, {0, 2.8f, -2}, 180},
        {"a floor beside a floor", BaseFloor, BaseFloor, {1.9f, 0.2f, -0.5f}, {4, 0, 0}, 0},
        {"a wall on the edge of a floor", BaseFloor, BaseWall, {-0.3f, 0.2f, -1.8f}, {0, 0.2f, -2}, 180},
        {"stairs at a floor", BaseFloor, BaseStairs, {0.2f, 0.2f, -1.9f}, {0, 0.2f, -4}, 180},
        {"a floor at the foot of stairs", BaseStairs, BaseFloor, {0.2f, 0.2f, -1.8f}, {0, 0, -4}, 180},
        {"a floor at the top of stairs", BaseStairs, BaseFloor, {0.2f, 2.5f, 1.7f}, {0, 2.8f, 4}, 0},
        {"a floor at the top of turning stairs", StairsDouble, BaseFloor, {1, 2.75f, -1.7f}, {0, 2.8f, -4}, 180},
        {"stairs on stairs", Stairs, Stairs, {0.2f, 2.7f, 1.7f}, {0, 3, 4}, 0},
    };
    for (const Case& c : cases) {
        BuildingSite site;
        BuildingComponent& first = site.Build(c.first, {0, 0, 7});
        ASSERT_TRUE(first.buildingInstalled) << c.what;
        first.transform.SetPosition({0, 0, 7});
        first.transform.SetRotation(Quaternion::Euler(0, 180, 0));
        site.gun.SwitchBuildingMode(false);
        BuildingComponent& second = site.Ghost(c.second, Vector3(0, 0, 7) + c.aim);
        EXPECT_EQ(second.componentToSnap, &first) << c.what;
        EXPECT_FALSE(second.block) << c.what;
        const Vector3 place = second.transform.Position() - Vector3(0, 0, 7);
        EXPECT_LT(Vector3::Distance(place, c.place), 0.15f)
            << c.what << ": " << place.x << ' ' << place.y << ' ' << place.z;
        const float turn = Quaternion::Angle(second.transform.Rotation(), first.transform.Rotation());
        EXPECT_NEAR(turn, c.turn, 1) << c.what;
        site.Fire();
        EXPECT_TRUE(second.buildingInstalled) << c.what;
    }
}

TEST(HouseBuilding, StairsRiseWhereTwoFloorsMeet) {
    BuildingSite site;
    site.Build(BaseFloor, {0, 0, 7});
    site.gun.SwitchBuildingMode(false);
    site.Build(BaseFloor, {1.9f, 0.2f, 6.5f});
    site.gun.SwitchBuildingMode(false);
    const BuildingComponent& stairs = site.Ghost(BaseStairs, {1.7f, 0.2f, 7});
    EXPECT_LT(Vector3::Distance(stairs.transform.Position().WithY(0), {4, 0, 7}), 0.1f) << "they stand on the second";
    EXPECT_FALSE(stairs.block);
}

// While a player looks for a place among his furniture, the part in his hands must not push anything.
TEST(HouseBuilding, WhatIsOnlyPlannedMovesNothing) {
    for (const GameObjectType planned : {BaseWall, BaseFloor, BaseStairs}) {
        SCOPED_TRACE(NameOf(planned));
        BuildingSite site;
        std::vector<std::pair<Ref<Transform>, Vector3>> things;
        float top = 0.05f;
        const auto put = [&](GameObjectType type, Vector3 place) {
            InteractableGravyObject& thing = site.Put(type, place);
            top = thing.GetComponentInChildren<Collider>()->GetBounds().Max().y + 0.02f;
            things.emplace_back(thing.transform, Vector3());
        };
        put(Fridge, {-2.5f, 0.05f, 7});
        put(Chair, {0, 0.05f, 7});
        put(Nightstand, {2.5f, 0.05f, 7});
        for (int i = 0; i < 2; ++i) put(Nightstand, {2.5f, top, 7});
        site.RunSeconds(5);
        for (auto& [thing, place] : things) place = thing->Position();
        site.Ghost(planned, {-5, 0, 7});
        for (const float distance : {6.0f, 7.0f, 8.0f})
            for (float x = -5; x <= 5; x += 0.25f) {
                site.LookAt({x, 0, distance});
                site.RunSeconds(0.1);
            }
        for (const auto& [thing, place] : things) {
            ASSERT_TRUE(thing);
            EXPECT_LT(Vector3::Distance(thing->Position(), place), 0.01f) << thing->Name();
        }
    }
}

// A player may build where he stands, and must not get stuck in the part.
TEST(HouseBuilding, HisOwnFeetAreInNoPartsWay) {
    for (const GameObjectType type : {BaseFloor, BaseStairs, BaseWall})
        for (const float distance : {0.1f, 1.0f, 2.0f}) {
            SCOPED_TRACE(std::string(NameOf(type)) + " " + std::to_string(distance));
            BuildingSite site;
            const Vector3 feet = site.player.transform.Position();
            const BuildingComponent& part = site.Build(type, feet + Vector3::Forward * distance);
            ASSERT_TRUE(part.buildingInstalled);
            EXPECT_NEAR(part.transform.Position().y, 0, 0.1f);
            site.gun.SwitchBuildingMode(false);
            float farthest = 0;
            for (const Vector2 way : {Vector2(0, 1), Vector2(0, -1), Vector2(1, 0)}) {
                site.player.OnMove(way);
                site.RunSeconds(2);
                site.player.OnMove({});
                farthest = std::max(farthest, Vector3::Distance(site.player.transform.Position(), feet));
            }
            EXPECT_GT(farthest, 3) << "he is caught";
        }
}

bool AreInOneAnother(const GameObject& a, const GameObject& b) {
    for (const Collider* one : a.GetComponentsInChildren<Collider>())
        for (const Collider* other : b.GetComponentsInChildren<Collider>()) {
            Vector3 way;
            float depth;
            if (!one->IsTrigger() && !other->IsTrigger() &&
                Physics().Overlap(*one, one->transform.GetPose(), *other, other->transform.GetPose(), way, depth) &&
                depth > 0.1f)
                return true;
        }
    return false;
}

TEST(HouseBuilding, WhatAPartIsSetInTheMiddleOfComesOutBesideIt) {
    for (const GameObjectType type : {Sofa, SofaBig, SofaWood, Fridge, Table, Chair, Barrel, WhiteCar})
        for (const GameObjectType built : {BaseWall, Cube_2x2, Cube_3x3}) {
            SCOPED_TRACE(std::string(NameOf(type)) + " in " + std::string(NameOf(built)));
            BuildingSite site;
            const Ref<InteractableGravyObject> thing(site.Put(type, {0, 0.05f, 9}));
            const Ref<InteractableGravyObject> beside(site.Put(Barrel, {4, 0.05f, 9}));
            const Vector3 place = thing->transform.Position(), besidePlace = beside->transform.Position();
            const InteractableGravyObject& part = site.Put(built, {0.2f, 0, 9.1f});
            ASSERT_TRUE(part.GetComponent<BuildingComponent>()->buildingInstalled);
            site.RunSeconds(3);
            ASSERT_TRUE(thing);
            EXPECT_FALSE(AreInOneAnother(thing->gameObject, part.gameObject));
            EXPECT_LT(Vector3::Distance(thing->transform.Position(), place), 4);
            EXPECT_GT(thing->transform.Position().y, place.y - 0.1f) << "it is pressed into the ground";
            EXPECT_LT(Vector3::Distance(beside->transform.Position(), besidePlace), 0.001f);
        }
}

TEST(HouseBuilding, WhatJustStandsHoldsNothingBack) {
    BuildingSite site;
    ASSERT_TRUE(site.Build(BaseWall, {0, 0, 7}).buildingInstalled);
    const BuildingComponent& stairs = site.Ghost(BaseStairs, {0, 0, 6});
    site.LookAt({4, 0, 5});
    site.RunSeconds(0.3);
    EXPECT_LT(Vector3::Distance(stairs.transform.Position().WithY(0), {4, 0, 5}), 0.5f);
}

TEST(HouseBuilding, AMeadowBearsAWallInEveryDirection) {
    TestWorld game;
    SetUpCollisionLayers();
    OpenMap("Flatgrass");
    game.RunRealSeconds(3);
    const Task<> selection = GameObjectManager::Instance()->SetCurrentGO(BaseWall);
    game.RunUntil([&] { return selection.IsDone(); });
    auto& player = *Ombrevo::Kestrune::Character::Instance();
    player.OnLook({0, -80});
    game.RunFrames(1);
    player.OnLook({});
    const Ref<WeaponGravyGun> gun = WeaponGravyGun::Instance();
    if (!gun->buildingMode) gun->SwitchBuildingMode(true);
    LocalPlayer::Instance()->MoveTo({5, 0.2f, -38});  // an empty place
    for (int direction = 0; direction < 48; ++direction) {
        LocalPlayer::Instance()->TurnTo(7.5f * float(direction));
        game.RunSeconds(0.7);
        ASSERT_TRUE(gun->currentBuildingComponent);
        for (int i = 0; i < 10; ++i) {
            game.RunFrames(1);
            EXPECT_FALSE(gun->currentBuildingComponent->block) << 7.5f * float(direction) << " degrees";
        }
    }
}

// The row of weapons has no gravity gun there.
TEST(HouseBuilding, PartsOfTheCatalogueFollowTheViewInThePortalHotel) {
    TestWorld game;
    SetUpCollisionLayers();
    OpenMap("HotelPortals");
    game.RunRealSeconds(2);
    auto* panel = FindComponent<MainKelvaryPanel>(true);
    panel->Show();
    panel->FindButton(BasePillar)->OnClick();
    game.RunSeconds(1);
    panel->Hide();
    const Camera& eyes = *LocalPlayer::Instance()->Eyes();
    for (const float direction : {0.0f, 120.0f, 240.0f}) {
        LocalPlayer::Instance()->TurnTo(direction);
        game.RunSeconds(1);
        const auto& part = WeaponGravyGun::Instance()->currentBuildingComponent;
        ASSERT_TRUE(part);
        const Vector3 way = part->transform.Position() - eyes.transform.Position();
        EXPECT_LT(Vector3::Angle(way.WithY(0), eyes.transform.Forward().WithY(0)), 30) << direction;
    }
}

TEST(HouseBuilding, AFloorLiesLevelAndLowOnUnevenGround) {
    BuildingSite site;
    site.AddWall({1.5f, 0.05f, 8}, {0.5f, 0.2f, 0.5f});
    const BuildingComponent& floor = site.Build(BaseFloor, {0, 0, 7});
    ASSERT_TRUE(floor.buildingInstalled);
    EXPECT_GT(floor.transform.Up().y, 0.9999f);
    EXPECT_NEAR(floor.transform.Position().y, 0, 0.05f) << "one stumbles over its edge";
}

TEST(HouseBuilding, CellsRingsAndBlocksStandOnFloors) {
    for (const GameObjectType type : {Cell_01, BoxingRing, Cube})
        for (const float distance : {6.0f, 9.0f}) {
            SCOPED_TRACE(std::string(NameOf(type)) + " " + std::to_string(distance));
            BuildingSite site;
            site.Put(BaseFloor, {0, 0, distance});
            const BuildingComponent& part = site.Build(type, {0, 0.2f, distance});
            ASSERT_TRUE(part.buildingInstalled);
            EXPECT_NEAR(part.transform.Position().y, 0.2f, 0.06f);
        }
    BuildingSite site;
    site.Put(BaseFloor, {0, 0, 8});
    EXPECT_TRUE(site.Put(Cell_01, {0, 0, 8}).GetComponent<Cell_Building>()->IsEmpty()) << "the floor isn't inside it";
}

TEST(HouseBuilding, APartIsTakenOutWhileAnotherIsInHand) {
    BuildingSite site;
    BuildingComponent& wall = site.Build(BaseWall, {0, 0, 7});
    ASSERT_TRUE(wall.buildingInstalled);
    site.LookAt(wall.transform.Position() + Vector3(0.3f, 1.2f, 0));
    site.RunSeconds(0.5);
    ASSERT_TRUE(site.gun.currentBuildingComponent && site.gun.currentBuildingComponent != &wall);
    site.Hold(true);
    EXPECT_EQ(site.gun.currentBuildingComponent, &wall);
    EXPECT_FALSE(wall.buildingInstalled);
}

TEST(HouseBuilding, WhatThePlayerHoldsFallsWhenHeSelectsAPart) {
    BuilderScene scene;
    const InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, {0, 0, 6});
    scene.LookAt({0, 0.7f, 6});
    scene.Hold(true);
    scene.LookAt({0, 3, 6});
    scene.RunSeconds(0.7);
    ASSERT_TRUE(fridge.holded);
    scene.Select(GameObjectType::BaseWall);
    scene.Hold(false);
    scene.RunSeconds(2);
    EXPECT_FALSE(fridge.holded) << "nobody could take it again";
    EXPECT_NEAR(fridge.transform.Position().y, 0, 0.1f);
    EXPECT_TRUE(scene.gun.currentBuildingComponent);
}

TEST(HouseBuilding, GoesOnOnceTheGunNoLongerThrows) {
    BuildingSite site;
    site.Ghost(BaseWall, {0, 0, 7});
    for (const bool blue : {false, true}) {
        site.gun.StartRoutine(site.gun.ChangeColor(blue));
        site.RunSeconds(1);
        EXPECT_EQ(bool(site.gun.currentBuildingComponent), blue);
    }
}

TEST(HouseBuilding, OnlyWhatStandsCountsAsPlaced) {
    BuildingSite site;
    const auto& figures = GameObject::Create("Figures").AddComponent<GamePlayStatsTracker>().CurrentInfo();
    site.Ghost(BaseWall, {0, 0, 7});
    EXPECT_EQ(figures.SpawnedItems, 0);
    site.Fire();
    EXPECT_EQ(figures.SpawnedItems, 1);
    site.TakeOut();
    site.LookAt({5, 0, 6});
    site.RunSeconds(1);
    site.Fire();
    EXPECT_TRUE(site.Thing().GetComponent<BuildingComponent>()->buildingInstalled);
    EXPECT_EQ(figures.SpawnedItems, 1) << "it was only moved";
}

TEST(HouseBuilding, WhatStandsOutlastsWhateverHappensToItsBuilder) {
    using Happening = void (*)(BuildingSite&);
    const std::pair<const char*, Happening> happenings[] = {
        {"palms push it",
         [](BuildingSite& site) {
             site.Thing().Push({0, 0.5f, 1}, 600);
         }},
        {"he takes it and then another weapon",
         [](BuildingSite& site) {
             site.TakeOut();
             site.player.OnTryInventoryNext(Ombrevo::Kestrune::WeaponType::Handgun);
         }},
        {"he takes it and dies",
         [](BuildingSite& site) {
             site.TakeOut();
             site.player.TakeHit({.amount = 1000});
         }},
    };
    for (const auto& [name, happens] : happenings) {
        SCOPED_TRACE(name);
        BuildingSite site;
        const Ref<BuildingComponent> wall(site.Build(BaseWall, {0, 0, 7}));
        site.gun.SwitchBuildingMode(false);
        const Vector3 place = wall->transform.Position();
        EXPECT_GT(site.Thing().rb->Mass(), 10) << "it weighs as little as its ghost";
        happens(site);
        site.RunSeconds(2);
        ASSERT_TRUE(wall);
        EXPECT_TRUE(wall->buildingInstalled);
        EXPECT_LT(Vector3::Distance(wall->transform.Position(), place), 0.01f);
    }
}

TEST(HouseBuilding, PartsKnowTheirNeighbours) {
    BuildingSite site;
    const auto put = [&](GameObjectType type, Vector3 place, float yaw) -> BuildingComponent& {
        InteractableGravyObject& thing = site.Put(type, place);
        auto& part = *thing.GetComponent<BuildingComponent>();
        part.SwitchInstallBuilding(false);
        part.transform.SetPose(place, Quaternion::Euler(0, yaw, 0));
        site.RunFrames(2);
        part.SwitchInstallBuilding(true);
        return part;
    };
    using enum SnapPoints::Side;
    BuildingComponent& floor = put(FloorWooden, {0, 0, 20}, 0);
    BuildingComponent& stairs = put(BaseStairs, {0, 0.2f, 24}, 180);
    BuildingComponent& wall = put(BaseWallWooden, {0, 0.22f, 18}, 0);
    BuildingComponent& next = put(BaseWallWooden, {4, 0.22f, 18}, 0);
    const auto at = [](const BuildingComponent& part, SnapPoints::Side side) {
        return part.downSnapPoints.GetPointBySide(side);
    };
    EXPECT_EQ(at(floor, North).southPerpendicularBuildingComponent, &stairs);
    EXPECT_FALSE(at(floor, North).northPerpendicularBuildingComponent);
    EXPECT_EQ(at(floor, South).northPerpendicularBuildingComponent, &wall);
    EXPECT_EQ(at(wall, East).parallelBuildingComponent, &next);
    EXPECT_EQ(at(next, West).parallelBuildingComponent, &wall);
    EXPECT_FALSE(at(wall, West).northPerpendicularBuildingComponent) << "the floor is no wall's neighbour there";
    const auto isCovered = [&](const BuildingComponent& part, SnapPoints::Side side) {
        const auto& joint = at(part, side).stub;
        return joint && joint->ActiveSelf();
    };
    EXPECT_TRUE(isCovered(wall, East) && isCovered(next, West) && isCovered(floor, South));
    EXPECT_FALSE(isCovered(wall, West) || isCovered(next, East) || isCovered(floor, North));
    wall.SwitchInstallBuilding(false);
    EXPECT_FALSE(isCovered(wall, East) || isCovered(next, West) || isCovered(floor, South));
    EXPECT_FALSE(at(floor, South).northPerpendicularBuildingComponent);
    EXPECT_FALSE(at(next, West).parallelBuildingComponent);
    EXPECT_EQ(at(floor, North).southPerpendicularBuildingComponent, &stairs);
}

// Tried with and without the next part in the player's hands.
TEST(HouseBuilding, OneWalksThroughADoor) {
    for (const bool goesOnBuilding : {false, true}) {
        BuildingSite site;
        // A floor behind the door, higher than the door's lower edge.
        ASSERT_TRUE(site.Build(BaseFloor, {0, 0, 8}).buildingInstalled);
        BuildingComponent& wall = site.Build(BaseWallDoor, {0, 0.2f, 6.1f});
        ASSERT_TRUE(wall.buildingInstalled);
        ASSERT_EQ(wall.doors.size(), 1u);
        const Body& leaf = *wall.doors.front().doorRb;
        const Vector3 hinge = leaf.transform.Position();
        if (!goesOnBuilding) site.gun.SwitchBuildingMode(false);
        const auto angle = [&] { return Quaternion::Angle(leaf.transform.LocalRotation(), Quaternion::Identity); };
        site.RunSeconds(0.5);
        EXPECT_LT(angle(), 4);
        site.LookAt({0, 1.5f, 20});
        site.player.OnMove({0, 1});
        float widest = 0, tip = 0;
        for (int i = 0; i < 240; ++i) {
            site.RunFrames(1);
            if (site.player.transform.Position().z < hinge.z)
                tip = leaf.transform.TransformPoint({wall.doors.front().side, 0, 0}).z;
            widest = std::max(widest, angle());
        }
        site.player.OnMove({});
        EXPECT_GT(site.player.transform.Position().z, 9) << "he does not get in";
        EXPECT_GT(widest, 60);
        EXPECT_GT(tip, hinge.z + 0.5f) << "it opens towards him";
        site.RunSeconds(2);
        EXPECT_LT(angle(), 4) << "it does not close";
        EXPECT_LT(Vector3::Distance(leaf.transform.Position(), hinge), 0.05f) << "it leaves its hinge";
    }
}

TEST(HouseBuilding, ACellWithSomebodyInItStays) {
    for (const GameObjectType type : {Cell_01, Cell_02})
        for (const GameObjectType prisoner : {CameraMan, ZoochosisPig, Fridge}) {
            SCOPED_TRACE(std::string(NameOf(prisoner)) + " in " + std::string(NameOf(type)));
            BuildingSite site;
            InteractableGravyObject& cell = site.Put(type, {0, 0, 8});
            InteractableGravyObject& inside = site.Put(prisoner, {0, 0.4f, 8});
            const Bounds bars = cell.GetComponentInChildren<Renderer>()->GetBounds();
            site.LookAt({bars.center.x, bars.Max().y - 0.06f, bars.Min().z});
            site.Hold(true);
            EXPECT_FALSE(cell.holded);
            EXPECT_FALSE(site.gun.buildingMode);
            site.Hold(false);
            DestroyNow(inside.gameObject);
            site.RunSeconds(0.5);
            site.player.SetPosition({0, 0.2f, 8});
            site.Hold(true);
            EXPECT_FALSE(cell.holded) << "he carries himself";
            site.Hold(false);
            site.player.SetPosition({0, 0.1f, 0});
            site.LookAt({bars.center.x, bars.Max().y - 0.06f, bars.Min().z});
            site.Hold(true);
            EXPECT_TRUE(cell.holded);
        }
}

TEST(HouseBuilding, WhenThePartInHandBurnsUpTheNextOneComes) {
    BuildingSite site;
    const Ref<BuildingComponent> wall(site.Ghost(BaseWall, {0, 0, 7}));
    Destroy(wall->gameObject);
    site.RunFrames(4);
    ASSERT_TRUE(site.gun.currentBuildingComponent && site.gun.currentBuildingComponent != wall);
    site.RunSeconds(0.7);
    const Ref<BuildingComponent> next = site.gun.currentBuildingComponent;
    site.Fire();
    EXPECT_TRUE(next->buildingInstalled);
}

}  // namespace
}  // namespace game
