// Draws the heads of people, animals and beasts for the portraits of picture monsters.

#include <cmath>

#include "catalogue/FacePainter.h"

namespace game {

namespace {

using Face = FacePainter;
using Shape = PictureShape;

Color Named(std::string_view name) { return *PaletteColor(name); }

// Draws a small soft nose in the middle, as most furry animals have it.
void Tip(Face& f, Color color, float y = -0.1f) {
    f.Inked(Shape::Polygon({{-0.07f, y + 0.02f}, {0.07f, y + 0.02f}, {0, y - 0.06f}}).Grown(0.035f), color);
}

void Muzzle(Face& f, Color color, float y = -0.34f) {
    f.Plain(f.head & (Shape::Ellipse({-0.16f, y}, {0.28f, 0.24f}) | Shape::Ellipse({0.16f, y}, {0.28f, 0.24f})), color);
}

void Person(Face& f) {
    f.skin = f.Tint("person", f.Pick({"skin", "skin+", "skin-", "wood", "cream", "wood+"}));
    f.shoulders = true;
    const float w = f.random.Range(0.5f, 0.6f), h = f.random.Range(0.62f, 0.7f);
    const Vector2 middle{0, -0.06f};
    const int jaw = f.Has("thin") ? 4 : f.Has("heavy") ? 2 : f.random.Range(0, 4);
    if (jaw == 0) f.head = Shape::Ellipse(middle, {w, h});
    if (jaw == 1) f.head = Shape::Box(middle, {w * 1.9f, h * 1.9f}, 0.3f);
    if (jaw == 2)  // small above, heavy below
        f.head = Shape::Ellipse({0, 0.14f}, {w * 0.84f, h * 0.74f}) | Shape::Ellipse({0, -0.3f}, {w * 1.2f, h * 0.7f});
    if (jaw == 3)  // an egg that stands on its tip
        f.head =
            Shape::Ellipse({0, 0.06f}, {w * 1.1f, h * 0.84f}) | Shape::Ellipse({0, -0.34f}, {w * 0.68f, h * 0.66f});
    if (jaw == 4) {
        f.head = Shape::Box({0, -0.04f}, {0.68f, 1.5f}, 0.34f);
        f.eyeSize = 0.14f, f.eyeHeight = 0.24f, f.mouthWidth = 0.2f, f.mouthHeight = -0.46f;
        f.top = {0, 0.62f}, f.hatWidth = 0.7f;
    }
    static constexpr std::string_view cuts[] = {"fringe", "curly", "long",  "tuft", "mohawk",
                                                "parted", "bald",  "messy", "bun"};
    int cut = f.random.Range(0, 7);
    for (int i = 0; i < int(std::size(cuts)); ++i)
        if (f.Has(cuts[i])) cut = i;
    const int nose = f.Has("bignose") ? 0 : f.Has("snub") ? 2 : f.random.Range(0, 3);
    const float side = jaw == 4 ? 0.36f : w * 1.04f, high = jaw == 4 ? 0.7f : h - 0.06f;
    f.behind = [&f, side, high, cut] {
        const Color hair = f.hair;
        if (cut == 2) f.Inked(Shape::Box({0, -0.2f}, {side * 2.7f, 1.75f}, 0.5f), {Shade(hair, -1), hair});
        if (cut == 8) f.Inked(Shape::Circle({0, high + 0.12f}, 0.24f), hair);
        if (cut != 2) f.Both(Shape::Ellipse({side, -0.02f}, {0.13f, 0.18f}, -8), Shade(f.skin, -1));
        if (cut == 1)
            for (int i = -4; i <= 4; ++i) {
                const float a = Pi / 2 + i * 0.36f;
                f.Inked(Shape::Circle({std::cos(a) * side * 1.05f, -0.06f + std::sin(a) * high * 1.02f}, 0.2f), hair);
            }
        if (cut == 7)
            for (int i = -5; i <= 5; ++i) {
                const float a = Pi / 2 + i * 0.27f, bend = i % 2 ? 0.16f : -0.12f;
                const Vector2 way{std::cos(a), std::sin(a)}, across{-way.y * 0.13f, way.x * 0.13f};
                const Vector2 tip{std::cos(a + bend), std::sin(a + bend)};
                f.Inked(Shape::Polygon({way * high * 0.7f + across, way * high * 0.7f - across, tip * (high + 0.24f)}),
                        hair);
            }
    };
    f.over = [&f, high, cut] {
        const Color hair = f.hair;
        const PictureFill fill{hair, Shade(hair, 1)};
        const Shape above = f.head.Grown(0.05f);
        if (cut == 0 || cut == 2) f.Inked(above & Shape::Box({0, high + 0.04f}, {2, 0.5f}, 0, cut == 0 ? 0 : 7), fill);
        if (cut == 7 || cut == 8) f.Inked(above & Shape::Box({0, high + 0.1f}, {2, 0.46f}), fill);
        if (cut == 3)
            for (float x : {-0.16f, 0.0f, 0.16f})
                f.Plain(Shape::Stroke({{x * 0.4f, high - 0.08f}, {x, high + 0.1f}, {x * 2, high + 0.14f}}, 0.035f),
                        f.line);
        if (cut == 4) {
            std::vector<Vector2> spikes{{-0.3f, high - 0.2f}};
            for (int i = 0; i < 5; ++i) {
                spikes.push_back({-0.28f + i * 0.13f, high + 0.2f - std::abs(i - 2) * 0.04f});
                spikes.push_back({-0.18f + i * 0.13f, high - 0.06f});
            }
            spikes.push_back({0.32f, high - 0.2f});
            f.Inked(Shape::Polygon(spikes), fill);
        }
        if (cut == 5)
            f.Inked(above & (Shape::Ellipse({-0.5f, high}, {0.5f, 0.36f}, 24) |
                             Shape::Ellipse({0.3f, high + 0.02f}, {0.62f, 0.3f}, -12)),
                    fill);
    };
    f.nose = [&f, nose] {
        const Color tip = Color::Lerp(f.skin, Named("red"), nose == 0 ? 0.45f : 0.2f);
        if (nose == 0)
            f.Inked(Shape::Circle({0, -0.12f}, 0.13f), {tip, Shade(tip, 1)});
        else if (nose == 1)
            f.Inked(Shape::Stroke({{0, 0.06f}, {0.03f, -0.1f}, {0.06f, -0.2f}}, 0.13f), {tip, f.skin});
        else
            f.Both(Shape::Ellipse({0.05f, -0.14f}, {0.03f, 0.02f}, 20), Shade(f.skin, -2), false);
    };
}

void Cat(Face& f) {
    f.skin = f.Tint("cat", f.Pick({"orange", "grey", "cream", "dark+"}));
    f.head = Shape::Ellipse({0, -0.06f}, {0.66f, 0.56f}) | Shape::Ellipse({0, -0.26f}, {0.7f, 0.38f});
    f.top = {0, 0.46f};
    f.behind = [&f] {
        f.Both(Shape::Polygon({{0.18f, 0.3f}, {0.62f, 0.1f}, {0.6f, 0.8f}}).Grown(0.03f), f.skin);
        f.Both(Shape::Polygon({{0.34f, 0.36f}, {0.54f, 0.26f}, {0.54f, 0.62f}}), Named("pink"), false);
    };
    f.over = [&f] {
        for (float x : {-0.14f, 0.0f, 0.14f})
            f.Plain(f.head & Shape::Stroke({{x, 0.56f}, {x * 0.9f, 0.34f}}, 0.06f), Shade(f.skin, -2));
        Muzzle(f, Color::Lerp(f.skin, Named("white"), 0.6f));
    };
    f.nose = [&f] { Tip(f, Named("pink-")); };
}

void Dog(Face& f) {
    f.skin = f.Tint("dog", f.Pick({"wood", "grey", "cream-", "wood-"}));
    f.head = Shape::Ellipse({0, 0}, {0.56f, 0.58f}) | Shape::Ellipse({0, -0.38f}, {0.42f, 0.4f});
    f.behind = [&f] { f.Both(Shape::Stroke({{0.44f, 0.4f}, {0.66f, 0.3f}, {0.7f, -0.1f}}, 0.24f), Shade(f.skin, -2)); };
    f.over = [&f] {
        f.Plain(f.head & Shape::Ellipse({0.3f, 0.16f}, {0.32f, 0.3f}, -20), Shade(f.skin, -2));
        Muzzle(f, Shade(f.skin, 2));
    };
    f.nose = [&f] { Tip(f, Named("dark")); };
}

void Raccoon(Face& f) {
    f.skin = f.Tint("raccoon", "grey");
    f.head = Shape::Ellipse({0, 0}, {0.6f, 0.54f}) |
             Shape::Polygon({{-0.78f, -0.24f}, {0.78f, -0.24f}, {0, -0.66f}}).Grown(0.06f);
    f.top = {0, 0.44f};
    f.shadows = false;
    f.behind = [&f] {
        f.Both(Shape::Circle({0.44f, 0.46f}, 0.2f), f.skin);
        f.Both(Shape::Circle({0.44f, 0.46f}, 0.11f), Named("dark"), false);
    };
    f.over = [&f] {
        f.Plain(f.head & Shape::Box({0, 0.2f}, {2, 0.42f}), Shade(Named("white"), -1));
        f.Plain(f.head & (Shape::Ellipse({-0.36f, 0.08f}, {0.4f, 0.24f}, 24) |
                          Shape::Ellipse({0.36f, 0.08f}, {0.4f, 0.24f}, -24)),
                Named("dark"));
        f.Plain(f.head & Shape::Stroke({{0, 0.6f}, {0, 0}}, 0.1f), Shade(f.skin, -1));
        Muzzle(f, Named("white"), -0.4f);
    };
    f.nose = [&f] { Tip(f, Named("dark"), -0.16f); };
}

void Cow(Face& f) {
    f.skin = f.Tint("cow", f.Pick({"white", "cream", "wood"}));
    f.eyeHeight = 0.22f, f.mouthHeight = -0.6f;
    f.head = Shape::Ellipse({0, 0.16f}, {0.5f, 0.48f}) | Shape::Box({0, -0.2f}, {0.8f, 0.8f}, 0.3f) |
             Shape::Ellipse({0, -0.5f}, {0.54f, 0.36f});
    f.behind = [&f] {
        f.Both(Shape::Ellipse({0.64f, 0.3f}, {0.26f, 0.13f}, 16), Shade(f.skin, -1));
        f.Both(Shape::Stroke({{0.24f, 0.54f}, {0.46f, 0.64f}, {0.48f, 0.86f}}, 0.13f), Named("cream-"));
    };
    f.over = [&f] {
        f.Plain(f.head & Shape::Ellipse({-0.36f, 0.28f}, {0.34f, 0.36f}, 20), f.Tint("patches", "dark"));
        f.Plain(f.head & Shape::Ellipse({0.5f, -0.06f}, {0.16f, 0.26f}, 10), f.Tint("patches", "dark"));
        f.Inked(f.head & Shape::Ellipse({0, -0.52f}, {0.54f, 0.34f}), Named("pink+"));
        f.Both(Shape::Ellipse({0.2f, -0.34f}, {0.055f, 0.075f}, -20), Named("pink--"), false);
    };
}

void Horse(Face& f) {
    f.skin = f.Tint("horse", f.Pick({"wood", "wood-", "cream-", "grey"}));
    f.eyeHeight = 0.32f, f.eyeGap = 0.12f, f.eyeSize = 0.17f, f.mouthHeight = -0.66f, f.mouthWidth = 0.36f;
    f.head = Shape::Box({0, 0.12f}, {0.86f, 1.0f}, 0.36f) | Shape::Box({0, -0.46f}, {0.66f, 0.96f}, 0.3f) |
             Shape::Ellipse({0, -0.68f}, {0.48f, 0.3f});
    f.behind = [&f] {
        f.Both(Shape::Ellipse({0.3f, 0.74f}, {0.1f, 0.24f}, -14), f.skin);
        for (float y : {0.5f, 0.24f, -0.02f, -0.28f}) f.Inked(Shape::Ellipse({-0.54f, y}, {0.24f, 0.15f}, 24), f.hair);
    };
    f.over = [&f] {
        f.Plain(f.head & Shape::Polygon({{-0.1f, 0.5f}, {0.1f, 0.5f}, {0.14f, -0.4f}, {-0.14f, -0.4f}}).Grown(0.03f),
                Named("cream+"));
        f.Plain(f.head & Shape::Ellipse({0, -0.72f}, {0.6f, 0.34f}), Shade(f.skin, 1));
        f.Both(Shape::Ellipse({0.2f, -0.46f}, {0.06f, 0.09f}, -20), Shade(f.skin, -3), false);
        for (float x : {-0.16f, 0.0f, 0.16f}) f.Inked(Shape::Ellipse({x, 0.56f}, {0.1f, 0.22f}, x * 80), f.hair);
    };
}

void Pig(Face& f) {
    f.skin = f.Tint("pig", "pink");
    f.head = Shape::Ellipse({0, -0.08f}, {0.7f, 0.66f});
    f.behind = [&f] {
        f.Both(Shape::Polygon({{0.2f, 0.5f}, {0.6f, 0.3f}, {0.66f, 0.76f}}).Grown(0.04f), Shade(f.skin, -1));
    };
    f.nose = [&f] {
        f.Inked(Shape::Ellipse({0, -0.12f}, {0.25f, 0.18f}), Shade(f.skin, 1));
        f.Both(Shape::Ellipse({0.09f, -0.12f}, {0.045f, 0.08f}), Named("pink---"), false);
    };
}

void Hamster(Face& f) {
    f.skin = f.Tint("hamster", "orange+");
    f.head = Shape::Ellipse({0, 0.04f}, {0.58f, 0.52f}) | Shape::Ellipse({0, -0.32f}, {0.84f, 0.44f});
    f.top = {0, 0.46f};
    f.behind = [&f] {
        f.Both(Shape::Circle({0.46f, 0.46f}, 0.2f), f.skin);
        f.Both(Shape::Circle({0.46f, 0.46f}, 0.11f), Named("pink-"), false);
    };
    f.over = [&f] {  // full cheeks
        f.Plain(f.head & (Shape::Circle({-0.54f, -0.34f}, 0.34f) | Shape::Circle({0.54f, -0.34f}, 0.34f) |
                          Shape::Circle({0, -0.4f}, 0.3f)),
                Named("white"));
    };
    f.nose = [&f] { Tip(f, Named("pink-")); };
    f.front = [&f] {
        for (float x : {-0.13f, 0.13f}) {
            const Shape seed = Shape::Ellipse({x, -0.74f}, {0.09f, 0.18f}, x * 160);
            f.Inked(seed, Named("dark+"));
            f.Plain(Shape::Stroke({{x, -0.64f}, {x, -0.84f}}, 0.025f), Named("cream"));
        }
    };
}

void Bear(Face& f) {
    f.skin = f.Tint("bear", f.Pick({"wood", "wood-", "wood+"}));
    f.head = Shape::Ellipse({0, -0.08f}, {0.66f, 0.58f});
    f.behind = [&f] { f.Both(Shape::Circle({0.48f, 0.4f}, 0.2f), f.skin); };
    f.over = [&f] { Muzzle(f, Shade(f.skin, 2)); };
    f.nose = [&f] { Tip(f, Named("dark")); };
}

// An ape: heavy jaw, low brow, and a face without fur.
void Ape(Face& f) {
    f.skin = f.Tint("ape", "purple");
    f.eyeSize = 0.16f, f.eyeHeight = 0.12f, f.mouthWidth = 0.42f, f.mouthHeight = -0.5f;
    f.head = Shape::Ellipse({0, 0.14f}, {0.52f, 0.5f}) | Shape::Ellipse({0, -0.36f}, {0.74f, 0.46f});
    f.behind = [&f] {
        f.Inked(Shape::Box({0, -1.06f}, {1.9f, 0.7f}, 0.34f), Shade(f.skin, -1));
        f.Both(Shape::Circle({0.6f, 0.12f}, 0.17f), Named("skin-"));
        for (float x : {-0.22f, -0.08f, 0.08f, 0.22f})
            f.Inked(Shape::Polygon({{x - 0.1f, 0.5f}, {x + 0.1f, 0.5f}, {x * 1.6f, 0.86f}}), f.skin);
    };
    f.over = [&f] {
        const Color bare = Color::Lerp(Named("skin-"), f.skin, 0.18f);
        f.Inked((f.head & (Shape::Circle({-0.2f, 0.12f}, 0.25f) | Shape::Circle({0.2f, 0.12f}, 0.25f) |
                           Shape::Ellipse({0, -0.4f}, {0.62f, 0.38f})))
                    .Grown(-0.02f),
                bare);
        f.Plain(Shape::Stroke({{-0.4f, 0.32f}, {0, 0.24f}, {0.4f, 0.32f}}, 0.12f), Shade(f.skin, -1));
    };
    f.nose = [&f] { f.Both(Shape::Ellipse({0.08f, -0.17f}, {0.055f, 0.04f}, 30), Named("red---"), false); };
}

void Beak(Face& f, Color color, float width, float length) {
    f.mouth = [&f, color, width, length] {
        const float gape = 0.06f + 0.26f * f.open;
        f.Inked(
            Shape::Polygon({{-width * 0.8f, -0.18f}, {width * 0.8f, -0.18f}, {0, -0.12f - length - gape}}).Grown(0.03f),
            Named("red---"));
        f.Inked(Shape::Polygon({{-width, -0.08f}, {0, 0.06f}, {width, -0.08f}, {0, -0.08f - length}}).Grown(0.04f),
                {Shade(color, -1), color});
        f.Both(Shape::Ellipse({0.07f, -0.06f}, {0.025f, 0.015f}), f.line, false);
    };
}

void Pigeon(Face& f) {
    f.skin = f.Tint("pigeon", "grey");
    f.eyeHeight = 0.24f, f.eyeGap = 0.08f;
    f.brows = f.shadows = false;
    f.head = Shape::Circle({0, 0.14f}, 0.52f) |
             Shape::Polygon({{-0.34f, 0}, {0.34f, 0}, {0.86f, -1.2f}, {-0.86f, -1.2f}}).Grown(0.06f);
    f.over = [&f] {  // the neck shimmers
        for (auto [y, color] : {std::pair(-0.4f, "green"), {-0.56f, "teal"}, {-0.72f, "purple"}})
            f.Plain(f.head & Shape::Ellipse({0, y}, {0.8f, 0.12f}), Named(color).WithAlpha(0.75f));
    };
    Beak(f, Named("dark+"), 0.14f, 0.24f);
    f.nose = [&f] {
        f.Inked(Shape::Circle({-0.07f, -0.02f}, 0.07f) | Shape::Circle({0.07f, -0.02f}, 0.07f), Named("white"));
    };
}

void Goose(Face& f) {
    f.skin = f.Tint("goose", "white");
    f.eyeHeight = 0.3f, f.eyeSize = 0.15f;
    f.shadows = false;
    f.top = {0, 0.62f}, f.hatWidth = 0.7f;
    f.head = Shape::Ellipse({0, 0.24f}, {0.42f, 0.44f}) | Shape::Box({0, -0.6f}, {0.42f, 1.5f}, 0.2f) |
             Shape::Ellipse({0, -1.14f}, {0.9f, 0.36f});
    f.mouth = [&f] {
        const Color bill = Named("orange");
        f.Inked(Shape::Ellipse({0, -0.2f - 0.16f * f.open}, {0.3f, 0.1f + 0.06f * f.open}), Named("red---"));
        f.Inked(Shape::Ellipse({0, -0.06f}, {0.4f, 0.15f}), {Shade(bill, -1), bill});
        for (int i = -3; i <= 3; ++i) f.Plain(Shape::Box({i * 0.09f, -0.19f}, {0.045f, 0.05f}), Named("white"));
        f.Both(Shape::Ellipse({0.1f, 0}, {0.035f, 0.02f}), f.line, false);
    };
}

void Toad(Face& f) {
    f.skin = f.Tint("toad", f.Pick({"green", "grass", "teal"}));
    f.eyeHeight = 0.4f, f.eyeGap = 0.16f, f.eyeSize = 0.2f, f.mouthWidth = 0.58f, f.mouthHeight = -0.2f;
    f.brows = f.shadows = false;
    f.top = {0, 0.42f}, f.hatWidth = 0.5f;
    f.head = Shape::Ellipse({0, -0.14f}, {0.8f, 0.52f}) | Shape::Circle({-0.36f, 0.38f}, 0.29f) |
             Shape::Circle({0.36f, 0.38f}, 0.29f);
    f.over = [&f] { f.Plain(f.head & Shape::Ellipse({0, -0.62f}, {0.7f, 0.32f}), Shade(f.skin, 2)); };
    f.nose = [&f] { f.Both(Shape::Ellipse({0.07f, 0.1f}, {0.025f, 0.02f}), f.line, false); };
}

void Lizard(Face& f) {
    f.skin = f.Tint("lizard", "grass");
    f.eyeHeight = 0.26f, f.eyeGap = 0.14f, f.mouthWidth = 0.46f, f.mouthHeight = -0.42f;
    f.brows = f.shadows = false;
    f.head = Shape::Ellipse({0, 0.12f}, {0.62f, 0.44f}) | Shape::Ellipse({0, -0.38f}, {0.54f, 0.44f});
    f.behind = [&f] {
        for (int i = -3; i <= 3; ++i) {
            const float a = Pi / 2 + i * 0.34f;
            const Vector2 way{std::cos(a), std::sin(a)}, across{-way.y * 0.13f, way.x * 0.13f};
            f.Inked(Shape::Polygon({way * 0.45f + across, way * 0.45f - across, way * 0.88f}),
                    f.Tint("crest", "orange"));
        }
    };
    f.over = [&f] {
        for (int i = 0; i < 9; ++i) {
            const Vector2 at{-0.5f + (i % 3) * 0.5f + (i / 3 % 2) * 0.12f, 0.42f - (i / 3) * 0.36f};
            f.Plain(f.head & Shape::Ellipse(at, {0.09f, 0.06f}), Shade(f.skin, -1));
        }
    };
    f.nose = [&f] { f.Both(Shape::Ellipse({0.1f, -0.14f}, {0.03f, 0.045f}, -30), f.line, false); };
}

// An axolotl, with feathery gills on both sides.
void Axolotl(Face& f) {
    f.skin = f.Tint("axolotl", "pink+");
    f.eyeHeight = 0.1f, f.eyeGap = 0.2f, f.eyeSize = 0.15f, f.mouthWidth = 0.44f, f.mouthHeight = -0.26f;
    f.brows = f.shadows = false;
    f.head = Shape::Ellipse({0, -0.12f}, {0.66f, 0.48f});
    f.top = {0, 0.32f};
    f.behind = [&f] {
        for (float turn : {-0.2f, 0.35f, 0.9f}) {
            const Vector2 way{std::cos(turn), std::sin(turn)}, across{-way.y, way.x},
                root = Vector2(0, -0.1f) + way * 0.5f;
            for (float t : {0.12f, 0.24f, 0.36f})
                f.Both(Shape::Stroke(
                           {root + way * t - across * 0.11f, root + way * (t + 0.06f), root + way * t + across * 0.11f},
                           0.05f),
                       f.Tint("gills", "red"));
            f.Both(Shape::Stroke({root, root + way * 0.48f}, 0.07f), f.Tint("gills", "red"));
        }
    };
}

void Snail(Face& f) {
    f.skin = f.Tint("snail", "yellow+");
    f.eyeHeight = 0.62f, f.eyeGap = 0.12f, f.eyeSize = 0.17f, f.mouthHeight = -0.34f, f.mouthWidth = 0.36f;
    f.brows = f.shadows = false;
    f.top = {0, 0.2f}, f.hatWidth = 0.94f;
    f.head = Shape::Ellipse({0, -0.28f}, {0.52f, 0.5f});
    f.behind = [&f] {
        const Color shell = f.Tint("shell", "red");
        f.Inked(Shape::Circle({0.32f, 0}, 0.64f), {Shade(shell, -1), shell});
        std::vector<Vector2> turns;
        for (int i = 0; i < 20; ++i)
            turns.push_back(Vector2(0.36f, 0.04f) +
                            Vector2(std::cos(i * 0.6f), std::sin(i * 0.6f)) * (0.54f - i * 0.026f));
        f.Plain(Shape::Stroke(turns, 0.05f), Shade(shell, -2));
        f.Both(Shape::Stroke({{0.16f, -0.1f}, {0.27f, 0.2f}, {0.29f, 0.56f}}, 0.12f), f.skin);
    };
}

void Moth(Face& f) {
    f.skin = f.Tint("moth", "cream-");
    f.eyeHeight = 0.08f, f.eyeSize = 0.24f, f.eyeGap = 0.03f, f.mouthHeight = -0.42f, f.mouthWidth = 0.18f;
    f.brows = f.shadows = false;
    f.head = Shape::Ellipse({0, -0.08f}, {0.52f, 0.54f});
    f.behind = [&f] {
        const Color wing = f.Tint("wings", "wood");
        f.Both(Shape::Ellipse({0.68f, -0.3f}, {0.46f, 0.62f}, -30), {Shade(wing, -1), wing});
        f.Both(Shape::Circle({0.76f, -0.3f}, 0.17f), Named("yellow"));
        f.Both(Shape::Circle({0.76f, -0.3f}, 0.08f), f.line, false);
        for (float t : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f}) {
            const Vector2 at{0.16f + 0.36f * t, 0.46f + 0.36f * t};
            f.Both(Shape::Stroke({at + Vector2(-0.1f, 0.08f), at, at + Vector2(0.12f, -0.06f)}, 0.04f), f.line, false);
        }
        f.Both(Shape::Stroke({{0.14f, 0.4f}, {0.54f, 0.84f}}, 0.045f), f.line, false);
    };
    f.over = [&f] {  // a collar of fluff
        for (int i = -4; i <= 4; ++i)
            f.Inked(Shape::Circle({i * 0.15f, -0.74f + i * i * 0.012f}, 0.16f), Named("cream+"));
    };
}

void Cockroach(Face& f) {
    f.skin = f.Tint("cockroach", "wood-");
    f.eyeHeight = 0.12f, f.eyeGap = 0.08f, f.mouthHeight = -0.4f, f.mouthWidth = 0.24f;
    f.brows = f.shadows = false;
    f.head = Shape::Ellipse({0, -0.1f}, {0.48f, 0.62f});
    f.behind = [&f] {
        const Color shell = Shade(f.skin, -1);
        f.Inked(Shape::Ellipse({0, -0.2f}, {0.78f, 0.84f}), {Shade(shell, -1), shell});
        f.Both(Shape::Stroke({{0.14f, 0.4f}, {0.26f, 0.78f}, {0.6f, 0.9f}, {0.94f, 0.66f}}, 0.04f), f.line, false);
        for (float y : {0.12f, -0.22f, -0.56f})
            f.Both(Shape::Stroke({{0.66f, y}, {0.86f, y + 0.12f}, {0.98f, y - 0.12f}}, 0.06f), f.line, false);
    };
    f.nose = [&f] {
        f.Both(Shape::Stroke({{0.12f, -0.56f}, {0.3f, -0.66f}, {0.14f, -0.82f}}, 0.07f), Shade(f.skin, 1));
    };
}

// A krill: small and clear, with far too many feelers.
void Krill(Face& f) {
    f.skin = f.Tint("krill", "pink");
    f.eyes = 3;
    f.eyeSize = 0.18f, f.eyeHeight = 0.14f, f.mouthHeight = -0.3f, f.mouthWidth = 0.2f;
    f.brows = f.shadows = false;
    f.head = Shape::Ellipse({0, 0.06f}, {0.54f, 0.5f}) | Shape::Box({0, -0.42f}, {0.5f, 0.9f}, 0.24f);
    f.behind = [&f] {
        for (int i = 0; i < 4; ++i)
            f.Both(Shape::Stroke({{0.2f, 0.2f - i * 0.26f}, {0.62f, 0.34f - i * 0.26f}, {0.94f, 0.12f - i * 0.3f}},
                                 0.045f),
                   Named("red"), false);
        f.Both(Shape::Stroke({{0.1f, 0.4f}, {0.2f, 0.8f}, {0.7f, 0.94f}}, 0.04f), Named("red"), false);
    };
    f.over = [&f] {
        for (float y : {-0.5f, -0.64f, -0.78f})
            f.Plain(f.head & Shape::Stroke({{-0.3f, y}, {0, y - 0.07f}, {0.3f, y}}, 0.035f), Named("red"));
    };
}

void Walrus(Face& f) {
    f.skin = f.Tint("walrus", "wood+");
    f.eyeSize = 0.13f, f.eyeGap = 0.08f, f.eyeHeight = 0.26f, f.mouthHeight = -0.5f, f.mouthWidth = 0.24f;
    f.head = Shape::Ellipse({0, 0.14f}, {0.5f, 0.5f}) | Shape::Ellipse({0, -0.54f}, {0.84f, 0.66f});
    f.top = {0, 0.58f}, f.hatWidth = 0.72f;
    f.front = [&f] {
        f.Both(Shape::Polygon({{0.12f, -0.3f}, {0.3f, -0.3f}, {0.22f, -0.96f}}).Grown(0.025f), Named("cream+"));
        f.Both(Shape::Ellipse({0.21f, -0.2f}, {0.27f, 0.2f}, -10), Shade(f.skin, 1));
        for (Vector2 at : {Vector2(0.16f, -0.18f), {0.28f, -0.14f}, {0.24f, -0.27f}, {0.36f, -0.24f}})
            f.Both(Shape::Circle(at, 0.02f), f.line, false);
        f.Inked(Shape::Ellipse({0, -0.06f}, {0.12f, 0.075f}), f.line);
    };
}

// A troll that lives below a bridge: moss, warts and a nose like a root.
void Troll(Face& f) {
    f.skin = f.Tint("troll", "grass-");
    f.eyeSize = 0.14f, f.eyeGap = 0.1f, f.eyeHeight = 0.2f, f.mouthWidth = 0.46f, f.mouthHeight = -0.48f;
    f.head = Shape::Box({0, -0.08f}, {1.06f, 1.24f}, 0.36f) | Shape::Ellipse({0, -0.42f}, {0.66f, 0.4f});
    f.behind = [&f] {
        f.Both(Shape::Polygon({{0.46f, 0.16f}, {0.46f, -0.16f}, {0.98f, 0.22f}}).Grown(0.04f), f.skin);
        for (int i = -4; i <= 4; ++i)
            f.Inked(Shape::Circle({i * 0.14f, 0.56f - i * i * 0.014f}, 0.16f),
                    i % 2 ? Named("green-") : Named("green"));
        f.Inked(Shape::Stroke({{0.1f, 0.7f}, {0.12f, 0.86f}}, 0.06f), Named("cream"));
        f.Inked(Shape::Ellipse({0.12f, 0.88f}, {0.15f, 0.07f}), Named("orange"));
    };
    f.nose = [&f] {
        f.Inked(Shape::Stroke({{0, 0.14f}, {0.03f, -0.1f}, {0.16f, -0.3f}}, 0.21f),
                {Shade(f.skin, -1), Shade(f.skin, 1)});
    };
}

void Skull(Face& f) {
    f.skin = f.Tint("skull", "cream+");
    f.brows = f.shadows = false;
    f.head = Shape::Circle({0, 0.14f}, 0.62f) | Shape::Box({0, -0.36f}, {0.84f, 0.8f}, 0.2f);
    f.nose = [&f] { f.Both(Shape::Ellipse({0.05f, -0.12f}, {0.03f, 0.06f}, 20), f.line, false); };
}

constexpr FaceKind creatures[] = {
    {"person", Person},   {"cat", Cat},         {"dog", Dog},
    {"raccoon", Raccoon}, {"cow", Cow},         {"horse", Horse},
    {"pig", Pig},         {"hamster", Hamster}, {"mouse", Hamster},
    {"bear", Bear},       {"ape", Ape},         {"pigeon", Pigeon},
    {"bird", Pigeon},     {"goose", Goose},     {"toad", Toad},
    {"frog", Toad},       {"lizard", Lizard},   {"axolotl", Axolotl},
    {"snail", Snail},     {"moth", Moth},       {"cockroach", Cockroach},
    {"bug", Cockroach},   {"krill", Krill},     {"walrus", Walrus},
    {"troll", Troll},     {"skull", Skull},     {"ghost", Skull},
};

}  // namespace

std::span<const FaceKind> CreatureFaces() { return creatures; }

}  // namespace game
