#include <gtest/gtest.h>

#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "engine/platform/Platform.h"
#include "game/actors/ActorRoom.h"
#include "online/session/NetPlayer.h"
#include "online/session/TransferOwnershipManager.h"
#include "services/AdsManager.h"

namespace game {
namespace {

// Three players with bodies, and the manager that hands their things on when they leave or pause.
class OwnershipRoom : public ActorRoom {
public:
    OwnershipRoom() : ActorRoom(3) {
        for (int player = 0; player < 3; ++player) {
            AddManager(player);
            auto as = As(player);
            bodies.push_back(ViewOf(*Realtime().Instantiate("Avatar", {float(player), 0, -20}, {}))->Id());
        }
    }
    void AddManager(int player) {
        auto as = As(player);
        GameObject& avatar = GameObject::CreateTemplate("Avatar");
        avatar.AddComponent<NetworkView>().isFixed = true;
        avatar.AddComponent<NetPlayer>();
        Realtime().findTemplate = [&avatar](std::string_view name) {
            return name == "Avatar" ? &avatar : Resources().Load<GameObject>("Network/" + std::string(name));
        };
        GameObject& manager = GameObject::Create("Ownership");
        auto& view = manager.AddComponent<NetworkView>();
        view.SetId(2);
        view.streaming = false;
        manager.AddComponent<TransferOwnershipManager>();
    }
    int Join() {
        const int late = AddPlayer();
        Furnish(late);
        AddManager(late);
        Connect(late);
        Client(late).JoinRoom("room");
        RunSeconds(2);
        return late;
    }
    void Leave(int player) {
        Client(player).LeaveRoom();
        RunSeconds(1);
    }
    void SetAway(int player, bool away) {
        auto as = As(player);
        TransferOwnershipManager::Instance()->SetLocalApplicationSuspended(away);
        RunSeconds(1);
    }
    // The player holds the thing with his gravity gun, four metres above the ground.
    void HoldUp(int player, int id) {
        auto as = As(player);
        auto& held = Thing(player, id);
        held.TakeOver();
        held.Grab(true);
        held.SetRbKinematic(true);
        held.transform.SetPosition({-3, 4, 3});
    }
    InteractableGravyObject& Thing(int player, int id) {
        return *View(player, id)->GetComponentInChildren<InteractableGravyObject>();
    }
    NetworkView* View(int player, int id) {
        auto as = As(player);
        return Realtime().FindView(id);
    }
    // Number of the thing's owner, as the device of each of these players knows it; 0: the thing is not there.
    std::vector<int> Owners(int id, const std::vector<int>& players) {
        std::vector<int> owners;
        for (const int player : players) {
            const NetworkView* view = View(player, id);
            owners.push_back(view ? view->Owner() : 0);
        }
        return owners;
    }

    std::vector<int> bodies;
};

// First a guest or the host leaves, and then the player who got everything from him.
TEST(Ownership, WhatALeaverHadGoesToTheHostAndHisBodyWithHim) {
    for (const int first : {2, 0}) {
        SCOPED_TRACE(first);
        OwnershipRoom room;
        const int barrel = room.Spawn(first, GameObjectType::Barrel, {3, 0, 3});
        const int taken = room.Spawn(1, GameObjectType::Barrel, {-3, 0, 3});
        room.HoldUp(first, taken);
        room.RunSeconds(0.5);
        room.Leave(first);
        const int other = 2 - first, host = first ? 1 : 2;
        for (const int thing : {barrel, taken})
            EXPECT_EQ(room.Owners(thing, {1, other}), std::vector(2, host)) << thing;
        room.RunSeconds(1);
        for (const int player : {1, other}) {
            EXPECT_FALSE(room.View(player, room.bodies[first]));
            const auto& dropped = room.Thing(player, taken);
            EXPECT_FALSE(dropped.holded);
            EXPECT_LT(dropped.transform.Position().y, 1) << "it hangs in the air";
        }

        const int late = room.Join();
        EXPECT_EQ(room.Owners(barrel, {1, other, late}), std::vector(3, host));
        EXPECT_FALSE(room.View(late, room.bodies[first]));
        room.Leave(host - 1);
        const int last = host == 1 ? 1 : other;
        EXPECT_EQ(room.Owners(barrel, {last, late}), std::vector(2, last + 1));
        EXPECT_TRUE(room.View(late, room.bodies[last]));
        EXPECT_FALSE(room.View(late, room.bodies[host - 1]));
    }
}

TEST(Ownership, AHostWithASlowLineHandsOnWhatALeaverHad) {
    OwnershipRoom room;
    const int barrel = room.Spawn(2, GameObjectType::Barrel, {3, 0, 3});
    room.SetLine(0, 0.6);
    room.Leave(2);
    room.RunSeconds(3);
    room.SetAway(0, true);
    room.RunSeconds(2);
    EXPECT_EQ(room.Owners(barrel, {0, 1}), std::vector(2, 2));
}

TEST(Ownership, WhatHasFallenOverStaysSoWhenItsOwnerLeaves) {
    OwnershipRoom room;
    const int fridge = room.Spawn(2, GameObjectType::Fridge, {3, 0, 3});
    room.RunSeconds(2);
    {
        auto as = room.As(2);
        room.Thing(2, fridge).transform.SetPose({3, 1, 3}, Quaternion::Euler(85, 0, 0));
    }
    room.RunSeconds(2);
    room.Leave(2);
    room.RunSeconds(2);
    EXPECT_LT(std::abs(room.Thing(0, fridge).transform.Up().y), 0.2f);
}

TEST(Ownership, WhoPausesLetsGoOfWhatHeHolds) {
    OwnershipRoom room;
    for (const GameObjectType type : {GameObjectType::Barrel, GameObjectType::ToiletSoldier}) {
        const int thing = room.Spawn(1, type, {-3, 0, 3});
        room.HoldUp(1, thing);
        room.RunSeconds(0.5);
        room.SetAway(1, true);
        room.RunSeconds(1);
        for (const int player : {0, 1, 2}) {
            EXPECT_FALSE(room.Thing(player, thing).holded) << "nobody else can take it";
            EXPECT_LT(room.Thing(player, thing).transform.Position().y, 1) << "it hangs in the air";
        }
        room.SetAway(1, false);
    }
}

TEST(Ownership, MonstersLandAndStandForAllWhenTheirThrowerPauses) {
    OwnershipRoom room;
    const int monster = room.Spawn(1, GameObjectType::ToiletSoldier, {-3, 0, 3});
    room.HoldUp(1, monster);
    {
        auto as = room.As(1);
        room.Thing(1, monster).Throw();
    }
    room.RunSeconds(0.2);
    EXPECT_GT(room.Thing(1, monster).transform.Position().y, 3);
    room.SetAway(1, true);
    room.RunSeconds(5);
    for (const int player : {0, 1, 2}) {
        SCOPED_TRACE(player);
        EXPECT_LT(room.Thing(player, monster).transform.Position().y, 0.5f);
        EXPECT_TRUE(room.Actor(player, monster)->anim->Enabled()) << "it will glide about stiffly";
    }
}

TEST(Ownership, MonstersOfOneWhoPausesFightOnAndReturnWhenTheOthersPause) {
    OwnershipRoom room;
    room.SetLine(2, 0.04, 0, 0);  // the monsters go to the player with the better line
    const int monster = room.Spawn(0, GameObjectType::ToiletSoldier, {0, 0, -4});
    const int victim = room.Spawn(0, GameObjectType::SuperMan, {0, 0, 4});
    {
        auto as = room.As(0);
        CustomGameplayTools::InvokeActionForAllGameTypes("JoinAsMinion", room.Actor(0, monster), {int(Enemies)});
        CustomGameplayTools::InvokeActionForAllGameTypes("JoinAsMinion", room.Actor(0, victim), {int(Allias)});
    }
    room.RunSeconds(1);
    room.SetAway(0, true);
    EXPECT_EQ(room.Owners(monster, {0, 1, 2}), std::vector(3, 2));
    EXPECT_TRUE(room.Client(1).IsHost());
    const auto left = [&] { return room.Actor(2, victim)->health->currentHp; };
    const float before = left();
    EXPECT_TRUE(room.RunUntil([&] { return left() < before; }, 15)) << "nobody is hurt any more";

    room.SetAway(0, false);
    EXPECT_EQ(room.Owners(monster, {0, 1, 2}), std::vector(3, 2)) << "nothing moves for one who comes back";
    room.SetAway(1, true);
    EXPECT_EQ(room.Owners(monster, {0, 1, 2}), std::vector(3, 1));
    // An ad starts when everything has been handed on, and at once when there is nothing to hand on.
    for (const bool owns : {true, false}) {
        bool ready = false;
        {
            auto as = room.As(0);
            TransferOwnershipManager::Instance()->PrepareLocalPlayerForAd([&] { ready = true; }, [] {});
        }
        EXPECT_EQ(ready, !owns);
        room.RunSeconds(0.5);
        EXPECT_TRUE(ready);
        EXPECT_EQ(room.Owners(monster, {0, 1, 2}), std::vector(3, 3));
    }
}

// The others see the player as away from when he asks for the ad until it is over, however it ends. He is rewarded once
// at most.
TEST(Ownership, AnAdBeginsWhenEverythingIsInOtherHands) {
    using End = Ads::Behaviour::End;
    enum class Cut { Never, WhileHandingOn, WhileWatching };
    const struct {
        const char* name;
        End end;
        Cut cut;
        bool isLoaded;
        std::string expected;
    } rows[] = {{"watched", End::Rewarded, Cut::Never, true, "reward"},
                {"closed early", End::ClosedEarly, Cut::Never, true, ""},
                {"not shown", End::Failed, Cut::Never, true, "error"},
                {"line cut before", End::Rewarded, Cut::WhileHandingOn, true, "error"},
                {"line cut meanwhile", End::Rewarded, Cut::WhileWatching, true, "reward"},
                {"none there", End::Rewarded, Cut::Never, false, "error"}};
    OwnershipRoom room;
    const auto isAway = [&] {
        auto as = room.As(1);
        return AdsManager::IsPlayerWatchingAd(Realtime().CurrentRoom()->Find(1));
    };
    {
        auto as = room.As(0);
        AdsManager::Initialize();
    }
    room.RunSeconds(2.5);
    for (const auto& row : rows) {
        SCOPED_TRACE(row.name);
        const int monster = room.Spawn(0, GameObjectType::ToiletSoldier, {0, 0, -4});
        std::string heard;
        {
            auto as = room.As(0);
            Platform().ads.behaviour.end = row.end;
            Platform().ads.behaviour.available = &row != &rows[4];  // no ad can be loaded for the last row
            AdsManager::ShowRewardedAd([&] { heard += "reward"; }, [&] { heard += "error"; }, "Test", "ad", true);
            EXPECT_FALSE(Platform().ads.IsShowing());
            if (row.cut == Cut::WhileHandingOn) AdsManager::ResetLocalOnlineAdWatchState();
        }
        room.RunSeconds(0.5);
        EXPECT_EQ(isAway(), row.isLoaded && row.end != End::Failed && row.cut != Cut::WhileHandingOn);
        EXPECT_NE(room.Owners(monster, {1}), std::vector(1, 1));
        {
            auto as = room.As(0);
            if (row.cut == Cut::WhileWatching) AdsManager::ResetLocalOnlineAdWatchState();
        }
        room.RunSeconds(3);
        EXPECT_FALSE(isAway());
        EXPECT_EQ(heard, row.expected);
        auto as = room.As(0);
        EXPECT_FALSE(AdsManager::isPaused);
    }
}

TEST(Ownership, StrangersNeitherPassThingsOnNorMoveActors) {
    OwnershipRoom room;
    const int monster = room.Spawn(0, GameObjectType::ToiletSoldier, {0, 0, 0});
    {
        auto as = room.As(2);
        auto* manager = Realtime().FindView(2);
        manager->Call("RPC_ApplyOwnership", Target::Others, std::vector{monster, 3});
        manager->Call("RPC_ApplyOwnershipTransferSnapshot", Target::Others, 1, monster, Vector3(50, 0, 0), Quaternion(),
                      Vector3::One);
        manager->Call("RPC_SetTemporaryOwnershipChain", Target::Others, monster, std::vector{3, 1});
        manager->Call("RPC_ReceiveObjects", Target::Others, 1, std::vector{room.bodies[0]});
        Realtime().FindView(monster)->Call("SetType", Target::Others, "Barrel");
    }
    room.RunSeconds(1);
    EXPECT_EQ(room.Owners(monster, {0, 1}), std::vector(2, 1));
    EXPECT_LT(room.Actor(0, monster)->transform.Position().Length(), 5);
    room.SetAway(1, true);
    EXPECT_EQ(room.Owners(monster, {0, 1}), std::vector(2, 1));
    room.SetAway(0, true);
    EXPECT_EQ(room.Owners(room.bodies[0], {0, 1}), std::vector(2, 1)) << "nobody hands on his own body";
}

// The newcomer's device is told where the car stands long before it has built the car.
TEST(Ownership, WhoJoinsAFullRoomSeesACarWhereItWasParked) {
    OwnershipRoom room;
    for (int i = 0; i < 20; ++i) {
        auto as = room.As(1);
        GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
            GameObjectType::TitanSpeakerMan, {float(i) * 4 - 40, 0, 20}, {}, false, false, "");
    }
    const int car = room.Spawn(1, GameObjectType::WhiteCar, {6, 0, 3});
    const auto place = [&](int player) -> Transform& { return room.Thing(player, car).transform; };
    {
        auto as = room.As(1);
        place(1).SetPosition({1, 0.1f, 0});
    }
    room.RunSeconds(0.5);
    const int late = room.Join();
    EXPECT_LT(Vector3::Distance(place(late).Position(), place(1).Position()), 0.1f);
}

// The same with the new owner of what a leaver had.
TEST(Ownership, WhoJoinsAFullRoomLearnsWhoseALeaversCarIsNow) {
    OwnershipRoom room;
    for (int i = 0; i < 20; ++i) {
        auto as = room.As(1);
        GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
            GameObjectType::TitanSpeakerMan, {float(i) * 4 - 40, 0, 20}, {}, false, false, "");
    }
    const int car = room.Spawn(1, GameObjectType::WhiteCar, {6, 0, 3});
    room.Leave(1);
    const int late = room.Join();
    EXPECT_EQ(room.Owners(car, {0, 2, late}), std::vector(3, 1));
}

// A barrel, for example, may blow up where it is put.
TEST(Ownership, WhatGoesAtOnceIsGoneForWhoJoins) {
    OwnershipRoom room;
    int barrel = 0;
    {
        auto as = room.As(1);
        barrel = ViewOf(GameObjectManager::Instance()
                            ->SpawnNewObjectInRealtimeNetwork(GameObjectType::Barrel, {}, {}, false, false, "")
                            ->gameObject)
                     ->Id();
    }
    room.RunSeconds(0.5);
    for (const int player : {0, 1, 2}) {
        auto as = room.As(player);
        Destroy(room.Thing(player, barrel).gameObject);
    }
    room.RunSeconds(2);
    EXPECT_FALSE(room.View(room.Join(), barrel));
}

TEST(Ownership, WhoJoinsBuildsAlsoWhatNobodyAsksForAnyMore) {
    OwnershipRoom room;
    const int barrel = room.Spawn(1, GameObjectType::Barrel, {3, 0, 3});
    room.Client(1).ForgetMyStoredCalls();
    room.RunSeconds(0.5);
    const int late = room.Join();
    auto as = room.As(late);
    EXPECT_TRUE(room.View(late, barrel)->GetComponentInChildren<InteractableGravyObject>());
}

}  // namespace
}  // namespace game
