// Draws fruit, vegetables, household things and plain figures with a face, for the portraits of picture monsters.

#include <cmath>

#include "catalogue/FacePainter.h"

namespace game {

namespace {

using Face = FacePainter;
using Shape = PictureShape;

// The palette's answer is dereferenced unchecked, so pass only names that the palette knows.
// Colours from the description come through Tint, which has a fallback.
Color Named(std::string_view name) { return *PaletteColor(name); }

// Sets the values that most things share: their colour, and no shadows below the eyes.
void Thing(Face& f, std::string_view color) {
    // The kind's own word selects the colour: "green banana" gives a green skin, a bare "banana"
    // the given default. So `kind` and the words must be set before this runs.
    f.skin = f.Tint(f.kind, color);
    f.shadows = false;
}

// The ellipse lies on the middle of the line and is turned along it; `width` is half its breadth.
// Dividing by DegreesToRadians gives the angle in degrees. From {0.08, 0.6} to {0.5, 0.72} the
// centre is {0.29, 0.66}, the half length about 0.22 and the turn about 16 degrees.
void Leaf(Face& f, Vector2 from, Vector2 to, Color color, float width = 0.1f) {
    const Vector2 way = to - from;
    f.Inked(Shape::Ellipse((from + to) / 2, {way.Length() / 2, width}, std::atan2(way.y, way.x) / DegreesToRadians),
            color);
    f.Plain(Shape::Stroke({from + way * 0.1f, from + way * 0.85f}, 0.022f), Shade(color, -2));
}

// Like the other kinds, this sets plain values now and may store lambdas that run later, during
// drawing. They capture only the painter, by reference: locals of this function are gone by then,
// and a copied painter would still draw through the original. Colours and `open` are read at the
// time of drawing.
void Banana(Face& f) {
    Thing(f, "yellow");
    f.eyeSize = 0.17f, f.mouthWidth = 0.27f, f.mouthHeight = -0.34f;
    f.top = {0.02f, 0.62f}, f.hatWidth = 0.62f;
    f.head = Shape::Stroke({{-0.26f, 0.8f}, {0.04f, 0.42f}, {0.1f, -0.2f}, {-0.16f, -0.76f}}, 0.78f);
    f.over = [&f] {
        // Each mark is intersected with the head, so the ridge and the brown ends, whose circles
        // lie partly outside the fruit, stop at its outline.
        f.Plain(f.head & Shape::Stroke({{-0.3f, 1.1f}, {0.34f, 0.5f}, {0.42f, -0.2f}, {0.1f, -0.9f}}, 0.035f),
                Shade(f.skin, -2));
        f.Plain(f.head & Shape::Circle({-0.44f, 1.02f}, 0.26f), Named("wood--"));
        f.Plain(f.head & Shape::Circle({-0.36f, -1.06f}, 0.22f), Named("wood--"));
        // Only the first element names its type. The list's type is deduced from it and the bare
        // braces convert to it; with bare braces alone this would not compile.
        for (Vector2 at : {Vector2(-0.2f, 0.46f), {0.3f, -0.5f}, {-0.16f, -0.06f}, {0.38f, 0.02f}})
            f.Plain(f.head & Shape::Ellipse(at, {0.05f, 0.03f}, 60), Named("wood-"));
    };
}

void Apple(Face& f) {
    Thing(f, "green+");
    // The overlapping ellipses leave a dent: their tops reach y = 0.5, but at x = 0 the outline is
    // at about 0.45. The stalk starts at 0.38, below the dent, so that no gap shows.
    f.head = Shape::Ellipse({-0.2f, -0.1f}, {0.52f, 0.6f}) | Shape::Ellipse({0.2f, -0.1f}, {0.52f, 0.6f});
    f.top = {0, 0.42f};
    f.behind = [&f] {
        if (f.Has("ears")) {
            f.Both(Shape::Polygon({{0.16f, 0.3f}, {0.6f, 0.1f}, {0.62f, 0.82f}}).Grown(0.03f), f.skin);
            f.Both(Shape::Polygon({{0.36f, 0.36f}, {0.54f, 0.28f}, {0.55f, 0.64f}}), Named("pink"), false);
        }
    };
    f.over = [&f] {
        f.Plain(f.head & Shape::Ellipse({0.5f, -0.2f}, {0.3f, 0.5f}), Named("red").WithAlpha(0.5f), 0.3f);
    };
    f.front = [&f] {
        f.Inked(Shape::Stroke({{0, 0.38f}, {0.04f, 0.6f}, {0.12f, 0.74f}}, 0.06f), Named("wood--"));
        Leaf(f, {0.08f, 0.6f}, {0.5f, 0.72f}, Named("green"));
    };
}

// A tangerine, half peeled and not amused.
void Tangerine(Face& f) {
    Thing(f, "orange");
    f.brows = false;
    f.head = Shape::Circle({0, -0.08f}, 0.64f);
    f.behind = [&f] {
        f.Both(Shape::Stroke({{0.4f, -0.5f}, {0.8f, -0.44f}, {0.92f, -0.12f}}, 0.24f),
               {Named("cream"), Named("orange")});
    };
    f.over = [&f] {
        const Shape bare = f.head & Shape::Polygon({{-0.8f, 0.12f},
                                                    {-0.4f, 0.4f},
                                                    {-0.16f, 0.24f},
                                                    {0.14f, 0.46f},
                                                    {0.42f, 0.28f},
                                                    {0.8f, 0.2f},
                                                    {0.8f, 0.9f},
                                                    {-0.8f, 0.9f}});
        f.Inked(bare, Named("cream"));
        // The segments fan out: at i = 3 the centre is at x = 0.6 and the top leans 42 degrees to
        // the right. The shrunken shape leaves a cream rim around them.
        for (int i = -3; i <= 3; ++i)
            f.Plain(bare.Grown(-0.03f) & Shape::Ellipse({i * 0.2f, 0.36f}, {0.085f, 0.4f}, -i * 14), Named("orange+"));
        // The specks stay at y = 0 or lower, clear of the torn edge, which is nowhere below 0.12.
        // Braces evaluate the two random numbers from left to right; as arguments in parentheses
        // their order would be unspecified, and one seed could give different faces.
        for (int i = 0; i < 12; ++i)
            f.Plain(f.head & Shape::Circle({f.random.Range(-0.6f, 0.6f), f.random.Range(-0.65f, 0.0f)}, 0.018f),
                    Shade(f.skin, -1));
    };
}

void Egg(Face& f) {
    Thing(f, "cream+");
    // The eyes sit lower than usual and the mouth a little higher, as the broken edge comes down
    // to y = 0.34 and the cup begins near -0.52.
    f.eyeHeight = 0.08f, f.mouthHeight = -0.36f;
    f.head = Shape::Ellipse({0, -0.12f}, {0.56f, 0.5f}) | Shape::Ellipse({0, 0.1f}, {0.46f, 0.62f});
    f.over = [&f] {  // the top of the shell is broken off
        const Shape opened = f.head & Shape::Polygon({{-0.7f, 0.42f},
                                                      {-0.36f, 0.34f},
                                                      {-0.2f, 0.48f},
                                                      {0, 0.34f},
                                                      {0.2f, 0.48f},
                                                      {0.38f, 0.34f},
                                                      {0.7f, 0.42f},
                                                      {0.7f, 1},
                                                      {-0.7f, 1}});
        f.Inked(opened, Named("white"));
        f.Inked(Shape::Ellipse({0, 0.54f}, {0.28f, 0.13f}), {Named("orange"), Named("yellow")});
    };
    f.front = [&f] {
        f.Inked(Shape::Polygon({{-0.66f, -0.56f}, {0.66f, -0.56f}, {0.3f, -0.96f}, {-0.3f, -0.96f}}).Grown(0.04f),
                {Named("blue-"), Named("blue")});
        f.Inked(Shape::Box({0, -1}, {0.9f, 0.12f}, 0.05f), Named("blue-"));
        f.Inked(Shape::Stroke({{0.2f, 0.6f}, {0.5f, 0.96f}}, 0.07f), Named("grey+"));
    };
}

void Bulb(Face& f) {
    Thing(f, "yellow+");
    f.head = Shape::Circle({0, 0.12f}, 0.62f) | Shape::Box({0, -0.5f}, {0.66f, 0.5f}, 0.16f);
    f.eyeHeight = 0.2f, f.mouthHeight = -0.26f;
    f.behind = [&f] {
        f.Plain(Shape::Circle({0, 0.12f}, 0.86f), Named("yellow").WithAlpha(0.7f * (f.open > 0 ? 1 : 0.75f)), 0.5f);
        for (int i = 0; i < 9; ++i) {
            // Nine rays run from -0.5 to 3.66 radians, about -29 to 210 degrees, which leaves a
            // gap at the bottom for the socket.
            const float a = -0.5f + i * 0.52f;
            const Vector2 way{std::cos(a), std::sin(a)};
            f.Plain(Shape::Stroke({Vector2(0, 0.12f) + way * 0.76f, Vector2(0, 0.12f) + way * 0.9f}, 0.05f),
                    Named("cream+"));
        }
    };
    f.front = [&f] {
        for (float y : {-0.66f, -0.78f, -0.9f}) f.Inked(Shape::Box({0, y}, {0.62f, 0.12f}, 0.05f, 4), Named("grey"));
        f.Plain(Shape::Stroke({{-0.3f, 0.5f}, {-0.14f, 0.6f}, {0, 0.5f}, {0.14f, 0.6f}, {0.3f, 0.5f}}, 0.03f),
                Named("orange"));
    };
}

void Television(Face& f) {
    Thing(f, "cream-");
    f.head = Shape::Box({0, -0.12f}, {1.5f, 1.16f}, 0.16f);
    f.eyeHeight = 0.1f, f.mouthHeight = -0.34f, f.eyeSize = 0.18f;
    f.behind = [&f] {
        f.Both(Shape::Stroke({{0.06f, 0.44f}, {0.42f, 0.88f}}, 0.045f), Named("grey"));
        f.Both(Shape::Circle({0.43f, 0.88f}, 0.055f), Named("red"));
        f.Both(Shape::Stroke({{0.5f, -0.6f}, {0.62f, -0.96f}}, 0.1f), Named("wood--"));
    };
    f.over = [&f] {
        // The screen is moved to the left and ends at x = 0.43. The cabinet ends at 0.75, so the
        // knobs and slits at 0.59 stand in the middle of the strip between.
        const Shape screen = Shape::Box({-0.12f, -0.12f}, {1.1f, 0.92f}, 0.24f);
        f.Inked(screen, {Named("wood+"), Named("cream-")});
        for (float y = -0.5f; y < 0.34f; y += 0.12f)
            f.Plain(screen & Shape::Box({0, y}, {2, 0.03f}), Named("wood").WithAlpha(0.5f));
        for (float y : {0.22f, -0.02f}) f.Inked(Shape::Circle({0.59f, y}, 0.08f), Named("wood--"));
        for (float y : {-0.26f, -0.34f, -0.42f}) f.Plain(Shape::Box({0.59f, y}, {0.16f, 0.035f}), f.line);
    };
}

void Clock(Face& f) {
    Thing(f, "red");
    f.head = Shape::Circle({0, -0.06f}, 0.66f);
    f.eyeSize = 0.16f;
    f.behind = [&f] {
        // The alarm rings while the mouth is open: the bells rise by 0.06 and the hammer tilts by
        // 0.06 * 300 = 18 degrees.
        const float shake = f.open > 0 ? 0.06f : 0;
        f.Both(Shape::Circle({0.4f, 0.52f + shake}, 0.24f), Named("yellow"));
        f.Inked(Shape::Box({0, 0.76f}, {0.08f, 0.22f}, 0.03f, shake * 300), Named("grey"));
        f.Both(Shape::Stroke({{0.4f, -0.56f}, {0.62f, -0.92f}}, 0.13f), f.line);
    };
    f.over = [&f] {
        f.Inked(Shape::Circle({0, -0.06f}, 0.52f), Named("cream+"));
        // One mark every 30 degrees. Ordinary marks run outwards from 0.45 to 0.48; where i % 3 is
        // 0 they run inwards to 0.41 and are longer. All stay inside the dial of radius 0.52.
        for (int i = 0; i < 12; ++i) {
            const Vector2 way{std::cos(i * Pi / 6), std::sin(i * Pi / 6)};
            f.Plain(Shape::Stroke(
                        {Vector2(0, -0.06f) + way * 0.45f, Vector2(0, -0.06f) + way * (i % 3 ? 0.48f : 0.41f)}, 0.035f),
                    f.line);
        }
    };
    f.nose = [&f] {  // the hands of the clock
        f.Plain(Shape::Stroke({{0, -0.08f}, {0.3f, 0}}, 0.045f), Named("red-"));
        f.Plain(Shape::Stroke({{0, -0.08f}, {-0.2f, -0.14f}}, 0.06f), f.line);
        f.Inked(Shape::Circle({0, -0.08f}, 0.045f), Named("yellow"));
    };
}

void Drum(Face& f) {
    Thing(f, "red--");
    f.head = Shape::Box({0, -0.28f}, {1.36f, 1.0f}, 0.2f) | Shape::Ellipse({0, 0.26f}, {0.72f, 0.28f});
    f.eyeHeight = -0.02f, f.mouthHeight = -0.5f;
    f.front = [&f] {
        f.Inked(Shape::Ellipse({0, 0.36f}, {0.74f, 0.24f}), Named("cream"));
        f.Plain(Shape::Ellipse({0, 0.36f}, {0.74f, 0.24f}).Outline(0.05f), Named("yellow"));
        // The sticks come down as the mouth opens: with `open` at 1 their upper ends are at 0.74
        // instead of 0.9.
        f.Both(Shape::Stroke({{0.24f, 0.44f}, {0.66f, 0.9f - 0.16f * f.open}}, 0.06f), Named("wood"));
        f.Both(Shape::Circle({0.22f, 0.42f}, 0.09f), Named("cream+"));
    };
    f.over = [&f] {
        for (int i = -3; i < 3; ++i)
            f.Plain(f.head & Shape::Stroke({{i * 0.24f, 0.2f}, {i * 0.24f + 0.12f, -0.8f}, {i * 0.24f + 0.24f, 0.2f}},
                                           0.028f, false),
                    Named("yellow").WithAlpha(0.6f));
    };
}

void Heart(Face& f) {
    Thing(f, "red");
    // The circles make the lobes and the polygon fills the space between them down to the tip. The
    // shape already tapers at the mouth, where the polygon reaches only about x = 0.39, so the
    // mouth is narrow.
    f.head = Shape::Circle({-0.32f, 0.18f}, 0.4f) | Shape::Circle({0.32f, 0.18f}, 0.4f) |
             Shape::Polygon({{-0.6f, -0.08f}, {-0.3f, 0.2f}, {0.3f, 0.2f}, {0.6f, -0.08f}, {0, -0.78f}}).Grown(0.02f);
    f.eyeHeight = 0.14f, f.mouthHeight = -0.32f, f.mouthWidth = 0.22f;
}

// A pudding that wobbles on its plate.
void Pudding(Face& f) {
    Thing(f, "green");
    f.head = Shape::Polygon({{-0.42f, 0.46f}, {0.42f, 0.46f}, {0.7f, -0.66f}, {-0.7f, -0.66f}}).Grown(0.1f);
    f.eyeHeight = 0.06f, f.mouthHeight = -0.42f;
    f.behind = [&f] { f.Inked(Shape::Ellipse({0, -0.76f}, {0.98f, 0.16f}), Named("white")); };
    f.over = [&f] {
        // The stripes follow the sloping sides: the one for x = 0.44 runs from 0.31 at the top to
        // 0.62 at the bottom.
        for (float x : {-0.44f, -0.16f, 0.16f, 0.44f})
            f.Plain(f.head & Shape::Stroke({{x * 0.7f, 0.6f}, {x * 1.4f, -0.8f}}, 0.06f),
                    Shade(f.skin, 1).WithAlpha(0.6f));
        // Sauce and drips are joined into one shape before inking, so that the outline runs round
        // the whole and not across it.
        f.Inked(Shape::Ellipse({0, 0.5f}, {0.5f, 0.13f}) | Shape::Stroke({{-0.4f, 0.44f}, {-0.42f, 0.24f}}, 0.13f) |
                    Shape::Stroke({{0.36f, 0.44f}, {0.38f, 0.32f}}, 0.13f),
                Named("cream"));
        f.Inked(Shape::Circle({0.05f, 0.66f}, 0.12f), Named("red"));
        f.Plain(Shape::Stroke({{0.06f, 0.76f}, {0.2f, 0.92f}}, 0.03f), f.line);
    };
}

void Moon(Face& f) {
    Thing(f, "yellow+");
    // Cutting away the second circle leaves a crescent open to the right. At y = 0.2 the body ends
    // at x = 0.02, so there is little room for eyes and the hat moves to the left.
    f.head = Shape::Circle({0, 0}, 0.72f) - Shape::Circle({0.52f, 0.2f}, 0.5f);
    f.eyes = 1;
    f.eyeSize = 0.12f, f.eyeHeight = 0.16f, f.mouthHeight = -0.42f, f.mouthWidth = 0.22f;
    f.top = {-0.16f, 0.56f}, f.hatWidth = 0.8f;
    f.over = [&f] {
        for (Vector2 at : {Vector2(-0.5f, -0.1f), {-0.3f, -0.46f}, {-0.5f, 0.26f}})
            f.Plain(f.head & Shape::Circle(at, 0.08f), Shade(f.skin, -1));
    };
    f.nose = [&f] { f.Inked(Shape::Ellipse({0.06f, -0.1f}, {0.14f, 0.1f}), Shade(f.skin, -1)); };
}

void Snowman(Face& f) {
    Thing(f, "white");
    // The body is part of the head, so both share one colour and one outline. The circle reaches
    // down to -0.5 and the ellipse up to -0.4; keep them overlapping when moving either.
    f.head = Shape::Circle({0, 0.04f}, 0.54f) | Shape::Ellipse({0, -0.96f}, {0.84f, 0.56f});
    f.eyeHeight = 0.2f, f.eyeSize = 0.14f, f.mouthHeight = -0.26f;
    f.nose = [&f] {
        f.Inked(Shape::Polygon({{0, 0.06f}, {0.02f, -0.1f}, {0.6f, -0.1f}}).Grown(0.025f), Named("orange"));
    };
    f.over = [&f] {
        for (float y : {-0.88f, -0.7f}) f.Inked(Shape::Circle({0, y}, 0.05f), f.line);
    };
}

// A brick tower up to the clouds.
void Tower(Face& f) {
    Thing(f, "wood+");
    f.head = Shape::Polygon({{-0.44f, 0.6f}, {0.44f, 0.6f}, {0.62f, -1.2f}, {-0.62f, -1.2f}}).Grown(0.03f);
    f.eyeHeight = 0.2f, f.eyeSize = 0.17f, f.mouthHeight = -0.42f, f.mouthWidth = 0.26f;
    f.behind = [&f] {
        for (float x : {-0.4f, -0.13f, 0.13f, 0.4f}) f.Inked(Shape::Box({x, 0.68f}, {0.17f, 0.26f}, 0.03f), f.skin);
        f.Inked(Shape::Stroke({{0, 0.6f}, {0, 0.98f}}, 0.04f), f.line);
        f.Inked(Shape::Polygon({{0.03f, 0.98f}, {0.4f, 0.9f}, {0.03f, 0.8f}}), Named("red"));
    };
    f.over = [&f] {
        for (int row = 0; row < 10; ++row) {
            const float y = 0.5f - row * 0.15f;
            f.Plain(f.head & Shape::Box({0, y}, {2, 0.022f}), Shade(f.skin, -2));
            // Odd rows are shifted by 0.14, half the distance between joints, so the bricks are
            // staggered. A joint is 0.15 tall and centred 0.075 below its row's line, so it just
            // reaches the next line.
            for (int i = -2; i <= 2; ++i)
                f.Plain(f.head & Shape::Box({i * 0.28f + (row % 2) * 0.14f, y - 0.075f}, {0.022f, 0.15f}),
                        Shade(f.skin, -2));
        }
    };
    f.front = [&f] {
        f.Both(Shape::Circle({0.7f, -0.72f}, 0.22f) | Shape::Circle({0.94f, -0.8f}, 0.2f) |
                   Shape::Circle({0.5f, -0.82f}, 0.15f),
               Named("white"));
    };
}

// A jack-in-the-box on its spring.
void Spring(Face& f) {
    Thing(f, "yellow");
    f.head = Shape::Circle({0, 0.2f}, 0.5f);
    f.eyeHeight = 0.3f, f.eyeSize = 0.2f, f.mouthHeight = 0, f.mouthWidth = 0.26f;
    f.top = {0, 0.64f}, f.hatWidth = 0.7f;
    f.behind = [&f] {
        // The rings go from the top down and swing 0.06 to either side. The box comes after them,
        // as its top at -0.79 has to cover the lower edge of the last ring.
        for (int i = 0; i < 5; ++i)
            f.Inked(Shape::Ellipse({i % 2 ? 0.06f : -0.06f, -0.32f - i * 0.11f}, {0.28f, 0.085f}, 8).Outline(0.06f),
                    Named("grey+"));
        const Shape box = Shape::Box({0, -1}, {1.1f, 0.42f}, 0.04f);
        f.Inked(box, Named("red"));
        f.Both(Shape::Polygon({{0.56f, -0.8f}, {0.9f, -0.6f}, {0.92f, -0.68f}, {0.58f, -0.88f}}), Named("red-"));
    };
}

void Rose(Face& f) {
    Thing(f, "pink+");
    f.head = Shape::Circle({0, -0.02f}, 0.46f);
    f.eyeSize = 0.15f, f.eyeHeight = 0.1f, f.mouthHeight = -0.26f, f.mouthWidth = 0.2f;
    f.behind = [&f] {
        // The face is tinted by the colour in front of the kind's word, the petals by the one in
        // front of "petals", so the two can differ.
        const Color petal = f.Tint("petals", "red");
        f.Inked(Shape::Stroke({{0, -0.5f}, {0.04f, -1.1f}}, 0.11f), Named("green-"));
        Leaf(f, {0.04f, -0.9f}, {0.6f, -0.76f}, Named("green"));
        // The outer ring comes first, so that the inner petals lie over it. Adding radius * 3
        // turns the rings by different angles, 1.74 and 1.26 radians.
        for (auto [radius, count, size] : {std::tuple(0.58f, 7, 0.32f), {0.42f, 6, 0.28f}})
            for (int i = 0; i < count; ++i) {
                const float a = i * 2 * Pi / count + radius * 3;
                f.Inked(Shape::Circle(Vector2(std::cos(a), std::sin(a)) * radius + Vector2(0, -0.02f), size),
                        radius > 0.5f ? Shade(petal, -1) : petal);
            }
    };
}

// A scarecrow: a sack, a rope and straw.
void Scarecrow(Face& f) {
    Thing(f, "wood+");
    f.head = Shape::Box({0, -0.02f}, {1.1f, 1.1f}, 0.42f);
    f.behind = [&f] {
        // In C++ a remainder keeps the sign of i, so the tips are uneven: the straw ends at -1.08
        // for i = -5, at -0.88 for i = 5 and at -0.98 for even i.
        for (int i = -5; i <= 5; ++i)
            f.Inked(
                Shape::Polygon(
                    {{i * 0.12f - 0.07f, -0.56f}, {i * 0.12f + 0.07f, -0.56f}, {i * 0.2f, -0.98f + (i % 2) * 0.1f}}),
                Named("yellow-"));
    };
    f.over = [&f] {
        for (int i = -8; i <= 8; ++i) {
            f.Plain(f.head & Shape::Box({i * 0.09f, 0}, {0.014f, 2}), Shade(f.skin, -1).WithAlpha(0.6f));
            f.Plain(f.head & Shape::Box({0, i * 0.09f}, {2, 0.014f}), Shade(f.skin, -1).WithAlpha(0.6f));
        }
        f.Inked(Shape::Box({0.38f, -0.22f}, {0.26f, 0.24f}, 0.02f, 12), Named("blue"));
        f.Inked(Shape::Stroke({{-0.46f, -0.54f}, {0, -0.62f}, {0.46f, -0.54f}}, 0.09f), Named("cream-"));
    };
}

void Virus(Face& f) {
    Thing(f, "grass");
    f.head = Shape::Circle({0, 0}, 0.54f);
    f.eyeHeight = 0.12f, f.mouthHeight = -0.26f;
    f.behind = [&f] {
        for (int i = 0; i < 12; ++i) {
            // Twelve spikes stand 30 degrees apart and reach 0.88 and 0.78 in turn. They start at
            // 0.5, inside the body of radius 0.54, so no gap shows, and each knob covers the end
            // of its spike.
            const float a = i * Pi / 6 + 0.1f, reach = i % 2 ? 0.78f : 0.88f;
            const Vector2 way{std::cos(a), std::sin(a)};
            f.Inked(Shape::Stroke({way * 0.5f, way * reach}, 0.07f), Shade(f.skin, -1));
            f.Inked(Shape::Circle(way * reach, 0.085f), f.Tint("knobs", "red"));
        }
    };
}

void Robot(Face& f) {
    Thing(f, "grey");
    f.head = Shape::Box({0, -0.06f}, {1.24f, 1.14f}, 0.14f);
    f.brows = false;
    f.behind = [&f] {
        f.Inked(Shape::Stroke({{0, 0.5f}, {0, 0.8f}}, 0.05f), Named("grey-"));
        f.Inked(Shape::Circle({0, 0.82f}, 0.08f), f.open > 0 ? Named("yellow") : Named("red"));
        f.Both(Shape::Box({0.7f, -0.05f}, {0.18f, 0.4f}, 0.06f), Shade(f.skin, -1));
    };
    f.over = [&f] {
        for (Vector2 at : {Vector2(0.5f, 0.4f), {0.5f, -0.52f}}) f.Both(Shape::Circle(at, 0.035f), f.line, false);
        f.Plain(f.head & Shape::Box({0, -0.16f}, {2, 0.03f}), Shade(f.skin, -2));
    };
}

// A periscope that looks out of a bush.
void Periscope(Face& f) {
    Thing(f, "teal-");
    f.eyes = 1;
    f.brows = false;
    f.eyeSize = 0.2f, f.eyeHeight = 0.34f, f.mouthHeight = -0.2f, f.mouthWidth = 0.2f;
    // The upper box goes down to -0.09 and the lower one up to 0.2, so they overlap and form a T
    // with a single outline.
    f.head = Shape::Box({0, 0.32f}, {1.0f, 0.82f}, 0.2f) | Shape::Box({0, -0.5f}, {0.56f, 1.4f}, 0.1f);
    f.over = [&f] {
        for (Vector2 at : {Vector2(0.4f, 0.62f), {0.4f, 0.02f}}) f.Both(Shape::Circle(at, 0.035f), f.line, false);
    };
    f.front = [&f] {
        // Circles of radius 0.25 every 0.24 overlap into a bush, and the sine moves them by at
        // most 0.12 to make its top uneven.
        for (int i = 0; i < 9; ++i)
            f.Inked(Shape::Circle({-0.96f + i * 0.24f, -0.78f - 0.12f * std::sin(i * 2.1f)}, 0.25f),
                    i % 2 ? Named("green-") : Named("green"));
        for (int i = 0; i < 7; ++i)
            Leaf(f, {-0.9f + i * 0.3f, -0.86f}, {-0.76f + i * 0.3f, -0.6f}, Named("grass+"), 0.06f);
    };
}

void Pompom(Face& f) {
    Thing(f, "teal");
    f.brows = false;
    f.head = Shape::Circle({0, -0.08f}, 0.56f);
    f.behind = [&f] {
        for (int i = 0; i < 30; ++i) {
            const float a = i * 2 * Pi / 30;
            const Vector2 way{std::cos(a), std::sin(a)};
            f.Inked(Shape::Stroke({Vector2(0, -0.08f) + way * 0.5f, Vector2(0, -0.08f) + way * (i % 2 ? 0.7f : 0.78f)},
                                  0.1f),
                    i % 3 ? f.skin : f.Tint("yarn", "yellow"));
        }
    };
    f.over = [&f] {
        for (int i = 0; i < 34; ++i) {
            // The thread runs from `at` to 1.14 times `at`, so it points away from the origin and
            // is longer further out. Points such as {0.4, -0.55} fall outside the ball; the
            // intersection with the head removes what they would draw there.
            const Vector2 at{f.random.Range(-0.5f, 0.5f), f.random.Range(-0.58f, 0.42f)};
            f.Plain(f.head & Shape::Stroke({at, at * 1.14f}, 0.03f),
                    i % 3 ? Shade(f.skin, 1) : f.Tint("yarn", "yellow"));
        }
    };
}

// Returns the corners of a plain figure. `inner` is the distance of every second corner from the middle.
std::vector<Vector2> Corners(int count, float outer, float inner, float turn) {
    // With `inner` equal to `outer` this gives a regular figure, otherwise a star. Ten corners
    // with 0.92, 0.52 and a turn of 90 put a tip straight up, a notch at 126 degrees and so on. A
    // star needs an even count, or the first and last corners would both be tips.
    std::vector<Vector2> corners;
    for (int i = 0; i < count; ++i) {
        const float a = (turn + i * 360.0f / count) * DegreesToRadians;
        corners.push_back(Vector2(std::cos(a), std::sin(a)) * (i % 2 ? inner : outer) + Vector2(0, -0.04f));
    }
    return corners;
}
// Sets what the plain figures share; they call it first and then change what differs. The lambda
// reads f.head and not `shape`, which has been moved from. It paints a ring inside the edge: the
// head shrunk by 0.1, then outlined.
void Figure(Face& f, std::string_view color, Shape shape) {
    Thing(f, color);
    f.head = std::move(shape);
    f.over = [&f] { f.Plain(f.head.Grown(-0.1f).Outline(0.05f), Shade(f.skin, 1)); };
}
void Triangle(Face& f) {
    Figure(f, "red", Shape::Polygon({{0, 0.78f}, {0.78f, -0.68f}, {-0.78f, -0.68f}}).Grown(0.08f));
    f.eyes = 1;
    f.eyeSize = 0.15f, f.eyeHeight = 0.02f, f.mouthHeight = -0.46f;
    f.top = {0, 0.6f}, f.hatWidth = 0.5f;
}
void Hexagon(Face& f) { Figure(f, "green", Shape::Polygon(Corners(6, 0.72f, 0.72f, 0)).Grown(0.06f)); }
// The polygon carries the round body up to a tip slightly right of the middle. Eyes and mouth sit
// low, in the round part.
void Drop(Face& f) {
    Figure(
        f, "blue",
        Shape::Circle({0, -0.24f}, 0.58f) | Shape::Polygon({{-0.5f, 0.06f}, {0.5f, 0.06f}, {0.1f, 0.9f}}).Grown(0.02f));
    f.eyeHeight = 0, f.mouthHeight = -0.46f;
}
void Star(Face& f) {
    Figure(f, "purple", Shape::Polygon(Corners(10, 0.92f, 0.52f, 90)).Grown(0.05f));
    f.eyeSize = 0.15f, f.eyeHeight = 0.08f, f.mouthHeight = -0.24f, f.mouthWidth = 0.22f;
}
void Sun(Face& f) {
    Figure(f, "yellow", Shape::Polygon(Corners(24, 0.86f, 0.66f, 0)).Grown(0.02f));
    // This replaces the ring that Figure has set, so it must come after that call. The disc of
    // radius 0.56 stays within the notches at 0.66.
    f.over = [&f] { f.Plain(Shape::Circle({0, -0.04f}, 0.56f), {f.skin, Shade(f.skin, 1)}); };
}
// Two equal bars, turned 45 degrees to either side, form an X. The notch between its upper arms is
// at -0.04 + 0.37 * 1.41, about 0.48, so a hat placed at 0.36 sits down in it.
void Cross(Face& f) {
    Figure(f, "red--",
           Shape::Box({0, -0.04f}, {1.7f, 0.74f}, 0.1f, 45) | Shape::Box({0, -0.04f}, {1.7f, 0.74f}, 0.1f, -45));
    f.eyeSize = 0.16f, f.eyeHeight = 0.12f, f.mouthHeight = -0.28f;
    f.top = {0, 0.36f}, f.hatWidth = 0.8f;
}
void Cube(Face& f) { Figure(f, "blue", Shape::Box({0, -0.06f}, {1.3f, 1.26f}, 0.1f, -3)); }

void Turnip(Face& f) {
    Thing(f, "cream+");
    f.head = Shape::Ellipse({0, -0.02f}, {0.66f, 0.54f}) |
             Shape::Polygon({{-0.36f, -0.4f}, {0.36f, -0.4f}, {0.06f, -0.98f}}).Grown(0.05f);
    f.behind = [&f] {
        for (float x : {-0.4f, 0.4f, 0.0f}) Leaf(f, {x * 0.2f, 0.42f}, {x * 1.3f, 0.96f}, Named("green"), 0.13f);
    };
    f.over = [&f] { f.Plain(f.head & Shape::Ellipse({0, 0.5f}, {0.9f, 0.42f}), Named("purple+"), 0.1f); };
}
void Mushroom(Face& f) {
    Thing(f, "cream");
    f.head = Shape::Box({0, -0.42f}, {0.86f, 1.04f}, 0.3f);
    f.eyeHeight = -0.14f, f.eyeSize = 0.16f, f.mouthHeight = -0.56f, f.mouthWidth = 0.24f;
    f.brows = false;
    f.front = [&f] {  // a flat brown hat with frills
        // The box cuts the ellipse off at y = 0.08 and gives the hat its flat edge; uncut, it
        // would reach down to -0.46, past the eyes at -0.14.
        const Shape hat = Shape::Ellipse({0, 0.16f}, {0.94f, 0.62f}) & Shape::Box({0, 0.5f}, {2, 0.84f}, 0.1f);
        f.Inked(hat, {Named("wood-"), Named("wood")});
        for (int i = -5; i <= 5; ++i)
            f.Plain(Shape::Stroke({{i * 0.15f, 0.12f}, {i * 0.13f, 0.2f}}, 0.03f), Named("cream"));
        f.Plain(hat & Shape::Ellipse({-0.3f, 0.54f}, {0.26f, 0.1f}, 24), Named("wood+"));
    };
}
void Cactus(Face& f) {
    Thing(f, "green");
    f.head = Shape::Box({0, -0.2f}, {0.9f, 1.7f}, 0.44f);
    f.behind = [&f] {
        f.Both(Shape::Stroke({{0.4f, -0.3f}, {0.76f, -0.26f}, {0.78f, 0.14f}}, 0.24f), f.skin);
        for (int i = 0; i < 5; ++i)
            f.Inked(Shape::Ellipse({(i - 2) * 0.1f, 0.72f}, {0.07f, 0.17f}, -(i - 2) * 26), Named("pink"));
    };
    f.over = [&f] {
        for (float x : {-0.28f, 0.0f, 0.28f}) f.Plain(f.head & Shape::Box({x, 0}, {0.035f, 3}), Shade(f.skin, -1));
        // A grid of four by four: i % 4 is the column and the whole-number i / 4 the row, so i = 6
        // gives {0.12, 0.08}. The strokes are not cut to the head, so the points must stay within
        // its half width of 0.45.
        for (int i = 0; i < 16; ++i) {
            const Vector2 at{-0.36f + (i % 4) * 0.24f, 0.5f - (i / 4) * 0.42f};
            f.Plain(Shape::Stroke({at, at + Vector2(0.05f, 0.06f)}, 0.022f), Named("cream"));
            f.Plain(Shape::Stroke({at, at + Vector2(-0.05f, 0.06f)}, 0.022f), Named("cream"));
        }
    };
}
void Pumpkin(Face& f) {
    Thing(f, "orange");
    f.head = Shape::Ellipse({-0.4f, -0.12f}, {0.42f, 0.52f}) | Shape::Ellipse({0.4f, -0.12f}, {0.42f, 0.52f}) |
             Shape::Ellipse({0, -0.12f}, {0.46f, 0.58f});
    f.over = [&f] {
        for (float x : {-0.5f, -0.22f, 0.22f, 0.5f})
            f.Plain(f.head & Shape::Stroke({{x * 0.7f, 0.44f}, {x * 1.2f, -0.1f}, {x * 0.7f, -0.7f}}, 0.03f),
                    Shade(f.skin, -2));
    };
    f.front = [&f] {
        f.Inked(Shape::Stroke({{0, 0.42f}, {0.02f, 0.62f}, {0.16f, 0.76f}}, 0.14f), Named("green-"));
        f.Plain(Shape::Stroke({{0.04f, 0.5f}, {0.34f, 0.66f}, {0.42f, 0.5f}, {0.54f, 0.6f}}, 0.035f), Named("green-"));
    };
}
void Onion(Face& f) {
    Thing(f, "pink++");
    f.head = Shape::Ellipse({0, -0.16f}, {0.66f, 0.54f}) |
             Shape::Polygon({{-0.3f, 0.2f}, {0.3f, 0.2f}, {0.04f, 0.9f}}).Grown(0.05f);
    f.eyeHeight = 0.04f;
    f.behind = [&f] {
        for (int i = -2; i <= 2; ++i)
            f.Plain(Shape::Stroke({{i * 0.06f, -0.66f}, {i * 0.14f, -0.92f}}, 0.03f), Named("cream"));
    };
    f.over = [&f] {
        // The lines leave the neck close together and spread over the bulb: for x = 0.7 they pass
        // 0.04, 0.49, 0.63 and 0.21.
        for (float x : {-0.7f, -0.4f, 0.4f, 0.7f})
            f.Plain(f.head & Shape::Stroke({{x * 0.06f, 0.8f}, {x * 0.7f, 0.2f}, {x * 0.9f, -0.2f}, {x * 0.3f, -0.76f}},
                                           0.03f),
                    Named("purple"));
    };
}
void Corn(Face& f) {
    Thing(f, "yellow");
    f.head = Shape::Ellipse({0, 0.02f}, {0.46f, 0.86f});
    f.eyeSize = 0.16f, f.eyeHeight = 0.24f, f.mouthHeight = -0.26f, f.mouthWidth = 0.24f;
    f.over = [&f] {
        // Odd rows move by 0.075, half the distance between grains. Where row + i is divisible by
        // 3 a grain gets the other shade, which forms slanting lines. The sum can be negative, but
        // the test only asks whether the remainder is zero.
        for (int row = 0; row < 11; ++row)
            for (int i = -3; i <= 3; ++i)
                f.Plain(
                    f.head.Grown(-0.02f) & Shape::Circle({i * 0.15f + (row % 2) * 0.075f, 0.8f - row * 0.14f}, 0.062f),
                    Shade(f.skin, (row + i) % 3 ? 1 : -1));
    };
    f.front = [&f] {
        f.Both(Shape::Polygon({{0.02f, -1.1f}, {0.62f, -0.9f}, {0.66f, -0.1f}, {0.44f, -0.5f}, {0.2f, -0.72f}})
                   .Grown(0.04f),
               {Named("green-"), Named("grass+")});
    };
}
void Aubergine(Face& f) {
    Thing(f, "purple-");
    // A broad ellipse below and a slimmer one above, tilted by 10 degrees, make the fruit slightly
    // crooked while keeping one outline.
    f.head = Shape::Ellipse({0.04f, -0.34f}, {0.6f, 0.52f}) | Shape::Ellipse({-0.02f, 0.12f}, {0.44f, 0.56f}, 10);
    f.eyeSize = 0.17f, f.eyeHeight = 0.1f;
    f.front = [&f] {
        f.Inked(Shape::Polygon({{-0.46f, 0.3f},
                                {-0.3f, 0.62f},
                                {0.26f, 0.64f},
                                {0.42f, 0.34f},
                                {0.18f, 0.48f},
                                {0, 0.36f},
                                {-0.2f, 0.48f}})
                    .Grown(0.04f),
                Named("green"));
        f.Inked(Shape::Stroke({{0, 0.64f}, {-0.1f, 0.86f}}, 0.12f), Named("green-"));
        f.Plain(Shape::Stroke({{-0.4f, -0.2f}, {-0.44f, -0.44f}}, 0.07f), Shade(f.skin, 3));
    };
}
void Beetroot(Face& f) {
    Thing(f, "red---");
    f.head =
        Shape::Circle({0, -0.14f}, 0.58f) | Shape::Polygon({{-0.2f, -0.6f}, {0.2f, -0.6f}, {0.1f, -1}}).Grown(0.02f);
    f.behind = [&f] {
        // The outer pair comes first, so that the inner leaves lie over it. Each leaf is painted
        // after its own stalk and covers the end.
        for (float x : {-0.5f, 0.5f, -0.2f, 0.2f}) {
            f.Inked(Shape::Stroke({{x * 0.2f, 0.36f}, {x, 0.7f}}, 0.06f), Named("red"));
            Leaf(f, {x * 0.8f, 0.56f}, {x * 1.5f, 0.98f}, Named("green-"), 0.13f);
        }
    };
    f.over = [&f] {
        for (float radius : {0.3f, 0.44f})
            f.Plain(f.head & Shape::Circle({0, -0.14f}, radius).Outline(0.03f), Named("pink-").WithAlpha(0.5f));
    };
}
void Pepper(Face& f) {
    Thing(f, "red");
    // Two upper and two lower lobes overlap into one body. The lower right one is shorter, 0.46
    // instead of 0.5, so the bottom is uneven.
    f.head = Shape::Ellipse({-0.3f, 0.06f}, {0.4f, 0.5f}) | Shape::Ellipse({0.3f, 0.06f}, {0.4f, 0.5f}) |
             Shape::Ellipse({-0.18f, -0.36f}, {0.34f, 0.5f}) | Shape::Ellipse({0.2f, -0.36f}, {0.34f, 0.46f});
    f.front = [&f] {
        f.Inked(Shape::Ellipse({0, 0.5f}, {0.32f, 0.1f}) |
                    Shape::Stroke({{0, 0.5f}, {0.04f, 0.68f}, {-0.12f, 0.84f}}, 0.13f),
                Named("green"));
        f.Plain(Shape::Stroke({{-0.56f, 0.24f}, {-0.58f, 0}}, 0.07f), Shade(f.skin, 2));
    };
}
void Broccoli(Face& f) {
    Thing(f, "grass+");
    f.head = Shape::Box({0, -0.5f}, {0.8f, 1.2f}, 0.24f);
    f.eyeHeight = -0.16f, f.eyeSize = 0.16f, f.mouthHeight = -0.58f, f.mouthWidth = 0.24f;
    f.brows = false;
    f.front = [&f] {
        const Color green = Named("green-");
        // Each circle is inked by itself, so the order shows: later ones lie over earlier ones,
        // and the last ends up in front.
        for (auto [x, y, r] : {std::tuple(-0.6f, 0.2f, 0.26f),
                               {0.6f, 0.2f, 0.26f},
                               {-0.3f, 0.56f, 0.3f},
                               {0.3f, 0.56f, 0.3f},
                               {0.0f, 0.7f, 0.24f},
                               {-0.3f, 0.2f, 0.2f},
                               {0.3f, 0.2f, 0.2f},
                               {0.0f, 0.28f, 0.26f}})
            f.Inked(Shape::Circle({x, y}, r), {Shade(green, -1), green});
        // Each run takes 44 numbers from the painter's generator, so another count of specks would
        // shift the numbers that are taken from it afterwards.
        for (int i = 0; i < 22; ++i)
            f.Plain(Shape::Circle({f.random.Range(-0.66f, 0.66f), f.random.Range(0.16f, 0.76f)}, 0.035f),
                    Shade(green, 1));
    };
}

// The functions above are local to this file, so a new kind can be selected only once it has an
// entry here.
constexpr FaceKind things[] = {
    {"banana", Banana},     {"apple", Apple},           {"tangerine", Tangerine}, {"egg", Egg},
    {"bulb", Bulb},         {"television", Television}, {"clock", Clock},         {"drum", Drum},
    {"heart", Heart},       {"pudding", Pudding},       {"moon", Moon},           {"snowman", Snowman},
    {"tower", Tower},       {"spring", Spring},         {"rose", Rose},           {"scarecrow", Scarecrow},
    {"virus", Virus},       {"robot", Robot},           {"periscope", Periscope}, {"pompom", Pompom},
    {"triangle", Triangle}, {"hexagon", Hexagon},       {"drop", Drop},           {"star", Star},
    {"sun", Sun},           {"cross", Cross},           {"cube", Cube},           {"turnip", Turnip},
    {"mushroom", Mushroom}, {"cactus", Cactus},         {"pumpkin", Pumpkin},     {"onion", Onion},
    {"corn", Corn},         {"aubergine", Aubergine},   {"beetroot", Beetroot},   {"pepper", Pepper},
    {"broccoli", Broccoli},
};

}  // namespace

// The table has static storage, so the span stays valid while the program runs.
std::span<const FaceKind> ThingFaces() { return things; }

}  // namespace game
