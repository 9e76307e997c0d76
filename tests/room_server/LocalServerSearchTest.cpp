#include <gtest/gtest.h>
#include <poll.h>

#include <algorithm>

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
