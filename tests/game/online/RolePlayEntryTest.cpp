#include <gtest/gtest.h>

#include "content/VeltroServer.h"
#include "engine/base/Scenes.h"
#include "engine/base/UniqueRandom.h"
#include "engine/data/Preferences.h"
#include "engine/net/Web.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Text.h"
#include "online/lobby/MultiplayerRPLoader.h"
#include "online/session/NetCore.h"
#include "support/TestRoom.h"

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

// Players in the main menu while its button for rooms leads only to the lobby and the role-play city.
class RolePlayMenus : public TestRoom {
public:
    explicit RolePlayMenus(int players) : TestRoom(players) {
        for (int player = 0; player < players; ++player) {
            auto as = As(player);
            UniqueRandom().SetSeed(uint64_t(player) + 1);
            Preferences().SetInt("AgePopup_AgeSaved", 1);
            Platform().device.networkCountry = "";
            Web().SetReachable(false);  // the server is in this house
            MultiplayerRPLoader::IsRp = true;
            GameObject::Create("NetCore").AddComponent<NetCore>();
            GetScenes().LoadNow("MainMenu");
        }
        RunSeconds(2);
    }
    std::string WaitForScene(int player) {
        auto as = As(player);
        RunUntil([] { return GetScenes().Active().Name() != "MainMenu"; }, 10);
        return GetScenes().Active().Name();
    }
};

TEST(RolePlayEntry, LeadsStraightIntoOneCityOrToTheLobby) {
    RolePlayMenus menus(3);
    for (const int player : {0, 1}) {
        auto as = menus.As(player);
        MultiplayerRPLoader::Instance()->StartRP();
        EXPECT_EQ(menus.WaitForScene(player), "Rp_City");
        EXPECT_EQ(Realtime().CurrentRoom()->Name(), "RP_room0");
        EXPECT_EQ(Realtime().CurrentRoom()->PlayerCount(), player + 1);
    }
    auto as = menus.As(2);
    const auto button = GameObject::Find("MultiplayerWindowButton");
    EXPECT_EQ(button->GetTransform().Find("Label")->GetComponent<Text>()->GetText(), "MULTIPLAYER RP");
    button->GetComponent<Button>()->OnClick();
    EXPECT_EQ(menus.WaitForScene(2), "MultiplayerLobby");
}

}  // namespace
}  // namespace game::TarnwickOnline
