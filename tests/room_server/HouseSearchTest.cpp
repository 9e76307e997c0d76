#include <gtest/gtest.h>
#include <poll.h>

#include "room_server/Doorbell.h"
#include "room_server/HouseSearch.h"

using namespace room_server;

// On the loopback interface, where other servers may run as well.
TEST(HouseSearch, FindsTheServersOfThisMachineTheOldestFirst) {
    HouseSearch::onlyThisMachine = true;
    Doorbell first(1001, true);
    Doorbell second(1002, true);
    HouseSearch search;
    search.Ask();  // a question may get lost, and an answer come twice
    const auto answer = [](Doorbell& bell) {
        pollfd rung{bell.Socket(), POLLIN, 0};
        EXPECT_EQ(poll(&rung, 1, 5000), 1);
        bell.Answer();
    };
    answer(second);
    answer(first);
    const std::vector<std::string> found = search.Servers();
    const auto place = [&](const char* server) {
        return std::find(found.begin(), found.end(), server) - found.begin();
    };
    EXPECT_LT(place("127.0.0.1:1001"), place("127.0.0.1:1002"));
    EXPECT_LT(place("127.0.0.1:1002"), std::ssize(found));
}
