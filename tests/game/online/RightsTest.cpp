#include <gtest/gtest.h>

#include <set>

#include "game/online/OnlineWorld.h"
#include "online/session/KeptByRoom.h"
#include "support/TestRoom.h"

namespace game {
namespace {

// A room of three players, with the rights that the game gives to its rooms.
class RightsTest : public testing::Test {
public:
    RightsTest() : room(3) {
        for (int player = 0; player < 3; ++player) {
            auto as = room.As(player);
            PlayOnline();
            std::set<int> all(std::begin(views), std::end(views));
            for (const auto& match : RightsInRooms().ofViews) all.insert(match.view);
            for (int view : all) GameObject::Create("manager").AddComponent<NetworkView>().SetId(view);
        }
        room.Join();
    }

    bool MayWrite(int player, const Value& property) {
        static int last = 0;
        {
            auto as = room.As(player);
            Realtime().CurrentRoom()->Set(property, ++last);
        }
        room.Settle();
        return room.Client(0).CurrentRoom()->Get<int>(property) == last;
    }
    bool Take(int player, int view) {
        {
            auto as = room.As(player);
            Realtime().FindView(view)->TakeOwnership();
        }
        room.Settle();
        return Controls(player, view);
    }
    bool Controls(int player, int view) {
        for (int other = 0; other < room.Players(); ++other) {
            if (!room.Client(other).InRoom()) continue;
            auto as = room.As(other);
            if (Realtime().FindView(view)->IsMine() != (other == player)) return false;
        }
        return true;
    }
    void SetAway(int player, const char* property, bool away) {
        {
            auto as = room.As(player);
            Realtime().Me().Set(property, away);
        }
        room.Settle();
    }

    static constexpr int views[] = {1, 999, 1000, 10000, 12010, 12011};
    TestRoom room;
};

TEST_F(RightsTest, LeaveToTheHostWhatARoomIs) {
    const RoomRights rights = RightsInRooms();
    ASSERT_GE(rights.ofHost.size(), 28u);
    for (const Value& property : rights.ofHost) {
        if (!property.If<std::string>()) continue;  // skips the pairs that name an owner
        EXPECT_FALSE(MayWrite(1, property)) << *property.To<std::string>();
        EXPECT_TRUE(MayWrite(0, property)) << *property.To<std::string>();
    }
    for (const char* property : {"OccupiedPlots", "rTs1"}) EXPECT_TRUE(MayWrite(1, property));
}

TEST_F(RightsTest, LeaveWhatAMatchKeepsToWhoControlsIt) {
    for (const auto& match : RightsInRooms().ofViews) {
        for (const Value& property : match.properties) {
            EXPECT_FALSE(MayWrite(1, property)) << *property.To<std::string>();
            EXPECT_TRUE(MayWrite(0, property)) << *property.To<std::string>();
        }
        SetAway(0, "IsSuspended", true);
        EXPECT_TRUE(Take(1, match.view)) << match.view;
        SetAway(0, "IsSuspended", false);
        for (const Value& property : match.properties) {
            EXPECT_TRUE(MayWrite(1, property)) << *property.To<std::string>();
            EXPECT_FALSE(MayWrite(0, property)) << *property.To<std::string>();
        }
        auto as = room.As(0);
        Realtime().FindView(match.view)->TakeOwnership();  // the host may always take it
        room.Settle();
    }
}

// A guest may control a match, too, and another player takes it over when he is away.
TEST_F(RightsTest, GiveAMatchToTheNextWhenItsControllerIsAway) {
    for (int view : views) {
        if (view == 1000) {
            EXPECT_TRUE(Take(1, view)) << "a thing of the map";
            continue;
        }
        EXPECT_FALSE(Take(1, view)) << view;
        SetAway(0, "IsWatchingAd", true);
        EXPECT_TRUE(Take(1, view)) << view;
        SetAway(0, "IsWatchingAd", false);
        EXPECT_FALSE(Take(2, view)) << view;
        SetAway(1, "IsSuspended", true);
        EXPECT_TRUE(Take(2, view)) << view;
        SetAway(1, "IsSuspended", false);
    }
    {
        auto as = room.As(2);
        Realtime().LeaveRoom();
    }
    room.Settle();
    for (int view : views) EXPECT_EQ(Controls(0, view), view != 1000) << view;
}

}  // namespace
}  // namespace game
