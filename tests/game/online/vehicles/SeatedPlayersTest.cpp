#include "actors/CombatActorBase.h"
#include "actors/EvilVehicleBrain.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/MovingFloor.h"
#include "engine/ui/CanvasSystem.h"
#include "game/online/vehicles/TankRoom.h"
#include "online/play/LootHolder.h"
#include "online/play/OnlineCombatActorBase.h"
#include "player/InCarButton.h"
#include "player/MainUIManager.h"
#include "player/RespawnButton.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/FlyGameController.h"
#include "vehicles/VehicleSeats.h"
#include "vehicles/ai/RaceAIControl.h"
#include "world/Bomb.h"
#include "world/CarKamikadze.h"

#include <gtest/gtest.h>

namespace game {
namespace {

// A monster of the catalogue and one of the simpler fighters of a map, awake.
constexpr const char *catalogueMonster = "GToilet", *simpleFighter = "Prefabs/Items/Enemies/GToilet";

void PutMonster(TankRoom& room, std::string_view kind, Vector3 place, int player = 0) {
    const bool simple = kind == simpleFighter;
    const int view = simple ? room.Put(player, kind, place)
                            : room.PutType(player, *engine::EnumFromName<GameObjectType>(std::string(kind)), place);
    auto as = room.As(player);
    simple ? room.Find<TarnwickOnline::CombatActorBase>(player, view)->Activate()
           : room.Find<CombatActorBase>(player, view)->Activate();
}

float HitPointsOf(TankRoom& room, int player) {
    auto as = room.As(player);
    return NetPlayer::Instance() ? float(room.Own(player).HitPoints()) : 0;
}

TEST(SeatedPlayers, AreNotHuntedWhereTheyGotIn) {
    for (const char* kind : {catalogueMonster, simpleFighter}) {
        SCOPED_TRACE(kind);
        TankRoom room(2);
        const int car = room.PutType(0, GameObjectType::WhiteCar, {-18, 0.3f, -18});
        room.GetIn(1, car);
        room.RunSeconds(4);  // until the players can be hurt
        PutMonster(room, kind, {4, 0.1f, 9});
        EXPECT_TRUE(room.RunUntil([&] { return HitPointsOf(room, 0) < 100; }, 12)) << "it stands before nobody";
        EXPECT_EQ(HitPointsOf(room, 1), 100);

        // The player gets out where his car is, on all devices.
        room.GetOut(1);
        auto as = room.As(0);
        EXPECT_LT(Vector3::Distance(room.Seen(1, 0).transform.Position(), {-18, 0, -18}), 4);
    }
}

TEST(SeatedPlayers, AreHuntedAsTheirVehicleAlsoByMonstersOfLatecomers) {
    const struct {
        const char *kind, *vehicle;
        bool late;
    } rows[] = {{"ToiletSoldier", "WhiteCar", false},
                {simpleFighter, "Prefabs/Vehicles/OnlineCar", false},
                {"ToiletSoldier", "WhiteCar", true},
                {simpleFighter, "Prefabs/Vehicles/OnlineCar", true}};
    for (const auto& [kind, vehicle, late] : rows) {
        SCOPED_TRACE(std::string(kind) + (late ? " of a latecomer" : ""));
        TankRoom room(2);
        const Vector3 place(-18, 0.3f, -18);
        const int car = std::string_view(vehicle) == "WhiteCar" ? room.PutType(0, GameObjectType::WhiteCar, place)
                                                                : room.Put(0, vehicle, place);
        room.GetIn(1, car);
        const int keeper = late ? room.ComeLate([] { Navigation().BuildNow(); }) : 0;
        room.RunSeconds(4);
        PutMonster(room, kind, {-18, 0.1f, -9}, keeper);
        EXPECT_TRUE(room.RunUntil([&] { return room.Find(1, car)->Health() < 100; }, 12));
        EXPECT_EQ(HitPointsOf(room, 1), 100);
    }
}

// Weapons that lie about are only drawn where the player looks.
TEST(SeatedPlayers, SeeTheWeaponsBeforeTheirVehicle) {
    TankRoom room(1);
    const int car = room.PutType(0, GameObjectType::WhiteCar, {0, 0.3f, -12});
    const int ahead = room.Put(0, "Prefabs/Loot/Loot_Pistol_0", {0, 0, 6}),
              behind = room.Put(0, "Prefabs/Loot/Loot_Pistol_0", {0, 0, -30});
    const auto isSeen = [&](int loot) { return room.Find<TarnwickOnline::LootHolder>(0, loot)->IsVisible(); };
    room.LookAt(0, {0, 1, -40});  // away from where the car points
    room.GetIn(0, car);
    room.RunSeconds(1);
    EXPECT_TRUE(isSeen(ahead));
    EXPECT_FALSE(isSeen(behind));
}

TEST(SeatedPlayers, AFriendClimbsIntoAHelicopterThatHangsInTheAir) {
    TankRoom room(2);
    const int craft = room.PutType(0, GameObjectType::VehicleHellicopter, {-14, 0.3f, -14});
    room.GetIn(0, craft);
    room.RunSeconds(2);
    {
        auto as = room.As(1);
        room.Own(1).MoveTo({-14, 0.1f, -14});
    }
    room.RunSeconds(0.5);
    {
        auto as = room.As(1);
        ASSERT_TRUE(MainUIManager::Instance()->inCarButton->ActiveCarTrigger);
        MainUIManager::Instance()->inCarButton->ActiveCarTrigger->TryEnterCar();
    }
    room.RunSeconds(0.5);
    EXPECT_EQ(room.Seated(0, craft), (std::vector{1, 2}));
    EXPECT_FALSE(room.Find(1, craft)->Active);
    {
        auto as = room.As(1);
        EXPECT_FALSE(FlyGameController::Instance()->ShootButton->gameObject.ActiveSelf()) << "only the pilot shoots";
    }
    // Without its pilot the helicopter comes down, with the passenger in it.
    room.GetOut(0);
    room.RunSeconds(3);
    EXPECT_LT(room.Find(1, craft)->TargetTransform().Position().y, 1);
    EXPECT_TRUE(room.Sits(1));
}

TEST(SeatedPlayers, HaveTheirHandsAgainWhenTheirVehicleWasShotToPieces) {
    for (const GameObjectType type : {GameObjectType::WhiteCar, GameObjectType::VehicleHellicopter}) {
        SCOPED_TRACE(NameOf(type));
        TankRoom room(3);
        room.RunSeconds(3);  // until the players can be hurt
        const int vehicle = room.PutType(0, type, {-14, 0.3f, -14});
        for (const int player : {0, 1}) room.GetIn(player, vehicle);
        {
            auto as = room.As(2);
            Hittable::Strike(*room.Find(2, vehicle)->TargetTransform().GetComponentInChildren<Collider>(),
                             {.amount = 9999, .by = room.Own(2)});
        }
        room.RunSeconds(3);
        for (const int player : {0, 1}) {
            EXPECT_EQ(room.Deaths(player), 1) << player;
            auto as = room.As(player);
            FindComponent<RespawnButton>(true)->Click();
        }
        room.RunSeconds(3);
        for (const int player : {0, 1}) {
            auto as = room.As(player);
            EXPECT_TRUE(FindTapPoint("JumpButton")) << player;
            EXPECT_FALSE(FindTapPoint("VehicleExitButton")) << player;
        }
    }
}

// The driver of such a car stands elsewhere and survives. A passenger sits in it and dies.
TEST(SeatedPlayers, ACarThatIsDrivenFromAfarBurstsForAllWhoeverDrives) {
    for (const auto& [driver, isShot] : {std::pair(0, false), {1, false}, {0, true}, {1, true}}) {
        SCOPED_TRACE(std::to_string(driver) + (isShot ? ", shot" : ", by its button"));
        TankRoom room(3);
        const int car = room.PutType(0, GameObjectType::CarKamikadze, {-14, 0.3f, -18});
        for (const int player : {driver, 2}) room.GetIn(player, car);
        room.RunSeconds(4);  // until the players can be hurt
        {
            auto as = room.As(driver);
            if (isShot)
                room.Find<Trundor::CarController>(driver, car)
                    ->TakeHit({.amount = 200, .countedBy = Hit::Device::Victim});
            else
                ViewController::Instance()->ExplodeCarKamikadze();
        }
        float highest = 0;
        for (int frame = 0; frame < 90; ++frame) {
            room.Step();
            ASSERT_EQ(room.Deaths(driver), 0);
            highest = std::max(highest, room.Own(driver).transform.Position().y);
        }
        EXPECT_LT(highest, 0.3f) << "the figure in his place throws him up";
        for (int player = 0; player < 3; ++player) {
            EXPECT_EQ(room.Find(player, car), nullptr) << player;
            EXPECT_EQ(room.Deaths(player), player == 2 ? 1 : 0) << player;
        }
    }
}

TEST(SeatedPlayers, ACarThatIsDrivenFromAfarIntoSpikesBurstsForAll) {
    TankRoom room(2);
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        Instantiate(*Resources().Load<GameObject>("Prefabs/Traps/Spikes"), {-14, 0, -10}, Quaternion::Identity);
    }
    const int car = room.PutType(1, GameObjectType::CarKamikadze, {-14, 0.3f, -18});
    room.GetIn(1, car);
    const Ref<Bomb> charge = room.Find<CarKamikadze>(0, car)->bomb;
    {
        auto as = room.As(1);
        room.Thing(1, car)->rb->SetVelocity({0, 0, 14});
    }
    EXPECT_TRUE(room.RunUntil([&] { return charge && charge->active; }, 3)) << "the friend sees no blast";
}

TEST(SeatedPlayers, LeaveAComputerDriverInItsOwnClothes) {
    TankRoom room(2);
    const int car = room.PutType(0, GameObjectType::WhiteCar, {-18, 0.3f, -18});
    const auto figure = [&](int player) {
        const auto& seat = room.Find(player, car)->Seats->_seats.front();
        return seat.View->GetComponentInChildren<SkinManagement::LoadCharacterSkin>(true);
    };
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        auto& path = GameObject::Create("Path").AddComponent<Trundor::AIPath>([](Trundor::AIPath& made) {
            for (const float z : {-18.0f, 18.0f}) {
                Transform& mark = GameObject::Create("Point", &made.transform).GetTransform();
                mark.SetPosition({-18, 0, z});
                made.Waypoints.push_back({Ref<Transform>(mark), 0, 0, 8});
            }
            made.AIConfigAsset = std::make_shared<Trundor::GameBalance::BaseAIConfigAsset>();
        });
        room.Find(player, car)->TargetTransform().gameObject.AddComponent<Trundor::RaceAIControl>().AIPath = path;
    }
    room.RunSeconds(0.1);
    room.GetIn(1, car);
    ASSERT_FALSE(figure(0)->ownColors.empty());
    room.GetOut(1);
    for (const int player : {0, 1}) {
        EXPECT_TRUE(figure(player)->gameObject.ActiveInHierarchy()) << player;
        EXPECT_TRUE(figure(player)->ownColors.empty()) << player;
    }
}

TEST(SeatedPlayers, WakeMonstersWithTheirGunsWhateverTheyHeldBefore) {
    TankRoom room(3);
    const int tank = room.PutType(0, GameObjectType::T72, {-18, 0.3f, -18});
    const int monster = room.PutType(2, GameObjectType::GToilet, {12, 0.1f, 12});
    const auto isAwake = [&](int player) { return room.Find<CombatActorBase>(player, monster)->isActive; };
    room.Take(1, HandTool::GravityGun);
    room.GetIn(1, tank);
    ASSERT_FALSE(isAwake(2));
    room.HoldTrigger(1, true);
    room.RunSeconds(0.3);
    room.HoldTrigger(1, false);
    for (const int player : {0, 1, 2}) EXPECT_TRUE(isAwake(player)) << player;
}

// An evil car hurts players whichever device controls it.
TEST(EvilCars, HurtWhomeverTheyHit) {
    for (const int victim : {0, 1, 2}) {
        SCOPED_TRACE(victim);
        TankRoom room(3);
        room.RunSeconds(3);  // until the players can be hurt
        const int car = room.PutType(0, GameObjectType::WhiteCar, {0, 0.3f, -22});
        for (const int player : {0, 1, 2}) {
            {
                auto as = room.As(player);
                room.Own(player).MoveTo(player == victim ? Vector3(0, 0.1f, 0)
                                                         : Vector3(player == 0 ? -27 : 27, 0.1f, 27));
            }
            room.Find<EvilVehicleBrain>(player, car)->evilMode = true;
        }
        EXPECT_TRUE(room.RunUntil([&] { return HitPointsOf(room, victim) < 100; }, 15));
    }
}

TEST(EvilCars, HuntPlayersWhoDriveAway) {
    TankRoom room(1);
    const int car = room.PutType(0, GameObjectType::WhiteCar, {6, 0.4f, 14});
    const int evil = room.PutType(0, GameObjectType::WhiteCar, {-5, 0.4f, -25});
    room.GetIn(0, car);
    room.Find<EvilVehicleBrain>(0, evil)->MakeEvil();
    const auto apart = [&] { return Vector3::Distance(room.PlaceOf(0, car), room.PlaceOf(0, evil)); };
    EXPECT_TRUE(room.RunUntil([&] { return apart() < 6; }, 15));
}

// On the other devices a player who appeared in his seat, or where he got in, would push things over on his way.
TEST(SeatedPlayers, GetOutAtTheDoorForAllAndTheirBusStands) {
    TankRoom room(2);
    const int bus = room.PutType(0, GameObjectType::Bus, {0, 0.3f, 9});
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        GameObject& wagon = GameObject::Create("Wagon");
        wagon.GetTransform().SetPosition({-14, 0.2f, -14});
        wagon.AddComponent<BoxCollider>().SetSize({4, 0.4f, 4});
        wagon.AddComponent<Body>().SetKinematic(true);
        wagon.AddComponent<MovingFloor>();
        if (player == 1) room.Own(1).MoveTo({-14, 0.5f, -14});
    }
    room.RunSeconds(0.5);
    for (int player : {0, 1}) room.GetIn(player, bus);
    {
        auto as = room.As(1);
        ViewController::Instance()->ActivateCharacter(false);
    }
    float upright = 1, astray = 0;
    for (int frame = 0; frame < 90; ++frame) {
        room.Step();
        upright = std::min(upright, room.Thing(0, bus)->transform.Up().y);
        if (const NetPlayer& seen = room.Seen(1, 0); seen.gameObject.ActiveSelf())
            astray = std::max(astray, Vector3::Distance(seen.transform.Position(), room.Own(1).transform.Position()));
    }
    EXPECT_GT(upright, 0.99f);
    EXPECT_LT(astray, 0.5f);
}

}  // namespace
}  // namespace game
