#include "engine/math/NumberFormat.h"

#include <gtest/gtest.h>

#include <cmath>

namespace engine {
namespace {

TEST(NumberFormat, FollowsThePattern) {
    const struct {
        double value;
        const char *pattern, *text;
    } cases[] = {
        {3.14159, "0.00", "3.14"},
        {2.675, "0.00", "2.68"},
        {-0.004, "0.00", "0.00"},
        {-1.5, "0.00", "-1.50"},
        {0.5, "0", "1"},
        {99.995, "0.00", "100.00"},
        {5, "00", "05"},
        {123, "00", "123"},
        {1234567, "#,##0", "1,234,567"},
        {999, "#,##0", "999"},
        {0, "#,0", "0"},
        {1234.5, "#,##0.00", "1,234.50"},
        {12.34, "0.##K", "12.34K"},
        {12, "0.##K", "12K"},
        {12.04, "0.#K", "12K"},
        {0.256, "0%", "26%"},
        {7, "Level 0!", "Level 7!"},
        {0.25, "#.##", ".25"},
        {1e21, "0", "1000000000000000000000"},
        {NAN, "0.0", "NaN"},
        {-INFINITY, "0", "-Infinity"},
    };
    for (const auto& c : cases) EXPECT_EQ(FormatNumber(c.value, c.pattern), c.text) << c.value << " as " << c.pattern;
}

TEST(NumberFormat, TakesTheDigitsOfEachKindOfNumber) {
    EXPECT_EQ(FormatNumber(0.285f, "0.00"), "0.29") << "a float that is written as 0.285";
    EXPECT_EQ(FormatNumber(INT64_MIN, "#,0"), "-9,223,372,036,854,775,808");
    EXPECT_EQ(FormatNumber(1500, "#,0"), "1,500");
}

}  // namespace
}  // namespace engine
