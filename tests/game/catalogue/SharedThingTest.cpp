#include <gtest/gtest.h>

#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "game/online/OnlineWorld.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "support/TestRoom.h"

namespace game {
namespace {

// Two players on level ground, and a barrel that the second of them has spawned.
class BarrelRoom : public TestRoom {
public:
    BarrelRoom() : TestRoom(2) {
        for (int player : {0, 1}) {
            auto as = As(player);
            PlayOnline();
            GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        }
        Join();
        auto as = As(1);
        auto* shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(GameObjectType::Barrel, {0, 0, 3},
                                                                                     {}, false, false, "");
        view = ViewOf(shell->gameObject)->Id();
        RunSeconds(1.5);
    }
    InteractableGravyObject& Barrel(int player) {
        auto as = As(player);
        return *Realtime().FindView(view)->GetComponentInChildren<InteractableGravyObject>();
    }

private:
    int view = 0;
};

TEST(SharedThing, FollowsWhoeverHasItInHisHands) {
    BarrelRoom room;
    const auto carry = [&](int player, Vector3 place) {
        auto as = room.As(player);
        InteractableGravyObject& barrel = room.Barrel(player);
        barrel.TakeOver();
        barrel.Grab(true);
        barrel.SetRbKinematic(true);
        barrel.transform.SetPosition(place);
    };
    const auto place = [&](int player) {
        auto as = room.As(player);
        return room.Barrel(player).transform.Position();
    };

    carry(1, {2, 3, 3});
    room.RunSeconds(1);
    EXPECT_TRUE(room.Barrel(0).holded);
    EXPECT_LT(Vector3::Distance(place(0), {2, 3, 3}), 0.05f);

    {
        auto as = room.As(1);
        room.Barrel(1).Throw();
    }
    room.RunSeconds(2);
    EXPECT_FALSE(room.Barrel(0).holded);
    EXPECT_LT(place(0).y, 0.6f) << "his barrel hangs in the air";

    // States that the first owner still sends must not pull the barrel out of the new owner's hands.
    carry(0, {-4, 2, 3});
    for (int i = 0; i < 60; ++i) {
        room.Step();
        ASSERT_LT(Vector3::Distance(place(0), {-4, 2, 3}), 0.05f) << i;
    }
    EXPECT_LT(Vector3::Distance(place(1), {-4, 2, 3}), 0.05f);
    EXPECT_TRUE(room.Barrel(1).holded);
}

}  // namespace
}  // namespace game
