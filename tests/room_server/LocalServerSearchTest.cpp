#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>

#include "engine/net/Protocol.h"
#include "engine/net/Wire.h"
#include "room_server/Doorbell.h"
#include "room_server/LocalServerSearch.h"

using namespace room_server;

static void Answer(Doorbell& bell) {
    pollfd rung{bell.Socket(), POLLIN, 0};
    EXPECT_EQ(poll(&rung, 1, 5000), 1);
    bell.Answer();
}

// Expects that both servers are found, in this order. Others may run on the loopback interface, too.
static void ExpectOrder(LocalServerSearch& search, const char* first, const char* second) {
    const std::vector<std::string> found = search.Servers();
    const auto place = [&](const char* server) {
        return std::find(found.begin(), found.end(), server) - found.begin();
    };
    EXPECT_LT(place(first), place(second));
    EXPECT_LT(place(second), std::ssize(found));
}

TEST(LocalServerSearch, FindsTheServersOfThisMachineTheOldestFirst) {
    LocalServerSearch::onlyThisMachine = true;
    Doorbell first(1001, true);
    poll(nullptr, 0, 50);
    Doorbell second(1002, true);
    LocalServerSearch search;
    search.Ask();  // a question may get lost, and an answer come twice
    Answer(second);
    Answer(first);
    ExpectOrder(search, "127.0.0.1:1001", "127.0.0.1:1002");
}

// Two games that start at the same time each start a server. They meet, as both choose the older one.
TEST(LocalServerSearch, KnowsTheOldestAlsoWhenItWasFoundBeforeTheOthers) {
    LocalServerSearch::onlyThisMachine = true;
    Doorbell first(1003, true);
    LocalServerSearch search;
    Answer(first);
    search.Servers();
    Doorbell second(1004, true);
    poll(nullptr, 0, 50);
    search.Ask();
    Answer(second);
    ExpectOrder(search, "127.0.0.1:1003", "127.0.0.1:1004");
}

TEST(LocalServerSearch, FindsNoServerOfAnotherVersion) {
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
