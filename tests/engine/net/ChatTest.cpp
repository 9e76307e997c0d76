#include "engine/net/ChatClient.h"

#include <gmock/gmock.h>

#include "engine/base/EnumNames.h"
#include "support/TestRoom.h"

using namespace engine;
using testing::ElementsAre;

namespace {

struct Talker : ChatListener {
    std::vector<std::string> heard;
    std::unique_ptr<ChatClient> client;

    void OnChatConnected() override { heard.push_back("connected"); }
    void OnChatDisconnected(DisconnectCause cause) override { heard.push_back("off " + std::string(NameOf(cause))); }
    void OnSubscribed() override { heard.push_back("in"); }
    void OnUnsubscribed() override {
        heard.push_back("out");
        client->Publish("bye");
    }
    void OnChatMessage(const Player& sender, const std::string& text) override {
        heard.push_back(sender.Nickname() + ": " + text);
    }
};

}  // namespace

TEST(Chat, CarriesTextsToAllInTheRoom) {
    TestRoom room(3);
    Talker talkers[3];
    auto connect = [&](int i) {
        auto as = room.As(i);
        if (!talkers[i].client) talkers[i].client = std::make_unique<ChatClient>(talkers[i]);
        const bool connects = talkers[i].client->Connect();
        room.Settle();
        return connects && talkers[i].client->Subscribe();
    };
    EXPECT_FALSE(connect(0)) << "only in a room";
    room.Join();
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(connect(i));
    room.Settle();
    EXPECT_TRUE(talkers[0].client->Publish("hello\n<b>"));
    EXPECT_FALSE(talkers[0].client->Publish(std::string(5000, 'x')));
    room.Settle();
    {
        auto as = room.As(1);
        talkers[1].client->Publish("hi");
        room.Settle();
        talkers[1].client->Unsubscribe();
        room.Settle();
        talkers[0].client->Publish("for others");
        room.Settle();
        talkers[1].client->Subscribe();
        room.Settle();
        // A text that is sent just before leaving the room still arrives.
        Realtime().LeaveRoom();
    }
    room.Settle();
    EXPECT_THAT(talkers[0].heard, ElementsAre("connected", "in", "Player 0: hello\n<b>", "Player 1: hi",
                                              "Player 1: bye", "Player 0: for others", "Player 1: bye"));
    EXPECT_THAT(talkers[1].heard, ElementsAre("connected", "in", "Player 0: hello\n<b>", "Player 1: hi", "out", "in",
                                              "out", "off OwnWish"));
    EXPECT_FALSE(talkers[1].client->Publish("is anybody here?"));

    // The server limits how much one player can send.
    room.RunSeconds(5);
    talkers[0].heard.clear();
    for (int i = 0; i < 100; ++i) talkers[0].client->Publish("spam");
    room.Settle();
    EXPECT_NEAR(talkers[0].heard.size(), 21, 1);
    talkers[0].heard.clear();
    room.Server().Stop();
    for (int i = 0; i < 10; ++i) room[0].Step(0.02);
    EXPECT_THAT(talkers[0].heard, ElementsAre("off Other"));
}
