#include "engine/render/BlockedView.h"

#include <gtest/gtest.h>

using namespace engine;

// Two houses side by side, ten metres ahead, hide what is behind them, but nothing beside them, above them or in front
// of them.
TEST(BlockedView, HidesWhatIsWhollyBehindHouses) {
    BlockedView view(320, 180);
    const Matrix4 toPicture =
        Matrix4::Perspective(60, 16 / 9.0f, 0.1f, 1000) * Matrix4::View({0, 1.7f, 0}, Quaternion::Identity);
    view.Clear(toPicture);
    const Bounds behind{{0, 1, 40}, {4, 1, 1}};
    EXPECT_FALSE(view.Hides(behind));
    for (const float x : {-5.0f, 5.0f})
        view.Block({{0, 3, 0}, {4, 3, 5}}, Matrix4::Compose({15, 0, x}, Quaternion::Identity, Vector3::One));
    EXPECT_FALSE(view.Hides(behind)) << "they stand to the right";
    for (const float x : {-5.0f, 5.0f})  // turned by 90 degrees, so that they touch
        view.Block({{0, 3, 0}, {4, 3, 5}}, Matrix4::Compose({x, 0, 14}, Quaternion::Euler(0, 90, 0), Vector3::One));
    EXPECT_TRUE(view.Hides(behind));
    EXPECT_TRUE(view.Hides({{0, 1, 18.5f}, {1, 1, 0.2f}})) << "right behind the wall";
    EXPECT_FALSE(view.Hides({{0, 1, 14}, {1, 1, 1}})) << "inside of it";
    EXPECT_FALSE(view.Hides({{0, 1, 5}, {1, 1, 1}})) << "before it";
    EXPECT_FALSE(view.Hides({{0, 20, 40}, {1, 20, 1}})) << "a tower";
    EXPECT_FALSE(view.Hides({{31, 1, 30}, {3, 1, 3}})) << "beside it";
    EXPECT_FALSE(view.Hides({{0, 1, 0}, {1, 1, 1}})) << "round the viewer";
    view.Clear(toPicture);
    EXPECT_FALSE(view.Hides(behind));
}
