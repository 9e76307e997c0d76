#include "engine/render/WorldText.h"

#include <gtest/gtest.h>

#include "support/TestWorld.h"

using namespace engine;

TEST(WorldText, TakesTheSpaceOfItsLinesFromItsEdge) {
    TestWorld world;
    WorldText& text = GameObject::Create("Sign").AddComponent<WorldText>();
    text.lineHeight = 1;
    text.text = "HHHH";
    const Bounds one = text.GetBounds();
    EXPECT_NEAR(one.center.x, 0, 0.05f);
    EXPECT_NEAR(one.center.y, 0, 0.25f);
    EXPECT_GT(one.Size().y, 0.4f);
    EXPECT_LT(one.Size().y, 1);
    text.text = "HHHH\nHHHHHHHH";
    EXPECT_NEAR(text.GetBounds().Size().y, one.Size().y + 1, 0.01f);
    EXPECT_NEAR(text.GetBounds().Size().x, one.Size().x * 2, 0.3f);
    text.align = WorldText::Align::Left;
    EXPECT_NEAR(text.GetBounds().Min().x, 0, 0.1f);
    text.align = WorldText::Align::Right;
    text.transform.SetPosition({5, 0, 0});
    EXPECT_NEAR(text.GetBounds().Max().x, 5, 0.1f);
}
