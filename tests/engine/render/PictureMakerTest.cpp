/*
 * Paints shapes onto small pictures and reads single pixels back, then checks that drawn patterns
 * can be laid side by side without a visible edge. At turns shape coordinates into pixels, so that
 * painting and looking use the same numbers.
 */
#include "engine/render/PictureMaker.h"

#include <gtest/gtest.h>

#include "engine/render/PicturePatterns.h"
#include "support/TestWorld.h"

using namespace engine;

// The picture's colour at a point from -1 to 1.
static Color At(const PictureMaker& maker, float x, float y) {
    // On a width of 100, 0.5 gives column 75. Exactly 1 would give column 100, one past the last,
    // so the points asked for must stay below 1.
    const Texture& picture = *maker.Picture();
    return picture.GetPixel(int((x + 1) / 2 * picture.Width()), int((y + 1) / 2 * picture.Height()));
}

TEST(PictureMaker, PaintsInsideOfShapesOnly) {
    using Shape = PictureShape;
    const std::vector<Vector2> arrow{{-0.5f, -0.5f}, {0, 0.5f}, {0.5f, -0.5f}, {0, -0.2f}};
    const Shape disc = Shape::Circle({}, 0.5f);
    // Some outside points lie where a cruder shape would cover them: (0.4, 0.4) is 0.57 from the
    // middle, beyond the disc's 0.5 but within its bounding square, and (0, -0.35) lies in the
    // arrow's notch.
    const struct {
        const char* name;
        Shape shape;
        Vector2 inside, outside;
    } cases[] = {
        {"circle", disc, {0.3f, -0.3f}, {0.4f, 0.4f}},
        {"ellipse", Shape::Ellipse({}, {0.8f, 0.2f}, 90), {0, 0.7f}, {0.3f, 0}},
        {"box", Shape::Box({0.2f, 0}, {1, 0.5f}), {0.65f, 0.2f}, {-0.4f, 0}},
        {"rounded box", Shape::Box({}, {1, 1}, 0.5f), {0.4f, 0}, {0.4f, 0.4f}},
        {"turned box", Shape::Box({}, {1.2f, 0.1f}, 0, 45), {0.35f, 0.35f}, {0.35f, -0.35f}},
        {"hollow corner", Shape::Polygon(arrow), {0, 0}, {0, -0.35f}},
        {"stroke", Shape::Stroke({{-0.5f, 0}, {0.5f, 0}}, 0.2f), {0.55f, 0}, {0, 0.15f}},
        {"both", disc & Shape::Circle({0.5f, 0}, 0.5f), {0.25f, 0}, {-0.25f, 0}},
        {"either", disc | Shape::Circle({0.8f, 0}, 0.1f), {0.8f, 0}, {0.6f, 0}},
        {"without", disc - Shape::Circle({0.5f, 0}, 0.3f), {-0.4f, 0}, {0.4f, 0}},
        {"outline", disc.Outline(0.1f), {0, 0.5f}, {0, 0.4f}},
        {"mirrored", Shape::Circle({0.5f, 0}, 0.1f).Mirrored(), {-0.5f, 0}, {0.5f, 0}},
        {"grown and moved", Shape::Circle({}, 0.1f).Grown(0.2f).Moved({0, 0.5f}), {0, 0.75f}, {0, 0}},
    };
    for (auto& c : cases) {
        PictureMaker maker(100, 100, Color::White);
        maker.Paint(c.shape, Color::Red);
        // Exact colours can be expected only away from the rim, where paint and ground blend.
        EXPECT_EQ(At(maker, c.inside.x, c.inside.y), Color::Red) << c.name;
        EXPECT_EQ(At(maker, c.outside.x, c.outside.y), Color::White) << c.name;
    }
}

TEST(PictureMaker, BlendsEdgesAndWhatIsUnderneath) {
    PictureMaker maker(64, 64);
    maker.Paint(PictureShape::Box({0, 0}, {1, 1}), {Color::Black, Color::White});
    // The box spans -0.5 to 0.5, so 0.24 lies 0.74 of the way up the gradient.
    EXPECT_NEAR(At(maker, 0, 0.24f).r, 0.75f, 0.03f);  // black below, white above
    EXPECT_EQ(At(maker, 0.9f, 0).a, 0);
    maker.Paint(PictureShape::Box({0, 0}, {2, 2}), Color(1, 0, 0, 0.5f));
    EXPECT_NEAR(At(maker, 0.9f, 0).a, 0.5f, 0.01f);  // over a transparent ground it keeps its colour
    EXPECT_NEAR(At(maker, 0.9f, 0).r, 1, 0.01f);
    PictureMaker round(64, 64, Color::Black);
    round.Paint(PictureShape::Circle({}, 0.7f), Color::White);
    int between = 0;
    // A pixel takes four bytes. The first is enough, since blends of black and white have equal
    // colour channels.
    for (size_t i = 0; i < round.Picture()->Pixels().size(); i += 4)
        between += round.Picture()->Pixels()[i] > 20 && round.Picture()->Pixels()[i] < 235;
    EXPECT_GT(between, 60);  // most pixels of the circle's rim
}

TEST(PicturePatterns, GoOnWithoutASeam) {
    TestWorld world;
    for (const char* name : {"wood", "planks", "bricks", "tiles", "grass", "shingles", "gravel", "leaves", "concrete",
                             "ribs", "tread", "hazard"}) {
        const TextureRef picture = DrawPattern(name, 3, 128);
        ASSERT_TRUE(picture) << name;
        // Neighbours across the edge differ no more than neighbours elsewhere do at most.
        auto difference = [&](int x, int nextX, bool turned) {
            // Compares two columns, or two rows when turned, by the green of their 128 pixels.
            float sum = 0;
            for (int i = 0; i < 128; ++i)
                sum += std::abs(turned ? picture->GetPixel(i, x).g - picture->GetPixel(i, nextX).g
                                       : picture->GetPixel(x, i).g - picture->GetPixel(nextX, i).g);
            return sum;
        };
        for (bool turned : {false, true}) {
            float largest = 0;
            // The strongest step inside the picture sets the limit, so a pattern with hard lines
            // may have one at its edge as well.
            for (int x = 0; x < 127; ++x) largest = std::max(largest, difference(x, x + 1, turned));
            // The fixed 0.3, about 0.002 per pixel, leaves room where a pattern hardly changes in
            // this direction and largest is close to 0.
            EXPECT_LE(difference(127, 0, turned), largest * 1.05f + 0.3f) << name;
        }
    }
    // An unknown name must give an empty reference.
    EXPECT_FALSE(DrawPattern("fog"));
}
