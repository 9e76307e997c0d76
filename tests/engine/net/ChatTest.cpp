#include "engine/net/ChatClient.h"

#include <gmock/gmock.h>

#include "engine/base/EnumNames.h"
#include "support/TestRoom.h"

using namespace engine;
using testing::ElementsAre;

TEST(Chat, CarriesTextsToAllInAChannel) {
    TestRoom room(2);
    struct Talker : ChatListener {
        std::vector<std::string> heard;
        void OnChatConnected() override { heard.push_back("connected"); }
        void OnChatDisconnected(DisconnectCause cause) override {
            heard.push_back("off " + std::string(NameOf(cause)));
        }
        void OnSubscribed(const std::vector<std::string>& channels) override { heard.push_back("in " + channels[0]); }
        void OnUnsubscribed(const std::vector<std::string>& channels) override {
            heard.push_back("out " + channels[0]);
        }
        void OnChatMessage(const std::string& channel, const std::string& sender, const std::string& text) override {
            heard.push_back(channel + "/" + sender + ": " + text);
        }
    } talkers[2];
    std::unique_ptr<ChatClient> clients[2];
    for (int i = 0; i < 2; ++i) {
        auto as = room.As(i);
        clients[i] = std::make_unique<ChatClient>(talkers[i]);
        EXPECT_FALSE(clients[i]->Publish("room", "too early"));
        EXPECT_TRUE(clients[i]->Connect(room.Address(), "chat", "1", i ? "Bo" : "Al"));
        ASSERT_TRUE(room.RunUntil([&] { return clients[i]->IsConnected(); }));
        EXPECT_TRUE(clients[i]->Subscribe({"room", "more"}));
    }
    room.Settle();
    clients[0]->Publish("room", "hello");
    clients[1]->Publish("room", "hi");
    clients[1]->Unsubscribe({"more"});
    room.Settle();
    clients[0]->Publish("more", "for me");
    room.Settle();
    {
        // Says goodbye and is gone: what it had queued still arrives.
        auto as = room.As(1);
        clients[1]->Publish("room", "bye");
        clients[1]->Disconnect();
        clients[1].reset();
    }
    room.Settle();
    EXPECT_THAT(talkers[0].heard, ElementsAre("connected", "in room", "room/Al: hello", "room/Bo: hi",
                                              "more/Al: for me", "room/Bo: bye"));
    EXPECT_THAT(talkers[1].heard, ElementsAre("connected", "in room", "room/Al: hello", "room/Bo: hi", "out more"));
    auto as = room.As(0);
    clients[0]->Disconnect();
    room.Settle();
    EXPECT_EQ(talkers[0].heard.back(), "off OwnWish");
    clients[0].reset();
}
