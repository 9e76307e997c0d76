#include "engine/net/WaitingMessages.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

Connection::Message Text(size_t bytes, uint8_t mark = 0) { return {Bytes(bytes, mark), 0}; }

}  // namespace

TEST(WaitingMessages, TakeTheirSpaceFromWhoHasMost) {
    WaitingMessages waiting(10000);
    waiting.Keep(1, 1, Text(500, 1));
    waiting.Keep(1, 1, Text(500, 2));
    for (int i = 0; i < 1000; ++i) waiting.Keep(2 + i, 2, Text(500));
    EXPECT_LE(waiting.Bytes(), 10000u);
    EXPECT_FALSE(waiting.Has(2));
    EXPECT_TRUE(waiting.Has(1001));
    // A guest who comes again and again under new numbers gets no more space than before.
    for (int guest = 3; guest < 30; ++guest) {
        waiting.CountAsGone(guest - 1);
        for (int i = 0; i < 5; ++i) waiting.Keep(5000 + guest, guest, Text(500));
    }
    ASSERT_TRUE(waiting.Has(1));
    EXPECT_EQ(waiting.TakeFirst(1).data[0], 1);
    EXPECT_EQ(waiting.TakeFirst(1).data[0], 2);
    EXPECT_FALSE(waiting.Has(1));
}

TEST(WaitingMessages, KeepOnlyTheLastStateOfAnObject) {
    WaitingMessages waiting(10000);
    waiting.Keep(7, 1, Text(1, 1));
    for (uint8_t state = 2; state < 9; ++state) waiting.KeepState(7, 1, Text(1, state), state);
    waiting.KeepState(7, 1, Text(1, 100), 5);  // a state that arrives late, after newer ones
    waiting.Keep(7, 1, Text(1, 9));
    for (int expected : {1, 8, 9}) EXPECT_EQ(waiting.TakeFirst(7).data[0], expected);
    waiting.KeepState(7, 1, Text(1, 10), 10);
    waiting.Forget(7);
    EXPECT_EQ(waiting.Bytes(), 0u);
}
