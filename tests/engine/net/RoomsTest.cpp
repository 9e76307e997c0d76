#include <gmock/gmock.h>

#include "support/TestRoom.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Writes down what its world hears.
class Reporter : public Component, public RealtimeListener {
public:
    std::vector<std::string> heard;

    void OnConnectedToMaster() override { heard.push_back("master"); }
    void OnDisconnected(DisconnectCause cause) override { heard.push_back("disconnected " + ToString(cause)); }
    void OnJoinedLobby() override { heard.push_back("lobby"); }
    void OnCreatedRoom() override { heard.push_back("created"); }
    void OnJoinedRoom() override { heard.push_back("joined"); }
    void OnLeftRoom() override { heard.push_back("left"); }
    void OnPlayerEntered(Player& player) override { heard.push_back("entered " + player.Nickname()); }
    void OnHostSwitched(Player& host) override {
        heard.push_back("host " + host.Nickname() + " of " + std::to_string(Realtime().CurrentRoom()->PlayerCount()));
    }
    void OnPlayerLeft(Player& player) override { heard.push_back("gone " + player.Nickname()); }
    std::vector<std::string> Take() { return std::exchange(heard, {}); }
};

Reporter& AddReporter(TestRoom& room, int player) {
    auto as = room.As(player);
    return GameObject::Create("reporter").AddComponent<Reporter>();
}

}  // namespace

TEST(Rooms, ReportComingAndGoingInTheirOrder) {
    TestRoom room(3);
    Reporter* reporters[3];
    for (int i = 0; i < 3; ++i) reporters[i] = &AddReporter(room, i);
    room.Join();
    EXPECT_THAT(reporters[0]->Take(),
                ElementsAre("master", "created", "joined", "entered Player 1", "entered Player 2"));
    EXPECT_THAT(reporters[1]->Take(), ElementsAre("master", "joined", "entered Player 2"));
    EXPECT_THAT(reporters[2]->Take(), ElementsAre("master", "joined"));
    {
        auto as = room.As(0);
        EXPECT_TRUE(Realtime().LeaveRoom());
        EXPECT_FALSE(Realtime().LeaveRoom());
    }
    room.Settle();
    EXPECT_THAT(reporters[0]->Take(), ElementsAre("left", "master"));
    EXPECT_THAT(reporters[1]->Take(), ElementsAre("host Player 1 of 2", "gone Player 0"));
    EXPECT_THAT(reporters[2]->Take(), ElementsAre("host Player 1 of 2", "gone Player 0"));
    EXPECT_TRUE(room.Client(1).IsHost());
}
