#include <gtest/gtest.h>

#include "game/online/OnlineWorld.h"
#include "support/TestRoom.h"
#include "weapons/Weapon.h"
#include "weapons/online/Character.h"
#include "weapons/online/Inventory.h"

namespace game {
namespace {

namespace kit = OmbrevoCOnline::Kestrune;

// Players of one room, each with a character on level ground.
class KitRoom : public TestRoom {
public:
    explicit KitRoom(int players) : TestRoom(players) {
        for (int player = 0; player < players; ++player) Furnish(player);
        Join();
        for (int player = 0; player < players; ++player) Enter(player);
        RunSeconds(1);
    }
    void Furnish(int player) {
        auto as = As(player);
        PlayOnline();
    }
    void Enter(int player) {
        auto as = As(player);
        GameObject* body = Realtime().Instantiate("OnlinePlayer", {3.0f * float(player), 0, 0}, {});
        ASSERT_TRUE(body);
        views.push_back(ViewOf(*body)->Id());
    }
    // The character of `player` on the device of `seer`.
    kit::Character& Seen(int seer, int player) {
        auto as = As(seer);
        return *Realtime().FindView(views[player])->GetComponent<kit::Character>();
    }
    int InHand(int seer, int player) { return Seen(seer, player).GetInventory()->GetEquippedIndex(); }
    void Take(int player, int position) {
        auto as = As(player);
        Seen(player, player).OnTryInventoryNext(position);
    }

private:
    std::vector<int> views;
};

TEST(OnlineKit, EverybodySeesWhatTheOthersHold) {
    KitRoom room(3);
    for (int player = 0; player < 3; ++player) {
        auto as = room.As(player);
        EXPECT_EQ(kit::Character::Instance(), &room.Seen(player, player));
    }
    room.Take(0, 6);
    room.Take(1, 7);
    room.RunSeconds(2);
    for (int seer = 0; seer < 3; ++seer) {
        EXPECT_EQ(room.InHand(seer, 0), 6) << seer;
        EXPECT_EQ(room.InHand(seer, 1), 7) << seer;
        EXPECT_EQ(room.InHand(seer, 2), 0) << seer;
        EXPECT_TRUE(room.Seen(seer, 0).EquippedWeapon()->gameObject.ActiveInHierarchy());
        const Transform* body = room.Seen(seer, 0).transform.Find("Seen Body");
        EXPECT_EQ(body->gameObject.ActiveSelf(), seer != 0) << "his own arms are all that he sees of himself";
    }

    // Changes to one weapon and back before the first change has ended.
    room.Take(0, 3);
    room.RunSeconds(0.15);
    {
        auto as = room.As(0);
        ASSERT_TRUE(room.RunUntil([&] { return room.Seen(0, 0).CanChangeWeapon(); }));
    }
    room.Take(0, 6);
    room.RunSeconds(2);
    for (int seer = 0; seer < 3; ++seer) EXPECT_EQ(room.InHand(seer, 0), 6) << seer;
}

TEST(OnlineKit, WhoJoinsLaterSeesTheWeaponsInHand) {
    KitRoom room(2);
    room.Take(0, 4);
    room.RunSeconds(2);
    const int newcomer = room.AddPlayer();
    room.Furnish(newcomer);
    room.Join();
    room.RunSeconds(3);
    EXPECT_EQ(room.InHand(newcomer, 0), 4);
    EXPECT_EQ(room.InHand(newcomer, 1), 0);
}

TEST(OnlineKit, AForgedPositionChangesNothing) {
    KitRoom room(2);
    for (const int position : {-7, 15, 1 << 30}) {
        auto as = room.As(1);
        room.Seen(1, 0).OnTryInventoryNext(position);
    }
    room.RunSeconds(2);
    EXPECT_EQ(room.InHand(1, 0), 0);
    EXPECT_TRUE(room.Seen(1, 0).EquippedWeapon()->gameObject.ActiveInHierarchy());
}

TEST(OnlineKit, ShotsAreOnlyOnTheDeviceOfWhoFires) {
    KitRoom room(2);
    const auto rounds = [&](int seer) { return room.Seen(seer, 0).EquippedWeapon()->GetAmmunitionCurrent(); };
    const int full = rounds(0);
    ASSERT_GT(full, 1);
    {
        auto as = room.As(0);
        room.Seen(0, 0).OnTryFire(FireButtonPressedState::Begin);
    }
    room.RunSeconds(0.5);
    {
        auto as = room.As(0);
        room.Seen(0, 0).OnTryFire(FireButtonPressedState::Cancel);
    }
    EXPECT_LT(rounds(0), full);
    EXPECT_EQ(rounds(1), full);
}

}  // namespace
}  // namespace game
