#include <gtest/gtest.h>

#include "content/VeltroServer.h"
#include "engine/platform/Platform.h"
#include "online/lobby/MultiplayerRPLoader.h"
#include "support/TestWorld.h"

namespace game::TarnwickOnline {
namespace {

TEST(RolePlayEntry, ChoosesARoomWithSpaceWhereNobodyElseHasTheSameHousePlots) {
    TestWorld world;
    const std::string me = VeltroServer::ShownId();
    struct Room {
        const char* name;
        int players;
        std::string owner;
        const char* plots = "[]";
    };
    struct Case {
        std::vector<Room> rooms;
        const char* chosen;
    };
    for (const Case& each : std::vector<Case>{
             {{}, "RP_room0"},
             {{{"RP_room0", 20, me}, {"RP_room3", 20, me}, {"Soccer", 1, me}}, "RP_room4"},
             {{{"RP_room0", 20, me}, {"RP_room3", 19, me}}, "RP_room3"},
             {{{"RP_room2", 5, me, "[4]"}}, "RP_room2"},
             {{{"RP_room2", 5, "somebody", "[1,5]"}}, "RP_room2"},
             {{{"RP_room2", 5, "somebody", "[1,4]"}, {"RP_room3", 5, "another", "[9]"}}, "RP_room4"},
         }) {
        std::map<std::string, ServerRoomInfo> rooms;
        for (const Room& room : each.rooms) {
            RoomInfo listed;
            listed.properties.Set("OccupiedPlots",
                                  R"([{"userId":")" + room.owner + R"(","occupiedPlots":)" + room.plots + "}]");
            rooms[room.name] = {.Name = room.name, .CurrentUsersCount = room.players, .RoomInfo = listed};
        }
        EXPECT_EQ(MultiplayerRPLoader::ChooseRoom(rooms, {4, 9}), each.chosen);
    }
}

}  // namespace
}  // namespace game::TarnwickOnline
