#include "core/ShownName.h"

#include <gtest/gtest.h>

#include "engine/ui/Font.h"
#include "engine/ui/Text.h"
#include "support/TestWorld.h"

namespace game {
namespace {

std::string Times(int count, std::string_view part) {
    std::string all;
    while (count-- > 0) all += part;
    return all;
}

TEST(ShownName, IsOneReadableLineWhateverAPlayerSends) {
    TestWorld world;
    // Length is counted in characters, not bytes: 40 Chinese ones of three bytes each become 24.
    const struct {
        std::string sent, shown;
    } cases[] = {
        {"Anna", "Anna"},
        {"", "Player 5"},
        {Times(128, "W"), Times(24, "W")},
        {Times(40, "中"), Times(24, "中")},
        {"A" + Times(39, "\n"), "A" + Times(23, " ")},
        {Times(20, "\u3164") + " \u2800\u200b", "Player 5"},
        {"<b>Bo", AsTyped("<b>Bo")},
        {"\u202e"
         "Eve",
         "Eve"},
        {"שרה", "\u2068שרה\u2069"},
    };
    for (const auto& [sent, shown] : cases) EXPECT_EQ(ShownName(sent, 5), shown) << sent;

    TextStyle style;
    style.size = 1;
    // 24 such dashes would be about 72 wide, so counting characters is not enough.
    EXPECT_LE(LayOutText(ShownName(Times(24, "\u2e3b"), 5), style, 0, 1).size.x, 25) << "dashes, each 3 letters wide";
    const std::string room = "Player_1234567 Public Server #1234";
    EXPECT_EQ(ShownRoomName(room, ""), room) << "the number tells it from the next one";
}

}  // namespace
}  // namespace game
