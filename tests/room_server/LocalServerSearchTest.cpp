#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/net/Protocol.h"
#include "engine/net/Wire.h"
#include "room_server/Doorbell.h"
#include "room_server/LocalServerSearch.h"

using namespace room_server;

// Finds only the servers of a test, not those of a game or of another copy of the test on this machine.
class LocalServers : public testing::Test {
protected:
    LocalServers() {
        LocalServerSearch::onlyThisMachine = true;
        Doorbell::port = uint16_t(10000 + getpid() % 20000);
    }
};

static void Answer(Doorbell& bell) {
    pollfd rung{bell.Socket(), POLLIN, 0};
    EXPECT_EQ(poll(&rung, 1, 5000), 1);
    bell.Answer();
}

TEST_F(LocalServers, FindsTheServersOfThisMachineTheOldestFirst) {
    Doorbell first(1001, true);
    poll(nullptr, 0, 50);
    Doorbell second(1002, true);
    LocalServerSearch search;
    search.Ask();  // a question may get lost, and an answer come twice
    Answer(second);
    Answer(first);
    EXPECT_EQ(search.Servers(), (std::vector<std::string>{"127.0.0.1:1001", "127.0.0.1:1002"}));
}

// Two games that start at the same time each start a server. They meet, as both choose the older one.
TEST_F(LocalServers, KnowsTheOldestAlsoWhenItWasFoundBeforeTheOthers) {
    Doorbell first(1003, true);
    LocalServerSearch search;
    Answer(first);
    search.Servers();
    Doorbell second(1004, true);
    poll(nullptr, 0, 50);
    search.Ask();
    Answer(second);
    EXPECT_EQ(search.Servers(), (std::vector<std::string>{"127.0.0.1:1003", "127.0.0.1:1004"}));
}

TEST_F(LocalServers, FindsNoServerOfAnotherVersion) {
    Doorbell bell(1005, true);
    engine::WireWriter question;
    question.Text(Doorbell::question);
    question.Count(engine::protocol::version + 1);
    sockaddr_in all{};
    all.sin_family = AF_INET;
    all.sin_port = htons(Doorbell::port);
    all.sin_addr.s_addr = inet_addr("127.255.255.255");
    pollfd asker{socket(AF_INET, SOCK_DGRAM, 0), POLLIN, 0};
    const int on = 1;
    setsockopt(asker.fd, SOL_SOCKET, SO_BROADCAST, &on, sizeof on);
    sendto(asker.fd, question.bytes.data(), question.bytes.size(), 0, reinterpret_cast<sockaddr*>(&all), sizeof all);
    Answer(bell);
    EXPECT_EQ(poll(&asker, 1, 50), 0);
    close(asker.fd);
}
