#include <gtest/gtest.h>

#include <cmath>
#include <ctime>

#include "actors/CombatActorBase.h"
#include "engine/net/RealtimeListener.h"
#include "game/online/BuildersRoom.h"
#include "online/session/bl_PlayerHealthManager.h"
#include "world/Bomb.h"

namespace game {
namespace {

struct Refusals : Component, RealtimeListener {
    std::string all;
    void OnRefused(int, const std::string& text) override { all += text + "\n"; }
};

// Three players do everything at once, over lines as they are at home. The limits that protect a room from strangers
// never refuse them anything, and all three go on seeing the same.
TEST(BusyRoom, StaysOneWorldForAll) {
    constexpr int players = 3;
    BuildersRoom room(players);
    for (int player = 0; player < players; ++player) {
        room.SetLine(player, 0.03 + 0.02 * player, 0.02, 0.01);
        auto as = room.As(player);
        GameObject::Create("Refusals").AddComponent<Refusals>();
        for (auto* health : FindComponents<TarnwickOnline::bl_PlayerHealthManager>(true))
            health->health = health->maxHealth = 1000000;
    }
    std::vector<int> barrels, others;
    const auto place = [&](GameObjectType type, Vector3 where) {
        std::vector<int>& list = type == GameObjectType::Barrel ? barrels : others;
        auto as = room.As(int(barrels.size() + others.size()) % players);
        auto* shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, where, {}, false, false, "");
        list.push_back(ViewOf(shell->gameObject)->Id());
    };
    for (int i = 0; i < 60; ++i)
        place(GameObjectType::Barrel,
              {float(i % 10) * 1.2f - 20, 0.5f + float(i / 30) * 1.5f, 12 + float(i / 10 % 3) * 1.2f});
    using enum GameObjectType;
    constexpr GameObjectType fighters[] = {GToilet, ToiletSoldier, ToiletScientist, AngryMunci, Hamster};
    for (int i = 0; i < 12; ++i) place(fighters[i % 5], {float(i % 6) * 5 - 5, 0.2f, 14 + float(i / 6) * 4});
    for (int i = 0; i < players; ++i) place(WhiteCar, {float(i) * 10 - 20, 0.5f, -15});
    room.RunSeconds(2);

    for (int player = 0; player < players; ++player) {
        room.Take(player, HandTool::Firearm);
        room.LookAt(player, {0, 1, 16});
        room.Press(player, true);
    }
    {
        auto as = room.As(0);
        for (CombatActorBase* fighter : FindComponents<CombatActorBase>()) fighter->Activate();
    }
    room.RunSeconds(4);
    for (int player = 0; player < players; ++player) {
        auto as = room.As(player);
        if (const NetworkView* barrel = Realtime().FindView(barrels[size_t(player)]))
            barrel->GetComponentInChildren<Bomb>(true)->GoOff(Vector3::Up);
    }
    room.RunSeconds(2);
    for (int player = 0; player < players; ++player) room.Press(player, false);
    room.RunSeconds(4);

    const auto seen = [&](int player, int view) -> GameObject* {
        auto as = room.As(player);
        const NetworkView* thing = Realtime().FindView(view);
        const auto* shell = thing ? thing->GetComponent<RealtimeAssetBundleHandler>() : nullptr;
        return shell ? shell->ChildObject() : nullptr;
    };
    for (const int view : barrels) EXPECT_FALSE(seen(0, view)) << "one sets off the next";
    int left = 0;
    for (int player = 0; player < players; ++player) {
        SCOPED_TRACE(player);
        for (const int view : barrels) EXPECT_FALSE(seen(player, view));
        for (const int view : others) {
            const GameObject *here = seen(player, view), *atHost = seen(0, view);
            ASSERT_EQ(bool(here), bool(atHost)) << view;
            if (!here) continue;
            ++left;
            const auto *one = here->GetComponent<CombatActorBase>(), *other = atHost->GetComponent<CombatActorBase>();
            EXPECT_TRUE(!one || one->dead == other->dead) << here->name;
            if (one && one->dead) continue;  // each device lets the dead fall by itself
            EXPECT_LT(Vector3::Distance(here->GetTransform().Position(), atHost->GetTransform().Position()), 2)
                << here->name;
        }
        auto as = room.As(player);
        EXPECT_EQ(FindComponent<Refusals>()->all, "");
        EXPECT_TRUE(NetPlayer::Instance());
    }
    EXPECT_GT(left, 0);
}

// The player who takes over the cars plays on, and so does his friend.
TEST(BusyRoom, OutlivesAHeapOfCarsThatAGuestLeavesBehind) {
    constexpr int cars = 50;
    BuildersRoom room(3);
    std::vector<int> heap;
    {
        auto as = room.As(2);
        for (int i = 0; i < cars; ++i)
            heap.push_back(ViewOf(GameObjectManager::Instance()
                                      ->SpawnNewObjectInRealtimeNetwork(GameObjectType::WhiteCar, {0, 0.5f, 18}, {},
                                                                        false, false, "")
                                      ->gameObject)
                               ->Id());
    }
    room.RunSeconds(3);
    room.Client(2).Disconnect();
    const std::clock_t start = std::clock();
    room.RunSeconds(10);
    RecordProperty("milliseconds_a_frame",
                   std::to_string(1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC / 600));
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        ASSERT_TRUE(Realtime().InRoom());
        int near = 0;
        for (const int view : heap)
            near += room.Thing(player, view) && Vector3::Distance(room.PlaceOf(player, view), {0, 0.5f, 18}) < 15;
        EXPECT_GT(near, cars * 3 / 4) << player;
    }
    EXPECT_GT(room.Place(1, GameObjectType::Fridge, {3, 0, 6}), 0) << "he builds as before";
}

}  // namespace
}  // namespace game
