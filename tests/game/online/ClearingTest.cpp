#include <gtest/gtest.h>

#include <map>

#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/online/MapRoom.h"
#include "modes/party/Firework.h"
#include "modes/party/FireworksManager.h"
#include "online/building/BuildingManager.h"
#include "online/play/ResourcesManager.h"
#include "online/play/ToolGunOnline.h"
#include "online/session/Belongings.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/vehicles/RoomVehicles.h"
#include "player/EraseMapButton.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "weapons/MyRope.h"

namespace game {
namespace {

using BrevaltCOnline::BuildingManager;

// Players who leave things of all kinds on a map.
class FullRoom : public MapRoom {
public:
    FullRoom(const std::string& map, int players) : MapRoom(map, players) {}

    GameObject& Put(int player, GameObjectType type, Vector3 place) {
        GameObjectManager* registry = nullptr;
        Task<GameObject*> load, made;
        {
            auto as = As(player);
            registry = GameObjectManager::Instance();
            load = registry->ConvertEnumToPrefab(type);
        }
        RunUntil([&] { return load.IsDone(); });
        {
            auto as = As(player);
            made = registry->SpawnNewObject(Ref<GameObject>(load.Result()), place, {}, true, false);
        }
        RunUntil([&] { return made.IsDone(); });
        return *made.Result();
    }
    // Places one of each kind: a thing, a vehicle, a wreck, rockets, a rope, a part of the construction kit.
    void Litter(int player, Vector3 place) {
        auto& fridge = Put(player, GameObjectType::Fridge, place + Vector3(0, 1, 0));
        auto& sofa = Put(player, GameObjectType::SofaGreen, place + Vector3(3, 1, 0));
        Put(player, GameObjectType::WhiteCar, place + Vector3(8, 1, 0));
        Put(player, GameObjectType::FireworkRocket_01, place + Vector3(0, 0.5f, 4));
        Put(player, GameObjectType::StickyRocket, place + Vector3(3, 0.5f, 4));
        Put(player, GameObjectType::TornadoVehicle, place + Vector3(24, 1, 4));
        const int wreck = ViewOf(Put(player, GameObjectType::WhiteCar, place + Vector3(16, 1, 0)))->Id();
        RunSeconds(0.5);
        Wreck(wreck, player == 0 ? 1 : 0);
        auto as = As(player);
        auto* rope = Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
        rope->SetStartPoint({fridge.GetTransform(), fridge.GetTransform().Position()});
        rope->SetEndPoint({sofa.GetTransform(), sofa.GetTransform().Position()});
        const auto kit = BuildingManager::Instance();
        const Ray down{place + Vector3(0, 30, 12), Vector3::Down};
        kit->PlaceBuildingPart(kit->GetBuildingPartByName("Floor"),
                               Physics().Raycast(down, 60, Layer::Mask(Layer::Default)).point, {}, Vector3::One);
        for (const char* vehicle : {"OnlineTank", "SpaceShip_1"})
            TarnwickOnline::ResourcesManager::Instantiate(RoomVehicle::Find(vehicle)->Template(),
                                                          place + Vector3(vehicle[0] == 'O' ? 8.0f : 20.0f, 1, 14), {});
    }
    // A friend shoots the vehicle to pieces, which lie on all devices.
    void Wreck(int view, int friendsNumber) {
        auto as = As(friendsNumber);
        CustomGameplayTools::InvokeActionForAllGameTypes(
            "Damage", Realtime().FindView(view)->GetComponentInChildren<Trundor::CarController>(true), {1000.0f});
    }
    void Clear(int player) {
        {
            auto as = As(player);
            FindComponent<EraseMapButton>(true)->Click();
        }
        RunSeconds(2.5);
    }
    // Names of the things on the device of `seenBy`, by the number of the player who placed them; 0 is the map. Bodies
    // of players don't count.
    std::map<int, std::vector<std::string>> Things(int seenBy) {
        auto as = As(seenBy);
        std::map<int, std::vector<std::string>> things;
        for (const NetworkView* view : Realtime().Views())
            if (!view->GetComponent<NetPlayer>() && !view->gameObject.name.starts_with("Loot_") &&
                (!view->transform.Parent() || !ViewOf(view->transform.Parent()->gameObject)) &&
                (view->Creator() || view->GetComponentInChildren<IVehicle>(true))) {
                const auto* shell = view->GetComponent<RealtimeAssetBundleHandler>();
                const GameObject* thing = shell ? shell->ChildObject() : &view->gameObject;
                things[view->Creator()].push_back(thing ? thing->name : "an empty shell");
            }
        for (const Wreckage* wreck : FindComponents<Wreckage>())  // a wreck counts once, however many pieces there are
            if (!std::ranges::count(things[wreck->placedBy], "wreck")) things[wreck->placedBy].emplace_back("wreck");
        for (auto& [player, names] : things) std::ranges::sort(names);
        return things;
    }
    size_t Ropes(int player) {
        auto as = As(player);
        return FindComponents<MyRope>().size();
    }
};

class ClearedRoom : public testing::TestWithParam<const char*> {};

TEST_P(ClearedRoom, LosesTheOwnThingsOnAllDevicesAndNothingElse) {
    FullRoom room(GetParam(), 3);
    const Vector3 start = room.Own(0).transform.Position();
    const auto place = [&](int player) { return start + Vector3(-40, 0.5f, 10 + 25 * float(player)); };
    for (const int player : {0, 1, 2}) room.Litter(player, place(player));
    room.RunSeconds(2);
    auto things = room.Things(0);
    const std::vector<std::string> kit{"Floor(Clone)"};
    const std::vector<std::string> litter{"FireworkRocket_01(Clone)",
                                          "Floor(Clone)",
                                          "Fridge(Clone)",
                                          "OnlineTank(Clone)",
                                          "SofaGreen(Clone)",
                                          "SpaceShip_1(Clone)",
                                          "StickyRocket(Clone)",
                                          "TornadoVehicle(Clone)",
                                          "WhiteCar(Clone)",
                                          "wreck"};
    for (const int number : {1, 2, 3}) EXPECT_EQ(things[number], litter) << number;
    for (const int player : {1, 2}) EXPECT_EQ(room.Things(player), things) << player;

    room.Clear(1);
    things[2] = kit;
    for (const int player : {0, 1, 2}) EXPECT_EQ(room.Things(player), things) << "a guest has cleared; " << player;
    EXPECT_EQ(room.Ropes(0), 1u);
    EXPECT_EQ(room.Ropes(1), 0u);
    {
        auto as = room.As(1);
        using namespace Logic::Fireworks;
        FireworksManager::Instance()->ActivateAllFireworks();
        for (const Firework* rocket : FindComponents<Firework>()) EXPECT_TRUE(rocket->Activated());
    }

    room.Litter(1, place(1));
    room.RunSeconds(2);
    things = room.Things(1);
    {
        auto as = room.As(2);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(1);
    room.Clear(0);
    things[1] = things[3] = kit;
    for (const int player : {0, 1}) EXPECT_EQ(room.Things(player), things) << "the host has cleared; " << player;
    EXPECT_EQ(room.Ropes(0), 0u);
    EXPECT_EQ(room.Ropes(1), 1u);
}

INSTANTIATE_TEST_SUITE_P(Map, ClearedRoom, testing::Values("Galaxy_Online", "BigCity"));

TEST(Clearing, WhoLeavesAndReturnsStillOwnsHisThings) {
    FullRoom room("BigCity", 2);
    const Vector3 place = room.Own(0).transform.Position() + Vector3(-40, 0.5f, 10);
    room.Litter(1, place);
    for (const float aside : {0.0f, 3.0f, 6.0f}) room.Put(1, GameObjectType::Fridge, place + Vector3(aside, 1, 30));
    room.Put(1, GameObjectType::CameraMan, place + Vector3(12, 1, 30));
    room.RunSeconds(1);
    const auto his = [&](int seenBy) { return room.Things(seenBy)[2]; };
    const auto placed = his(0);
    EXPECT_EQ(placed.size(), 14u);
    room.LeaveAndReturn(1);
    room.Clear(0);
    EXPECT_EQ(his(0), placed) << "the host has cleared";
    room.Clear(1);
    for (const int player : {0, 1}) EXPECT_EQ(his(player), std::vector<std::string>{"Floor(Clone)"}) << player;

    room.Put(1, GameObjectType::Fridge, place);
    room.RunSeconds(1);
    {
        auto as = room.As(1);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(1);
    room.Clear(0);
    EXPECT_TRUE(room.Things(0)[3].empty()) << "while he is away, they are the host's";
}

// The player has two games open: in two windows, or on a computer that was set up as a copy of the first.
TEST(Clearing, LeavesTheThingsOfAnotherGameOfTheSamePlayer) {
    TestRoom room(3);
    for (const int player : {0, 1}) room.Client(player).settings.key = "his";
    room.Join();
    const auto whose = [&](int placedBy) {
        auto as = room.As(2);
        std::vector<int> owners;
        for (const Player* each : Realtime().CurrentRoom()->Players())
            if (IsOf(*each, placedBy)) owners.push_back(each->Number());
        return owners;
    };
    EXPECT_EQ(whose(1), std::vector{1});
    EXPECT_EQ(whose(2), std::vector{2});
    {
        auto as = room.As(0);
        Realtime().LeaveRoom();
        room.RunUntil([] { return Realtime().IsOnMaster(); });
        EXPECT_EQ(whose(1), std::vector{2}) << "it may be he who is back";
        Realtime().JoinRoom("room");
        room.RunUntil([] { return Realtime().InRoom(); });
    }
    room.Settle();
    EXPECT_EQ(whose(1), std::vector{4});
    EXPECT_EQ(whose(2), std::vector{2});
}

// A player leaves while he drives his car, and a friend drives on. When he comes back, he clears his things away. What
// his friends have built on them stays, also the next evening.
TEST(Clearing, EndsAnEveningOfThreeWithoutTheirHouse) {
    FullRoom room("Flatgrass", 3);
    const Vector3 place(6.5f, 0.5f, 0.5f);  // with free ground in front of the car
    const int car = ViewOf(room.Put(1, GameObjectType::WhiteCar, place))->Id();
    const Vector3 floor = room.Put(1, GameObjectType::BaseFloor, place + Vector3(-12, 0, 0)).GetTransform().Position();
    room.RunSeconds(1);
    const auto drive = [&](int player, Key way) {
        const auto at = [&] {
            auto as = room.As(0);
            return Realtime().FindView(car)->GetComponentInChildren<IVehicle>(true)->TargetTransform().Position();
        };
        const Vector3 from = at();
        {
            auto as = room.As(player);
            auto* vehicle = Realtime().FindView(car)->GetComponentInChildren<IVehicle>(true);
            ViewController::Instance()->ActivateCar(*vehicle);
            Input().Press(way);
        }
        room.RunSeconds(4);
        {
            auto as = room.As(player);
            Input().Release(way);
        }
        return Vector3::Distance(from, at());
    };
    EXPECT_GT(drive(1, Key::W), 5);
    room.LeaveAndReturn(1);
    EXPECT_GT(drive(2, Key::S), 3);
    {
        auto as = room.As(2);
        ViewController::Instance()->ActivateCharacter(false);
        const auto kit = BuildingManager::Instance();
        kit->PlaceBuildingPart(kit->GetBuildingPartByName("Wall"), floor + Vector3(0, 0.2f, 0), {}, Vector3::One);
    }
    room.RunSeconds(1);
    room.Clear(1);
    room.RunSeconds(3);
    const auto left = room.Things(0);
    EXPECT_TRUE(!left.contains(2) && !left.contains(4)) << "he had the number 2, and has the number 4";
    EXPECT_EQ(left.at(3), std::vector<std::string>{"Wall(Clone)"});

    for (const int player : {1, 2}) {
        auto as = room.As(player);
        Realtime().LeaveRoom();
    }
    room.LeaveAndReturn(0);
    EXPECT_EQ(room.Things(0).at(1), std::vector<std::string>{"Wall(Clone)"});
}

TEST(Clearing, LeavesVehiclesWhileFriendsDriveThem) {
    for (const int owner : {0, 1}) {
        FullRoom room("Flatgrass", 3);
        const Vector3 place = room.Own(0).transform.Position() + Vector3(-20, 0.5f, 10);
        for (const GameObjectType type : {GameObjectType::WhiteCar, GameObjectType::TornadoVehicle}) {
            SCOPED_TRACE(NameOf(type));
            const int thing = ViewOf(room.Put(owner, type, place))->Id();
            room.RunSeconds(1.5);
            const auto vehicle = [&]() -> IVehicle* {
                NetworkView* view = Realtime().FindView(thing);
                return view ? view->GetComponentInChildren<IVehicle>(true) : nullptr;
            };
            {
                auto as = room.As(2);
                ViewController::Instance()->ActivateCar(*vehicle());
            }
            room.RunSeconds(2);
            room.Clear(owner);
            {
                auto as = room.As(2);
                ASSERT_TRUE(vehicle()) << owner;
                EXPECT_EQ(ViewController::Instance()->vehicle, vehicle()) << owner;
                ViewController::Instance()->ActivateCharacter(false);
            }
            room.RunSeconds(1);
            room.Clear(owner);
            for (const int player : {0, 1, 2}) {
                auto as = room.As(player);
                EXPECT_FALSE(vehicle()) << player;
            }
        }
    }
}

TEST(Remover, TakesOwnShipsAndNoOthers) {
    for (const int owner : {0, 1}) {
        FullRoom room("Galaxy_Online", 2);
        const Vector3 place = room.Own(0).transform.Position() + Vector3(0, 0, 12);
        int ship = 0;
        {
            auto as = room.As(owner);
            ship = ViewOf(*TarnwickOnline::ResourcesManager::Instantiate(RoomVehicle::Find("SpaceShip_1")->Template(),
                                                                         place, {}))
                       ->Id();
        }
        room.RunSeconds(1);
        {
            auto as = room.As(0);
            NetPlayer& player = room.Own(0);
            player.Take(HandTool::ToolGun);
        }
        room.RunSeconds(1);
        {
            auto as = room.As(0);
            NetPlayer& player = room.Own(0);
            player.LookAlong(Quaternion::LookRotation(Realtime().FindView(ship)->transform.Position() + Vector3::Up -
                                                      player.Eyes()->transform.Position()));
        }
        room.RunSeconds(0.2);
        {
            auto as = room.As(0);
            auto& gun = *room.Own(0).GetComponentInChildren<ToolGunOnline>(true);
            gun.SetSyringe(Syringe::Remover, nullptr);
            gun.OnFireDown();
        }
        room.RunSeconds(1);
        for (const int player : {0, 1}) {
            auto as = room.As(player);
            EXPECT_EQ(Realtime().FindView(ship) != nullptr, owner == 1) << player;
        }
    }
}

}  // namespace
}  // namespace game
