#include "engine/render/PicturePatterns.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <tuple>

#include "engine/base/RandomSource.h"
#include "engine/render/PictureMaker.h"

namespace engine {

namespace {

// Smooth random heights between 0 and 1 that repeat after `across` hills in x and `up` hills in y.
class Hills {
public:
    Hills(RandomSource& random, int across, int up) : across(across), up(up), heights(size_t(across) * up) {
        for (float& height : heights) height = random.Value();
    }
    // Both go from 0 to 1 across the picture.
    float At(float x, float y) const {
        x = (x - std::floor(x)) * across;
        y = (y - std::floor(y)) * up;
        const int left = int(x), low = int(y);
        const float tx = Smooth(x - left), ty = Smooth(y - low);
        const float below = Height(left, low) * (1 - tx) + Height(left + 1, low) * tx;
        const float above = Height(left, low + 1) * (1 - tx) + Height(left + 1, low + 1) * tx;
        return below * (1 - ty) + above * ty;
    }

private:
    static float Smooth(float t) { return t * t * (3 - 2 * t); }
    float Height(int x, int y) const { return heights[size_t(y % up) * across + x % across]; }

    int across, up;
    std::vector<float> heights;
};

Color Shine(float light) { return {light, light, light}; }

// Multiplies each pixel with a brightness: `light` returns it for a point, whose x and y go from 0 to 1.
template <class F> void Tint(Texture& picture, F light) {
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x)
            picture.SetPixel(
                x, y,
                (picture.GetPixel(x, y) * light((x + 0.5f) / picture.Width(), (y + 0.5f) / picture.Height()))
                    .WithAlpha(1));
}

// Rounded stones in rows, each of its own shade, with a joint between them.
void Stones(PictureMaker& picture, RandomSource& random, int rows, int columns, float shift, float joint, float corner,
            float variety) {
    const float width = 2.0f / columns, height = 2.0f / rows;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const float light = 1 - random.Range(0.0f, variety);
            const Vector2 middle{-1 + (column + 0.5f + (row % 2) * shift) * width, -1 + (row + 0.5f) * height};
            for (float x : {middle.x, middle.x - 2})
                picture.Paint(PictureShape::Box({x, middle.y}, {width - joint, height - joint}, corner),
                              {Shine(light - 0.07f), Shine(light)});
        }
}

// Draws wood: long fibres along the picture's height, which bend round knots.
void Fibres(Texture& picture, RandomSource& random, int boards) {
    const Hills bends(random, 3, 2), fine(random, 48, 3), broad(random, 9, 1);
    std::vector<float> shades, shifts;
    for (int i = 0; i < boards; ++i) {
        shades.push_back(random.Range(0.9f, 1.0f));
        shifts.push_back(random.Value());
    }
    Tint(picture, [&](float x, float y) {
        const int board = std::min(int(x * boards), boards - 1);
        y += shifts[board];
        const float across = x + 0.12f * bends.At(x, y);
        return shades[board] * (0.84f + 0.1f * broad.At(across, y) + 0.06f * fine.At(across, y));
    });
}

}  // namespace

static TextureRef DrawAnew(std::string_view name, uint32_t seed, int size) {
    RandomSource random(seed);
    PictureMaker picture(size, size, Color::White);
    Texture& texture = *picture.Picture();
    if (name == "wood") {
        Fibres(texture, random, 1);
    } else if (name == "planks") {
        constexpr int boards = 4;
        Fibres(texture, random, boards);
        for (int i = 0; i <= boards; ++i)
            picture.Paint(PictureShape::Box({-1 + 2.0f * i / boards, 0}, {0.016f, 4}), Shine(0.55f), 0.03f);
    } else if (name == "bricks") {
        picture = PictureMaker(size, size, Shine(0.66f));
        Stones(picture, random, 8, 4, 0.5f, 0.035f, 0.03f, 0.12f);
    } else if (name == "tiles") {
        picture = PictureMaker(size, size, Shine(0.78f));
        Stones(picture, random, 4, 4, 0, 0.03f, 0.04f, 0.05f);
    } else if (name == "checker") {
        for (int y = 0; y < 2; ++y) picture.Paint(PictureShape::Box({y - 0.5f, y - 0.5f}, {1, 1}), Shine(0.72f));
    } else if (name == "grass") {
        const Hills broad(random, 4, 4), fine(random, 14, 14), blades(random, 90, 40);
        Tint(texture, [&](float x, float y) {
            return 0.84f + 0.08f * broad.At(x, y) + 0.05f * fine.At(x, y) + 0.06f * blades.At(x, y);
        });
    } else if (name == "ripples") {
        // Thin lines of light form a net, as on the ground of shallow water.
        const Hills first(random, 5, 5), second(random, 9, 9);
        Tint(texture, [&](float x, float y) {
            const float depth = std::abs(first.At(x, y) * 0.65f + second.At(x, y) * 0.35f - 0.5f);
            return 0.86f + 0.14f * std::clamp(1 - depth * 14, 0.0f, 1.0f);
        });
    } else if (name == "shingles") {
        picture = PictureMaker(size, size, Shine(0.5f));
        // Drawn from the top down, so that each row lies over the one above it.
        constexpr int rows = 4, columns = 5;
        for (int row = rows; row >= -1; --row)
            for (int column = -1; column <= columns; ++column) {
                const int place = (row + rows) % rows * columns + (column + columns) % columns;
                const float light = 1 - 0.13f * float(place * 7 % 11) / 11;
                const Vector2 middle{-1 + (column + (row % 2 ? 1 : 0.5f)) * 2 / columns, -1 + (row + 0.75f) * 2 / rows};
                picture.Paint(PictureShape::Box(middle, {2.0f / columns - 0.03f, 3.0f / rows}, 0.15f),
                              {Shine(light), Shine(light * 0.66f)});
            }
    } else if (name == "gravel") {
        picture = PictureMaker(size, size, Shine(0.66f));
        for (int i = 0; i < 420; ++i) {
            const Vector2 middle{random.Range(-1.0f, 1.0f), random.Range(-1.0f, 1.0f)};
            const Vector2 radii{random.Range(0.03f, 0.07f), random.Range(0.03f, 0.05f)};
            const float light = random.Range(0.74f, 1.0f), turn = random.Range(0.0f, 180.0f);
            for (float x : {-2.0f, 0.0f, 2.0f})
                for (float y : {-2.0f, 0.0f, 2.0f})
                    picture.Paint(PictureShape::Ellipse(middle + Vector2(x, y), radii, turn),
                                  {Shine(light - 0.12f), Shine(light)});
        }
    } else if (name == "leaves") {
        // The first leaves lie deep and are dark, the last ones catch the light.
        picture = PictureMaker(size, size, Shine(0.5f));
        constexpr int count = 240;
        for (int i = 0; i < count; ++i) {
            const Vector2 middle{random.Range(-1.0f, 1.0f), random.Range(-1.0f, 1.0f)};
            const float length = random.Range(0.1f, 0.15f), turn = random.Range(0.0f, 180.0f);
            const float light = 0.6f + 0.34f * float(i) / count + random.Range(0.0f, 0.08f);
            for (float x : {-2.0f, 0.0f, 2.0f})
                for (float y : {-2.0f, 0.0f, 2.0f}) {
                    const Vector2 place = middle + Vector2(x, y);
                    if (std::max(std::abs(place.x), std::abs(place.y)) > 1 + length) continue;
                    picture.Paint(PictureShape::Ellipse(place, {length, length * 0.55f}, turn),
                                  {Shine(light - 0.2f), Shine(light)});
                }
        }
    } else if (name == "concrete") {
        const Hills broad(random, 3, 3), fine(random, 11, 11), pores(random, 60, 60);
        Tint(texture, [&](float x, float y) {
            return 0.84f + 0.1f * broad.At(x, y) + 0.06f * fine.At(x, y) - (pores.At(x, y) > 0.93f ? 0.12f : 0);
        });
    } else if (name == "ribs") {
        Tint(texture, [&](float x, float) { return 0.86f + 0.14f * std::cos(x * 8 * 2 * Pi); });
    } else if (name == "tread") {
        picture = PictureMaker(size, size, Shine(0.84f));
        for (int x = 0; x <= 8; ++x)
            for (int y = 0; y <= 8; ++y)
                picture.Paint(
                    PictureShape::Ellipse({x / 4.0f - 1, y / 4.0f - 1}, {0.1f, 0.032f}, (x + y) % 2 ? 45 : -45),
                    {Shine(0.96f), Shine(1)});
    } else if (name == "stripes") {
        for (int i = 0; i < 4; ++i) picture.Paint(PictureShape::Box({-0.75f + i * 0.5f, 0}, {0.25f, 2}), Shine(0.78f));
    } else if (name == "hazard") {
        Tint(texture, [&](float x, float y) {
            const float stripe = std::sin((x + y) * 3 * 2 * Pi) * 12;  // steep, but without steps
            return 0.58f + 0.42f * std::clamp(stripe, -1.0f, 1.0f);
        });
    } else {
        return nullptr;
    }
    picture.Picture()->name = name;
    picture.Picture()->repeats = true;
    return picture.Picture();
}

TextureRef DrawPattern(std::string_view name, uint32_t seed, int size) {
    static std::map<std::tuple<std::string, uint32_t, int>, TextureRef> drawn;
    TextureRef& picture = drawn[{std::string(name), seed, size}];
    if (!picture && (picture = DrawAnew(name, seed, size))) picture->Pack();
    return picture;
}

bool IsPattern(std::string_view name) { return DrawPattern(name, 1, 4) != nullptr; }

}  // namespace engine
