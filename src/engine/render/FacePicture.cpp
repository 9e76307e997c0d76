/*
 * Paints cartoon faces from a seed and a few describing words, and hangs such a picture on a
 * monster's model. Constructing a face settles what stays fixed: kind, mood, colours, proportions,
 * head shape. Each draw then restarts the random source and paints layer upon layer, from the
 * background to glasses and crowns. The painting methods share those settings, the random source
 * and a pointer to the picture in progress, so their order decides both what covers what and which
 * random numbers each one gets. DrawFace spreads three draws over eight frames, and
 * BuildPictureMonster crops a picture to a square that fits the model.
 */
#include "engine/render/FacePicture.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <string>

#include "engine/base/RandomSource.h"
#include "engine/base/Transform.h"
#include "engine/render/Palette.h"
#include "engine/render/PictureMaker.h"

namespace engine {

namespace {

using Shape = PictureShape;

// The kind selects skin colours, head shape, ears, nose and markings. A kind without its own case
// in HeadFor gets a person's head, and one without a case in BehindHead or Nose gets nothing
// there.
enum class Kind { Person, Cat, Dog, Cow, Pig, Mouse, Bear, Bird, Lizard, Bug, Fruit, Long, Cube, Robot, Ghost, Horse };
// The mood bends the mouth, sets pupils, lids and brows, and makes sharp teeth more or less
// likely. The mouth's switch names each mood and has no default, so a new mood would keep the flat
// mouth it starts with.
enum class Mood { Angry, Crazy, Sad, Smug, Scared, Happy, Sleepy };

// One row of a lookup table. The words must be lower case, because they are searched for in text
// that has been lowered.
template <class T> struct Word {
    std::string_view word;
    T meaning;
};

// The order matters: the whole table is searched and a later match replaces an earlier one.
// "orange cat" becomes Fruit, since "orange" stands after "cat". A word also matches inside a
// longer one, as "bot" does in "robot".
constexpr Word<Kind> kinds[] = {
    {"cat", Kind::Cat},      {"tiger", Kind::Cat},   {"dog", Kind::Dog},       {"wolf", Kind::Dog},
    {"raccoon", Kind::Dog},  {"racon", Kind::Dog},   {"cow", Kind::Cow},       {"bull", Kind::Cow},
    {"ram", Kind::Cow},      {"pig", Kind::Pig},     {"mouse", Kind::Mouse},   {"hamster", Kind::Mouse},
    {"rat", Kind::Mouse},    {"bear", Kind::Bear},   {"monkey", Kind::Bear},   {"bird", Kind::Bird},
    {"pigeon", Kind::Bird},  {"duck", Kind::Bird},   {"lizard", Kind::Lizard}, {"frog", Kind::Lizard},
    {"dino", Kind::Lizard},  {"bug", Kind::Bug},     {"roach", Kind::Bug},     {"plankton", Kind::Bug},
    {"spider", Kind::Bug},   {"virus", Kind::Bug},   {"apple", Kind::Fruit},   {"orange", Kind::Fruit},
    {"tomato", Kind::Fruit}, {"fruit", Kind::Fruit}, {"banana", Kind::Long},   {"carrot", Kind::Long},
    {"pickle", Kind::Long},  {"cola", Kind::Cube},   {"cube", Kind::Cube},     {"geometry", Kind::Cube},
    {"box", Kind::Cube},     {"robot", Kind::Robot}, {"bot", Kind::Robot},     {"ghost", Kind::Ghost},
    {"skull", Kind::Ghost},  {"horse", Kind::Horse}, {"donkey", Kind::Horse},  {"deer", Kind::Horse},
};
// Searched like the kinds, with the last match winning: "angry sad" comes out as Sad.
constexpr Word<Mood> moods[] = {
    {"angry", Mood::Angry},   {"evil", Mood::Angry},   {"crazy", Mood::Crazy}, {"mad", Mood::Crazy},
    {"sad", Mood::Sad},       {"cry", Mood::Sad},      {"smug", Mood::Smug},   {"sly", Mood::Smug},
    {"scared", Mood::Scared}, {"shock", Mood::Scared}, {"happy", Mood::Happy}, {"love", Mood::Happy},
    {"sleepy", Mood::Sleepy}, {"bored", Mood::Sleepy},
};

// One face, drawn as often as needed. What the constructor settles holds for all frames, while the
// painting methods work only from inside Draw, which gives them their picture.
class Face {
public:
    Face(uint32_t seed, std::string words, int size) : seed(seed), size(size), words(std::move(words)) {
        // The parameter of the same name has just been moved from, so the loop must reach the
        // member through this. The cast to uint8_t keeps bytes above 127 from reaching tolower as
        // negative numbers, for which its behaviour is undefined.
        for (char& letter : this->words) letter = char(std::tolower(uint8_t(letter)));
        Decide();
    }

    // `lids` is how far the eyes are closed, `roar` how far the mouth is open beyond what it is at rest.
    TextureRef Draw(float lids, float roar) {
        PictureMaker picture(size, size, {ground, Shade(ground, 1)});
        // The picture lives on this call's stack, so the pointer is valid only until Draw returns.
        maker = &picture;
        // This holds only while the number of random draws doesn't depend on `lids` or `roar`. A
        // draw made only when the mouth is open would shift those after it, and hair, nose or
        // teeth would jump between frames. The multiplier is 64 bits wide, so the product doesn't
        // wrap at 32 bits.
        random.SetSeed(seed * 7919ull + 17);  // the same details in every frame
        closed = lids;
        open = roar;
        Ground();
        if (kind == Kind::Person) Shoulders();
        // Ears, horns and back hair go down before the head, which then hides their roots. For a
        // person this step also chooses the hair style that FrontHair reads later, so it can't be
        // moved behind it.
        BehindHead();
        // Outlines are made this way throughout: a slightly larger copy in the line colour first,
        // then the shape itself on top, which leaves a rim showing.
        maker->Paint(head.Grown(0.035f), line);
        maker->Paint(head, {Shade(skin, -1), skin});
        // The overlap of the head with a copy of itself moved left and up, then shrunk, gives a
        // lighter patch that keeps clear of the head's edge.
        maker->Paint((head & head.Moved({-0.1f, 0.12f})).Grown(-0.1f), Shade(skin, 1).WithAlpha(0.35f), 0.3f);
        OnHead();
        Mouth();
        Nose();
        // Hair comes before the eyes, so a low fringe can't hide the eyes or brows.
        if (kind == Kind::Person) FrontHair();
        for (int side = 0; side < eyes; ++side) Eye(side);
        InFront();
        return picture.Picture();
    }

private:
    // Finds the word anywhere in the text, also inside other words. The text is lower case by now,
    // so an argument with a capital letter would not match.
    bool Has(std::string_view word) const { return words.find(word) != words.npos; }
    // Takes one random number for each call, so adding or removing a call changes what later draws
    // of the same seed give. The list must not be empty, its names must be known to the palette,
    // and the integer Range must leave out its upper bound, or the index would run past the end.
    Color Pick(std::initializer_list<std::string_view> names) {
        return *PaletteColor(names.begin()[random.Range(0, int(names.size()))]);
    }

    // Settles everything that stays the same between frames, in an order that matters: the kind
    // before the skin, the skin before the ground, and the default proportions before HeadFor,
    // which replaces some of them.
    void Decide() {
        // A different seed from the one in Draw, so the decisions and the painted details run on
        // separate sequences. A new random draw in a painting method leaves colours and
        // proportions as they were.
        random.SetSeed(seed * 2654435761ull + 1);
        kind = Kind::Person;
        for (auto& [word, meaning] : kinds)
            if (Has(word)) kind = meaning;
        // Angry fills two of the six places. Happy and Sleepy are absent, so only a word can bring
        // them. The number is drawn even when a word then overrides it, which keeps the later
        // draws in step.
        mood =
            std::array{Mood::Angry, Mood::Crazy, Mood::Angry, Mood::Smug, Mood::Scared, Mood::Sad}[random.Range(0, 6)];
        for (auto& [word, meaning] : moods)
            if (Has(word)) mood = meaning;

        // The kind proposes a colour, and a colour word below replaces it. Again the last match in
        // the list wins: "blue" beats "red" whatever their order in the text.
        skin = SkinFor(kind);
        for (std::string_view color : {"red", "orange", "yellow", "teal", "blue", "purple", "pink", "green", "grey",
                                       "white", "dark", "wood", "cream"})
            if (Has(color)) skin = *PaletteColor(color);
        hair = Pick({"dark", "wood-", "wood--", "orange", "yellow", "grey", "red-", "purple"});
        // A first choice, drawn again below for as long as it lies closer than 0.3 to the skin.
        // That loop ends only if its shorter list holds a colour far enough from each possible
        // skin, so keep the list varied when changing it.
        ground = Pick({"teal", "purple", "blue", "yellow", "pink", "grass", "red", "navy", "orange", "cream-"});
        // A face must stand out from what is behind it.
        while (Far(ground, skin) < 0.3f) ground = Pick({"navy", "purple", "teal", "yellow", "red-", "cream"});
        // These words come after the check against the skin and are not tested by it. If several
        // match, the last one decides.
        if (Has("fire")) ground = *PaletteColor("red");
        if (Has("water")) ground = *PaletteColor("blue-");
        if (Has("ice")) ground = *PaletteColor("blue++");

        // Width and height are half sizes, used as the radii of a person's head and to place hair
        // and ears. Positions run from about -1 to 1 with y pointing up, so the eyes lie above
        // zero and the mouth below.
        width = random.Range(0.5f, 0.62f);
        height = random.Range(0.62f, 0.72f);
        middle = {0, -0.06f};
        eyeSize = random.Range(0.17f, 0.24f);
        eyeGap = random.Range(0.02f, 0.07f);
        eyeHeight = 0.16f;
        mouthWidth = random.Range(0.26f, 0.4f);
        mouthHeight = -0.4f;
        // The share by which one eye is larger and the other smaller. With 0.3 and an eye size of
        // 0.2, the left eye gets 0.14 and the right one 0.26.
        uneven = mood == Mood::Crazy ? random.Range(0.2f, 0.35f) : random.Range(0.0f, 0.1f);
        browWeight = random.Value();
        irisColor = Pick({"teal", "green", "blue", "wood", "yellow", "red"});
        eyes = 2;
        if (kind == Kind::Bug && random.Chance(0.5f)) eyes = 1;
        // Must follow the defaults above, because HeadFor overwrites eye and mouth positions for
        // some kinds.
        head = HeadFor(kind);
        if (eyes == 1) eyeSize *= 1.5f;
    }

    // The straight distance between two colours over red, green and blue; alpha doesn't count.
    static float Far(Color a, Color b) {
        const Color d = a - b;
        return std::sqrt(d.r * d.r + d.g * d.g + d.b * d.b);
    }

    Color SkinFor(Kind kind) {
        switch (kind) {
            case Kind::Cat: return Pick({"orange", "grey", "cream", "dark+"});
            case Kind::Dog: return Pick({"wood", "grey", "cream-", "wood-"});
            case Kind::Cow: return Pick({"white", "cream", "wood"});
            case Kind::Pig: return *PaletteColor("pink");
            case Kind::Mouse: return Pick({"orange+", "grey+", "cream-", "wood+"});
            case Kind::Bear: return Pick({"wood", "wood-", "wood+"});
            case Kind::Bird: return Pick({"grey", "blue+", "yellow", "grey-"});
            case Kind::Lizard: return Pick({"green", "grass", "teal"});
            case Kind::Bug: return Pick({"wood-", "teal-", "green-", "purple"});
            // The word "orange" makes the face a fruit and also fixes its colour here, without a
            // random draw.
            case Kind::Fruit: return Has("orange") ? *PaletteColor("orange") : Pick({"red", "green+", "red-"});
            case Kind::Long: return Has("pickle") ? *PaletteColor("green") : *PaletteColor("yellow");
            case Kind::Cube: return Pick({"red", "blue", "teal", "yellow", "green", "purple"});
            case Kind::Robot: return Pick({"grey", "grey+", "blue"});
            case Kind::Ghost: return *PaletteColor("white");
            case Kind::Horse: return Pick({"wood", "wood-", "cream-", "grey"});
            case Kind::Person: break;
        }
        // Reached by a person. "skin" is listed twice to give it more weight.
        return Pick({"skin", "skin+", "skin-", "wood", "cream", "skin", "wood+"});
    }

    // Builds the outline as a union of simple shapes. It is more than a lookup: several kinds also
    // move the eyes or the mouth to suit their head, so it has to run once, after the defaults are
    // set.
    Shape HeadFor(Kind kind) {
        const float w = width, h = height;
        switch (kind) {
            case Kind::Cat:
            case Kind::Bear:
            case Kind::Mouse:
                return Shape::Ellipse({0, -0.1f}, {0.68f, 0.58f}) | Shape::Ellipse({0, -0.3f}, {0.66f, 0.4f});
            case Kind::Pig: return Shape::Ellipse({0, -0.08f}, {0.7f, 0.66f});
            case Kind::Dog: return Shape::Ellipse({0, 0}, {0.56f, 0.58f}) | Shape::Ellipse({0, -0.38f}, {0.42f, 0.4f});
            case Kind::Cow:
            case Kind::Horse:
                eyeHeight = 0.24f;
                mouthHeight = -0.56f;
                return Shape::Ellipse({0, 0.16f}, {0.5f, 0.5f}) | Shape::Box({0, -0.2f}, {0.8f, 0.8f}, 0.3f) |
                       Shape::Ellipse({0, -0.46f}, {0.5f, 0.36f});
            case Kind::Bird:
                eyeHeight = 0.22f;
                return Shape::Circle({0, 0.1f}, 0.56f) | Shape::Ellipse({0, -0.62f}, {0.72f, 0.6f});
            case Kind::Lizard:
                // The eyes have to sit on the two bumps, which are centred at 0.34 to each side
                // and 0.36 up. With an eye size between 0.17 and 0.24, this gap puts the eye
                // centres 0.37 to 0.44 from the middle.
                eyeHeight = 0.42f;
                eyeGap = 0.2f;
                mouthWidth = 0.56f;
                mouthHeight = -0.22f;
                return Shape::Ellipse({0, -0.12f}, {0.76f, 0.52f}) | Shape::Circle({-0.34f, 0.36f}, 0.28f) |
                       Shape::Circle({0.34f, 0.36f}, 0.28f);
            case Kind::Fruit: return Shape::Circle({-0.16f, -0.08f}, 0.6f) | Shape::Circle({0.16f, -0.08f}, 0.6f);
            case Kind::Long:
                return Shape::Stroke({{-0.2f, 0.86f}, {0.1f, 0.4f}, {0.14f, -0.2f}, {-0.1f, -0.74f}}, 0.86f);
            case Kind::Cube:
            case Kind::Robot:
                return Shape::Box({0, -0.06f}, {1.3f, 1.26f}, Has("cola") ? 0.3f : 0.1f, random.Range(-4.0f, 4.0f));
            case Kind::Ghost: return Shape::Circle({0, 0.14f}, 0.62f) | Shape::Box({0, -0.36f}, {0.84f, 0.8f}, 0.2f);
            case Kind::Bug: return Shape::Ellipse({0, -0.06f}, {0.52f, 0.7f});
            case Kind::Person: break;
        }
        // Only a person's head varies in shape; the last of the four cases is the return at the
        // end.
        const int jaw = random.Range(0, 4);
        if (jaw == 0) return Shape::Ellipse(middle, {w, h});
        // Ellipses take radii but boxes take full sizes, hence nearly double the numbers. A half
        // width of 0.5 gives a box 0.95 wide, against 1.0 for the ellipse.
        if (jaw == 1) return Shape::Box(middle, {w * 1.9f, h * 1.9f}, 0.3f);
        if (jaw == 2)  // small above, heavy below
            return Shape::Ellipse(middle + Vector2(0, 0.2f), {w * 0.84f, h * 0.74f}) |
                   Shape::Ellipse(middle - Vector2(0, 0.22f), {w * 1.14f, h * 0.72f});
        return Shape::Ellipse(middle + Vector2(0, 0.12f), {w * 1.1f, h * 0.84f}) |  // an egg that stands on its tip
               Shape::Ellipse(middle - Vector2(0, 0.28f), {w * 0.68f, h * 0.66f});
    }

    // Paints one of four backgrounds: rays, dots, stripes or, for the last number, none of these.
    // A pale disc over it lifts the middle in each case.
    void Ground() {
        const Color light = Shade(ground, 1).WithAlpha(0.5f);
        const int style = random.Range(0, 4);
        if (style == 0) {
            // Eight wedges, each as wide as the gap after it: they start every 45 degrees and span
            // 22.5. Their length of 2 reaches past the corners, which lie about 1.41 from the
            // centre.
            for (int i = 0; i < 8; ++i) {
                const float a = i * Pi / 4, b = a + Pi / 8;
                maker->Paint(
                    Shape::Polygon({{0, 0}, {2 * std::cos(a), 2 * std::sin(a)}, {2 * std::cos(b), 2 * std::sin(b)}}),
                    light);
            }
        } else if (style == 1) {
            // Six rows of six dots, from -1 to 1. The limit is slightly above 1 because adding 0.4
            // repeatedly may overshoot by a rounding error and lose the last row.
            for (float y = -1; y <= 1.01f; y += 0.4f)
                for (float x = -1; x <= 1.01f; x += 0.4f) maker->Paint(Shape::Circle({x, y}, 0.07f), light);
        } else if (style == 2) {
            for (float x = -1.2f; x < 1.4f; x += 0.5f) maker->Paint(Shape::Box({x, 0}, {0.22f, 4}, 0, 20), light);
        }
        maker->Paint(Shape::Circle({0, 0}, 0.8f), Shade(ground, 2).WithAlpha(0.6f), 0.9f);
    }

    void Shoulders() {
        const Color shirt = Pick({"navy", "white", "red", "dark", "green", "purple", "yellow"});
        maker->Paint(Shape::Box({0, -1.08f}, {1.5f, 0.64f}, 0.28f).Grown(0.03f), line);
        maker->Paint(Shape::Box({0, -1.08f}, {1.5f, 0.64f}, 0.28f), shirt);
        // The neck comes last so that it covers the shirt; the head, painted later, covers its
        // upper end.
        maker->Paint(Shape::Box({0, -0.74f}, {0.4f, 0.4f}, 0.1f), Shade(skin, -2));
    }

    // Paints a shape given for the right side together with its mirror image. The right half is
    // finished before the left one starts, so where the halves meet the left outline would lie on
    // the right fill; such shapes should be painted without an outline.
    void Both(const Shape& right, PictureFill fill, bool outlined = true) {
        for (const Shape& shape : {right, right.Mirrored()}) {
            if (outlined) maker->Paint(shape.Grown(0.03f), line);
            maker->Paint(shape, fill);
        }
    }

    void BehindHead() {
        switch (kind) {
            case Kind::Cat:
                Both(Shape::Polygon({{0.2f, 0.3f}, {0.62f, 0.1f}, {0.6f, 0.8f}}).Grown(0.03f), skin);
                Both(Shape::Polygon({{0.34f, 0.36f}, {0.54f, 0.26f}, {0.54f, 0.62f}}), *PaletteColor("pink"), false);
                break;
            case Kind::Mouse:
            case Kind::Bear: {
                const float ear = kind == Kind::Mouse ? 0.28f : 0.2f;
                Both(Shape::Circle({0.52f, 0.42f}, ear), skin);
                Both(Shape::Circle({0.52f, 0.42f}, ear * 0.6f), *PaletteColor("pink-"), false);
                break;
            }
            case Kind::Pig:
                Both(Shape::Polygon({{0.2f, 0.5f}, {0.6f, 0.3f}, {0.66f, 0.76f}}).Grown(0.04f), Shade(skin, -1));
                break;
            case Kind::Cow:
            case Kind::Horse:
                Both(Shape::Ellipse({0.62f, 0.36f}, {0.26f, 0.13f}, 24), Shade(skin, -1));
                if (kind == Kind::Cow)
                    Both(Shape::Stroke({{0.24f, 0.56f}, {0.44f, 0.66f}, {0.46f, 0.86f}}, 0.13f),
                         *PaletteColor("cream-"));
                else
                    Both(Shape::Ellipse({0.3f, 0.74f}, {0.1f, 0.22f}, -14), skin);
                break;
            case Kind::Bug:
                Both(Shape::Stroke({{0.14f, 0.5f}, {0.22f, 0.76f}, {0.44f, 0.84f}}, 0.035f), line, false);
                Both(Shape::Circle({0.45f, 0.84f}, 0.06f), skin);
                break;
            case Kind::Dog:
                // "rac" covers both spellings of the raccoon. These two get pointed ears, other
                // dogs get hanging ones.
                if (Has("rac") || Has("wolf"))
                    Both(Shape::Polygon({{0.14f, 0.4f}, {0.5f, 0.2f}, {0.52f, 0.72f}}).Grown(0.05f), Shade(skin, -1));
                else
                    Both(Shape::Stroke({{0.44f, 0.4f}, {0.66f, 0.3f}, {0.7f, -0.1f}}, 0.24f), Shade(skin, -2));
                break;
            case Kind::Robot:
                maker->Paint(Shape::Stroke({{0, 0.5f}, {0, 0.8f}}, 0.05f), line);
                maker->Paint(Shape::Circle({0, 0.82f}, 0.08f), *PaletteColor("red"));
                Both(Shape::Box({0.68f, -0.05f}, {0.2f, 0.36f}, 0.06f), Shade(skin, -1));
                break;
            case Kind::Bird:
                for (float x : {-0.12f, 0.0f, 0.12f})
                    maker->Paint(Shape::Stroke({{0, 0.5f}, {x, 0.76f}, {x * 2.4f, 0.86f}}, 0.07f), Shade(skin, -1));
                break;
            case Kind::Person:
                if (random.Chance(0.8f))
                    Both(Shape::Ellipse({width * 1.04f, eyeHeight - 0.16f}, {0.13f, 0.18f}, -8), Shade(skin, -1));
                // Follows the ears so that long hair falls over them.
                BackHair();
                break;
            default: break;
        }
    }

    // Chooses the hair style and paints the part that belongs behind the head. Style 1 shows only
    // here, style 2 here and in front, 0 and 3 to 5 only in front, and 6 means no hair.
    void BackHair() {
        // Drawn before the words are looked at, so they don't shift later random numbers. The last
        // matching line wins: "bald woman" gets long hair.
        style = random.Range(0, 7);
        if (Has("bald")) style = 6;
        if (Has("granny") || Has("curl")) style = 1;
        if (Has("woman") || Has("girl") || Has("rosa") || Has("long")) style = 2;
        if (style == 1) {
            // Stored in the field, so that the brows and a moustache turn grey too.
            if (Has("granny")) hair = *PaletteColor("grey+");
            // Nine curls around the top of the head. The outer ones lie 4 * 0.36 = 1.44 radians,
            // about 82 degrees, from the crown on either side, so the row ends just above the
            // middle of the face.
            for (int i = -4; i <= 4; ++i) {
                const float a = Pi / 2 + i * 0.36f;
                const Shape curl =
                    Shape::Circle(middle + Vector2(std::cos(a) * width * 1.12f, std::sin(a) * height), 0.2f);
                maker->Paint(curl.Grown(0.03f), line);
                maker->Paint(curl, hair);
            }
        } else if (style == 2) {
            const Shape long_ = Shape::Box({0, -0.16f}, {width * 2.5f, height * 2.3f}, 0.5f);
            maker->Paint(long_.Grown(0.03f), line);
            maker->Paint(long_, {Shade(hair, -1), hair});
        }
    }

    // What is painted onto the skin.
    void OnHead() {
        if (kind == Kind::Cow) {
            // On a skin close to wood the patches turn cream, on others dark.
            const Color patch = *PaletteColor(Far(skin, *PaletteColor("wood")) < 0.1f ? "cream" : "dark");
            maker->Paint(head & Shape::Ellipse({-0.36f, 0.3f}, {0.34f, 0.36f}, 20), patch);
            maker->Paint(head & Shape::Ellipse({0.5f, -0.1f}, {0.16f, 0.3f}, 10), patch);
        } else if (kind == Kind::Dog && (Has("rac") || random.Chance(0.5f))) {
            // This marking, like most others here, is intersected with the head, so that nothing
            // spills over the outline.
            maker->Paint(head & (Shape::Ellipse({-0.3f, eyeHeight}, {0.32f, 0.26f}, 20) |
                                 Shape::Ellipse({0.3f, eyeHeight}, {0.32f, 0.26f}, -20)),
                         Shade(skin, -2));
        } else if (kind == Kind::Cat && random.Chance(0.6f)) {
            for (float x : {-0.14f, 0.0f, 0.14f})
                maker->Paint(head & Shape::Stroke({{x, 0.56f}, {x * 0.9f, 0.36f}}, 0.06f), Shade(skin, -2));
        } else if (kind == Kind::Fruit || kind == Kind::Lizard || kind == Kind::Long) {
            for (int i = 0; i < 7; ++i) {
                const Vector2 at{random.Range(-0.6f, 0.6f), random.Range(-0.6f, 0.6f)};
                maker->Paint(head & Shape::Ellipse(at, Vector2(0.03f, 0.04f) * random.Range(0.7f, 1.6f)),
                             Shade(skin, -1));
            }
        } else if (kind == Kind::Cube) {
            maker->Paint(head.Grown(-0.08f).Outline(0.04f), Shade(skin, 1));
        }
        // Tired and ill: shadows below the eyes.
        if (kind != Kind::Ghost && kind != Kind::Cube && eyes == 2)
            for (int side : {-1, 1})
                maker->Paint(head & Shape::Ellipse({side * (eyeSize + eyeGap), eyeHeight - eyeSize * 0.7f},
                                                   {eyeSize * 1.05f, eyeSize * 0.75f}),
                             Color::Lerp(skin, *PaletteColor("purple"), 0.5f).WithAlpha(0.6f), 0.08f);
        if (mood == Mood::Happy || mood == Mood::Smug || random.Chance(0.3f))
            for (int side : {-1, 1})
                maker->Paint(head & Shape::Ellipse({side * 0.42f, -0.2f}, {0.14f, 0.1f}),
                             Color(0.9f, 0.3f, 0.3f, 0.35f), 0.1f);
        if (kind == Kind::Person && random.Chance(0.35f)) {
            // A scar on one cheek with three short stitches. Each stitch is centred on the scar at
            // the fraction t: for t = 0.5 on the right side the centre is (0.36, -0.21), and the
            // stitch runs from (0.31, -0.23) to (0.41, -0.19).
            const float side = random.Chance(0.5f) ? 1 : -1;
            maker->Paint(Shape::Stroke({{side * 0.3f, -0.08f}, {side * 0.42f, -0.34f}}, 0.025f), Shade(skin, -2));
            for (float t : {0.2f, 0.5f, 0.8f})
                maker->Paint(Shape::Stroke({{side * (0.3f + 0.12f * t) - 0.05f, -0.1f - 0.26f * t},
                                            {side * (0.3f + 0.12f * t) + 0.05f, -0.06f - 0.26f * t}},
                                           0.02f),
                             Shade(skin, -2));
        }
    }

    // Runs after Mouth, so a snout or nose lies over the upper lip. For a bird it paints the beak,
    // which takes the place of the mouth and has to follow `open` itself.
    void Nose() {
        const Color dark = Shade(skin, -2);
        switch (kind) {
            case Kind::Pig: {
                const Shape snout = Shape::Ellipse({0, -0.12f}, {0.25f, 0.18f});
                maker->Paint(snout.Grown(0.025f), line);
                maker->Paint(snout, Shade(skin, 1));
                Both(Shape::Ellipse({0.09f, -0.12f}, {0.045f, 0.08f}), *PaletteColor("pink---"), false);
                break;
            }
            case Kind::Bird: {
                const Color beak = *PaletteColor("orange");
                // Only the lower half moves. Its tip lies at -0.50 at rest and at -0.74 when fully
                // open, while the upper half stays at -0.4 and covers the rest of it.
                const float gape = 0.12f + 0.24f * open;
                const Shape lower = Shape::Polygon({{-0.2f, -0.16f}, {0.2f, -0.16f}, {0, -0.38f - gape}}).Grown(0.03f);
                const Shape upper =
                    Shape::Polygon({{-0.26f, -0.04f}, {0, 0.1f}, {0.26f, -0.04f}, {0, -0.4f}}).Grown(0.04f);
                maker->Paint(lower.Grown(0.03f), line);
                maker->Paint(lower, *PaletteColor("red---"));
                maker->Paint(upper.Grown(0.03f), line);
                maker->Paint(upper, {Shade(beak, -1), beak});
                Both(Shape::Ellipse({0.07f, -0.02f}, {0.025f, 0.015f}), line, false);
                break;
            }
            case Kind::Cow:
            case Kind::Horse: Both(Shape::Ellipse({0.2f, -0.3f}, {0.055f, 0.075f}, -20), dark, false); break;
            case Kind::Cat:
            case Kind::Mouse:
            case Kind::Bear:
            case Kind::Dog: {
                const Shape tip = Shape::Polygon({{-0.07f, -0.08f}, {0.07f, -0.08f}, {0, -0.16f}}).Grown(0.04f);
                maker->Paint(tip, *PaletteColor(kind == Kind::Cat || kind == Kind::Mouse ? "pink-" : "dark"));
                // Whiskers start close together and end further apart, because their height at the
                // root is only 0.3 of that at the tip.
                if (kind == Kind::Cat || kind == Kind::Mouse)
                    for (int side : {-1, 1})
                        for (float turn : {-0.08f, 0.02f, 0.12f})
                            maker->Paint(
                                Shape::Stroke({{side * 0.34f, -0.2f + turn * 0.3f}, {side * 0.86f, -0.2f + turn}},
                                              0.018f),
                                line);
                break;
            }
            case Kind::Person: {
                const int nose = random.Range(0, 3);
                const Color tip = Color::Lerp(skin, *PaletteColor("red"), nose == 0 ? 0.5f : 0.2f);
                if (nose == 0) {
                    maker->Paint(Shape::Circle({0, -0.12f}, 0.12f).Grown(0.02f), dark);
                    maker->Paint(Shape::Circle({0, -0.12f}, 0.12f), {tip, Shade(tip, 1)});
                } else if (nose == 1) {
                    const Shape long_ = Shape::Stroke({{0, 0.06f}, {0.03f, -0.1f}, {0.06f, -0.2f}}, 0.15f);
                    maker->Paint(long_.Grown(0.02f), dark);
                    maker->Paint(long_, {tip, skin});
                } else {
                    Both(Shape::Ellipse({0.05f, -0.14f}, {0.03f, 0.02f}, 20), dark, false);
                }
                break;
            }
            case Kind::Ghost:
                Both(Shape::Ellipse({0.05f, -0.12f}, {0.03f, 0.06f}, 20), *PaletteColor("dark"), false);
                break;
            default: break;
        }
    }

    // Builds the lips from the mood and `open`, then paints the tongue and teeth clipped to the
    // mouth.
    void Mouth() {
        if (kind == Kind::Bird) return;
        // Half the width of the mouth, since the outline below runs from -w to w.
        const float w = mouthWidth * (1 + 0.1f * open);
        float curve = 0, high = 0.1f;
        // A positive curve lifts the corners above the middle, a negative one lets them hang.
        // `high` is how far the lower lip bulges from the curve.
        switch (mood) {
            case Mood::Angry: curve = -0.05f, high = 0.15f; break;
            case Mood::Crazy: curve = 0.16f, high = 0.2f; break;
            case Mood::Sad: curve = -0.12f, high = 0.07f; break;
            case Mood::Smug: curve = 0.12f, high = 0.09f; break;
            case Mood::Scared: curve = -0.03f, high = 0.24f; break;
            case Mood::Happy: curve = 0.18f, high = 0.16f; break;
            case Mood::Sleepy: curve = 0.02f, high = 0.08f; break;
        }
        high += 0.2f * open;
        // The middle's height cancels out, so the mouth sits at mouthHeight and drops by 0.05 when
        // fully open.
        const Vector2 at = middle + Vector2(0, mouthHeight - middle.y - 0.05f * open);
        if (kind == Kind::Cow || kind == Kind::Horse) {
            const Shape muzzle = Shape::Ellipse({0, -0.5f}, {0.46f, 0.3f});
            maker->Paint(muzzle & head, *PaletteColor(kind == Kind::Cow ? "pink+" : "cream-"));
        } else if (kind == Kind::Dog || kind == Kind::Bear || kind == Kind::Cat || kind == Kind::Mouse) {
            maker->Paint(head & (Shape::Ellipse({-0.16f, -0.34f}, {0.26f, 0.22f}) |
                                 Shape::Ellipse({0.16f, -0.34f}, {0.26f, 0.22f})),
                         Color::Lerp(skin, *PaletteColor("white"), 0.6f));
        }
        // A band that bends, closed at its corners by round ends.
        std::vector<Vector2> upper, outline;
        constexpr int steps = 12;
        for (int i = 0; i <= steps; ++i) {
            // t runs from -1 at the left corner to 1 at the right. The max keeps a rounding error
            // from passing a negative number to the square root.
            const float t = 2.0f * i / steps - 1, bulge = std::sqrt(std::max(0.0f, 1 - t * t));
            // On a clear smile the upper lip gets a quarter of the bulge, which leaves it nearly
            // parallel to the curve. Happy at rest (curve 0.18, high 0.16) has its corners at
            // +0.09, the middle of the upper lip at -0.09 + 0.04 = -0.05 and that of the lower lip
            // at -0.25.
            upper.push_back(at + Vector2(t * w, curve * (t * t - 0.5f) + bulge * high * (curve > 0.08f ? 0.25f : 1)));
            outline.push_back(upper.back());
        }
        // Back from right to left, without the two corners: there the bulge is zero and the upper
        // lip has already added the same points. The outline ends up with 13 + 11 = 24 points.
        for (int i = steps - 1; i > 0; --i) {
            const float t = 2.0f * i / steps - 1, bulge = std::sqrt(std::max(0.0f, 1 - t * t));
            outline.push_back(at + Vector2(t * w, curve * (t * t - 0.5f) - bulge * high));
        }
        const Shape mouth = Shape::Polygon(outline).Grown(0.02f);
        maker->Paint(mouth.Grown(0.03f), line);
        maker->Paint(mouth, *PaletteColor("red---"));
        maker->Paint(mouth & Shape::Ellipse(at - Vector2(0, high + 0.02f), {w * 0.6f, high * 0.8f}),
                     *PaletteColor("red+"));

        // Teeth hang from the upper lip and stand on the lower one.
        const int teeth = random.Range(2, 8);
        const bool sharp = mood == Mood::Angry || mood == Mood::Crazy ? random.Chance(0.6f) : random.Chance(0.15f);
        const Color ivory = Color::Lerp(*PaletteColor("white"), *PaletteColor("yellow"), random.Range(0.0f, 0.3f));
        // Drawn from twice as many numbers as there are teeth, so a tooth is missing only when the
        // number falls below the count. With 4 teeth, 0 to 3 leave a gap and 4 to 7 don't.
        const int gap = random.Range(0, teeth * 2);
        for (int i = 0; i < teeth; ++i) {
            if (i == gap) continue;
            // The middle of each tooth's share of the mouth: four teeth stand at -0.75, -0.25,
            // 0.25 and 0.75. A tooth is at most 1.7 * w / teeth wide while the centres lie 1.88 *
            // w / teeth apart, so neighbours don't touch.
            const float t = teeth == 1 ? 0 : (i + 0.5f) / teeth * 2 - 1,
                        wide = 1.7f * w / teeth * random.Range(0.8f, 1.0f);
            const float long_ = high * random.Range(0.7f, 1.05f) + 0.03f;
            // Takes the nearest point of the upper lip, for example index 2 for t = -0.75. The
            // extra 0.03 starts the tooth above the lip, so that clipping to the mouth cuts its
            // top along the curve.
            const Vector2 root = upper[std::clamp(int((t + 1) / 2 * steps + 0.5f), 0, steps)] + Vector2(0, 0.03f);
            const float x = at.x + t * w * 0.94f;
            const Shape tooth =
                sharp ? Shape::Polygon({{x - wide / 2, root.y}, {x + wide / 2, root.y}, {x, root.y - long_ * 1.3f}})
                      : Shape::Box({x, root.y - long_ / 2}, {wide, long_}, 0.03f);
            maker->Paint(mouth & tooth.Grown(0.012f), line);
            maker->Paint(mouth & tooth, ivory);
            // Lower fangs need a mouth that is deep enough. A full roar adds 0.2 to `high`, so
            // they can appear there although the mouth at rest shows none. No random number is
            // drawn in this branch, which keeps the frames alike. Each point stands half a tooth
            // to the right, between the upper ones.
            if (sharp && high > 0.12f) {
                const Shape lower = Shape::Polygon({{x, root.y - high * 2.4f},
                                                    {x + wide, root.y - high * 2.4f},
                                                    {x + wide / 2, root.y - high * 1.3f}});
                maker->Paint(mouth & lower.Grown(0.012f), line);
                maker->Paint(mouth & lower, ivory);
            }
        }
    }

    // Paints one eye from the ball outwards: veins, iris, pupil, glint, then the lid over them and
    // the brow last.
    void Eye(int side) {
        // -1 for the left eye, 1 for the right and 0 for a single eye. Multiplying by it mirrors
        // offsets, and drops them for an eye in the middle.
        const float out = eyes == 1 ? 0 : side == 0 ? -1 : 1;
        const float size = eyeSize * (1 + out * uneven);
        const Vector2 at{out * (eyeSize + eyeGap), eyeHeight + (eyes == 1 ? 0 : out * uneven * 0.1f)};
        const float tall = mood == Mood::Scared ? 1.15f : 1;
        const Shape ball = Shape::Ellipse(at, {size, size * tall});
        maker->Paint(ball.Grown(0.035f), line);
        if (kind == Kind::Ghost) {
            maker->Paint(ball, *PaletteColor("dark"));
        } else {
            maker->Paint(ball, {*PaletteColor("grey+"), *PaletteColor("white")});
            if (mood == Mood::Crazy || mood == Mood::Angry)
                for (int i = 0; i < 5; ++i) {
                    const float a = random.Range(0.0f, 2 * Pi);
                    const Vector2 way{std::cos(a), std::sin(a) * tall};
                    maker->Paint(Shape::Stroke({at + way * size, at + way * size * 0.8f + Vector2(0.02f, 0),
                                                at + way * size * 0.62f},
                                               0.012f),
                                 *PaletteColor("red"));
                }
        }
        float pupil = size * (mood == Mood::Scared || mood == Mood::Crazy ? 0.26f : 0.42f);
        // Other than for Smug and Crazy, both eyes turn a little towards the nose. Crazy adds a
        // random part for each eye, so the two look in different directions.
        Vector2 look = mood == Mood::Crazy
                           ? Vector2(-out * 0.04f + random.Range(-0.05f, 0.05f), random.Range(-0.04f, 0.04f))
                       : mood == Mood::Smug ? Vector2(0.05f, 0)
                       : mood == Mood::Sad  ? Vector2(-out * 0.03f, 0.04f)
                                            : Vector2(-out * 0.045f, -0.02f);
        if (kind == Kind::Ghost) pupil *= 0.5f;
        const Color iris = irisColor;
        maker->Paint(ball & Shape::Circle(at + look, pupil * 1.35f), kind == Kind::Ghost ? *PaletteColor("red") : iris);
        if (kind != Kind::Ghost) {
            if (kind == Kind::Cat || kind == Kind::Lizard)
                maker->Paint(ball & Shape::Ellipse(at + look, {pupil * 0.4f, pupil * 1.2f}), line);
            else
                maker->Paint(ball & Shape::Circle(at + look, pupil * 0.85f), line);
            maker->Paint(Shape::Circle(at + look + Vector2(pupil * 0.4f, pupil * 0.45f), pupil * 0.28f), Color::White);
        }

        // The lid comes down slanted: inwards for anger, outwards for grief.
        float slant = 0, lid = 0;
        switch (mood) {
            case Mood::Angry: slant = 22, lid = 0.3f; break;
            case Mood::Crazy: slant = 10, lid = out > 0 ? 0.0f : 0.15f; break;
            case Mood::Sad: slant = -18, lid = 0.25f; break;
            case Mood::Smug: slant = 4, lid = 0.42f; break;
            case Mood::Sleepy: slant = -4, lid = 0.55f; break;
            default: break;
        }
        // The mood sets how far the lid hangs at rest, and a blink can only close it further. A
        // half-shut Sleepy eye therefore doesn't open when `closed` is 0.
        lid = std::max(lid, closed);
        if (lid > 0) {
            const float turn = eyes == 1 ? 0 : out * slant;
            // The lid's edge passes through this point: at the top of the ball for 0, through its
            // centre for 0.5, at the bottom for 1. Sleepy's 0.55 puts it a tenth of the radius
            // below the centre.
            const Vector2 edge = at + Vector2(0, size * tall * (1 - 2 * lid));
            const float a = turn * DegreesToRadians;
            const Vector2 up{-std::sin(a), std::cos(a)};
            // A box of height 1 moved up by half its height along its own tilted axis, so its
            // lower side lies exactly on the edge. It is taller than the largest eye, which
            // measures about 0.83.
            const Shape cover = Shape::Box(edge + up * 0.5f, {2, 1}, 0, turn);
            maker->Paint(ball & cover, Shade(skin, kind == Kind::Ghost ? 0 : -1));
            maker->Paint(ball & Shape::Box(edge, {2, 0.035f}, 0, turn), line);
        }
        Brow(at, size * tall, eyes == 1 ? 0 : out, slant);
    }

    // `out` is the eye's side as in Eye, where 0 stands for a single eye. That one is treated as a
    // right eye, so its brow spans the whole ball.
    void Brow(Vector2 eye, float size, float out, float slant) {
        if (kind == Kind::Ghost || kind == Kind::Lizard) return;
        const float thick = 0.05f + 0.05f * browWeight, lift = size + 0.07f + (mood == Mood::Scared ? 0.08f : 0);
        // Positive values lower the inner end and raise the outer one. Angry's slant of 22 gives
        // 0.121: the inner end drops by that much and the outer rises by about 0.073. Sad's -18
        // reverses it. Scared and Happy have no slant and get fixed values.
        const float tilt = slant == 0 ? (mood == Mood::Scared ? -0.06f : 0.02f) : slant * 0.0055f;
        const Vector2 inner = eye + Vector2(-(out == 0 ? 1 : out) * size * 0.85f, lift - tilt);
        const Vector2 outer = eye + Vector2((out == 0 ? 1 : out) * size * 1.05f, lift + tilt * 0.6f);
        const Shape brow = Shape::Stroke({inner, (inner + outer) / 2 + Vector2(0, 0.04f), outer}, thick);
        maker->Paint(brow, kind == Kind::Person ? Shade(hair, -1) : line);
    }

    // Unlike the words for kind and mood, these don't replace one another: a face can wear
    // glasses, a moustache, horns and a crown at once.
    void InFront() {
        if (kind == Kind::Fruit) {
            maker->Paint(Shape::Stroke({{0, 0.42f}, {0.04f, 0.62f}, {0.12f, 0.74f}}, 0.06f), *PaletteColor("wood--"));
            const Shape leaf = Shape::Ellipse({0.28f, 0.66f}, {0.2f, 0.09f}, 24);
            maker->Paint(leaf.Grown(0.025f), line);
            maker->Paint(leaf, *PaletteColor("green"));
        }
        // The rims use the common eye size, not the uneven one, so both are equal. With an eye gap
        // below 0.07 they overlap above the nose, which joins them.
        if (Has("munci") || Has("joe") || Has("glasses")) {
            for (int side : {-1, 1})
                maker->Paint(Shape::Circle({side * (eyeSize + eyeGap), eyeHeight}, eyeSize + 0.07f).Outline(0.04f),
                             line);
        }
        // The halves meet at x = 0, so they go without an outline, which would draw a seam down
        // the middle.
        if (Has("tash") || Has("delgado") || Has("mario"))
            Both(Shape::Stroke({{0, -0.22f}, {0.2f, -0.28f}, {0.36f, -0.18f}}, 0.11f), Shade(hair, -1), false);
        if (Has("horn") || Has("devil") || Has("demon"))
            Both(Shape::Polygon({{0.26f, 0.5f}, {0.46f, 0.42f}, {0.56f, 0.86f}}).Grown(0.02f), *PaletteColor("red"));
        if (Has("hat") || Has("king")) {
            const Shape crown = Shape::Polygon({{-0.4f, 0.52f},
                                                {0.4f, 0.52f},
                                                {0.46f, 0.92f},
                                                {0.2f, 0.72f},
                                                {0, 0.96f},
                                                {-0.2f, 0.72f},
                                                {-0.46f, 0.92f}});
            maker->Paint(crown.Grown(0.035f), line);
            maker->Paint(crown, {*PaletteColor("orange"), *PaletteColor("yellow")});
        }
        if (mood == Mood::Sad)
            for (int side : {-1, 1}) {
                // A tear below the eye and slightly outside its centre: a circle with a point on
                // top.
                const Vector2 at{side * (eyeSize + eyeGap + 0.06f), eyeHeight - eyeSize - 0.12f};
                maker->Paint(
                    Shape::Circle(at, 0.055f) | Shape::Polygon({at + Vector2(-0.05f, 0.02f), at + Vector2(0.05f, 0.02f),
                                                                at + Vector2(0, 0.14f)}),
                    *PaletteColor("blue+"));
            }
    }

    // Paints the hair over the forehead in the style that BackHair chose earlier in the same draw.
    // Styles 1 and 6 add nothing here.
    void FrontHair() {
        const float top = middle.y + height * 0.98f;
        if (style == 0 || style == 2) {  // a fringe
            // The head grown a little, cut to a band around its top. The fringe follows whichever
            // head shape was chosen and stands out just beyond it.
            const Shape cap = head.Grown(0.05f) & Shape::Box({0, top - 0.02f}, {2, 0.5f}, 0, style == 0 ? 0 : 8);
            maker->Paint(cap.Grown(0.025f), line);
            maker->Paint(cap, {hair, Shade(hair, 1)});
        } else if (style == 3) {  // three hairs
            for (float x : {-0.16f, 0.0f, 0.16f})
                maker->Paint(Shape::Stroke({{x * 0.4f, top - 0.04f}, {x, top + 0.12f}, {x * 2, top + 0.16f}}, 0.03f),
                             line);
        } else if (style == 4) {  // a crest
            // The outline runs from the left base over five spikes to the right base. Each spike
            // adds its point and the notch after it; the third is the highest at top + 0.2,
            // falling by 0.04 per step to top + 0.12 at the ends.
            std::vector<Vector2> spikes{{-0.3f, top - 0.14f}};
            for (int i = 0; i < 5; ++i) {
                const float x = -0.3f + i * 0.13f;
                spikes.push_back({x + 0.02f, top + 0.2f - std::abs(i - 2) * 0.04f});
                spikes.push_back({x + 0.12f, top - 0.02f});
            }
            spikes.push_back({0.32f, top - 0.14f});
            const Shape crest = Shape::Polygon(spikes);
            maker->Paint(crest.Grown(0.03f), line);
            maker->Paint(crest, {hair, Shade(hair, 1)});
        } else if (style == 5) {  // parted at the side
            const Shape cap = head.Grown(0.06f) & (Shape::Ellipse({-0.5f, top + 0.06f}, {0.5f, 0.36f}, 24) |
                                                   Shape::Ellipse({0.3f, top + 0.08f}, {0.62f, 0.3f}, -12));
            maker->Paint(cap.Grown(0.025f), line);
            maker->Paint(cap, {hair, Shade(hair, 1)});
        }
    }

    uint32_t seed;
    int size;
    std::string words;
    RandomSource random;
    // Set at the start of each Draw and not owned.
    PictureMaker* maker = nullptr;

    // Kind and mood have no value until Decide runs in the constructor, and the same goes for most
    // colours and sizes below.
    Kind kind;
    Mood mood;
    Color skin, hair, ground, line = *PaletteColor("dark-"), irisColor;
    float width, height, eyeSize, eyeGap, eyeHeight, mouthWidth, mouthHeight, uneven, browWeight = 0.5f;
    Vector2 middle;
    // Style 6, no hair, is what the other kinds keep, since only a person's draw sets it.
    int eyes = 2, style = 6;
    float closed = 0, open = 0;
    Shape head = Shape::Circle({}, 0.6f);
};

}  // namespace

// The words are copied because the face keeps them and turns them to lower case.
std::vector<TextureRef> DrawFace(uint32_t seed, std::string_view words, int size) {
    Face face(seed, std::string(words), size);
    // Three pictures are enough: the frames repeat references to them, five at rest, one blinking
    // and two roaring.
    const TextureRef rest = face.Draw(0, 0), blink = face.Draw(1, 0), roar = face.Draw(0, 1);
    return {rest, rest, rest, blink, rest, rest, roar, roar};
}

// Builds the model first, because the renderer goes onto its child named "Picture", which must
// exist by then. The picture must not be null and needs a size above zero, as its sides are
// divided by.
SpriteRenderer& BuildPictureMonster(const TextureRef& picture, GameObject& object, const ModelOptions& options) {
    constexpr float width = 1.36f;  // of the opening in the frame
    BuildModel("picture-monster", object, options);
    const float wide = float(picture->Width()), high = float(picture->Height()), side = std::min(wide, high);
    SpriteRef sprite = MakeSprite(picture);
    // The largest centred square, in fractions of the picture. For 200 by 100 pixels the side is
    // 100, and the part starts at (0.25, 0) with a size of (0.5, 1).
    sprite->part = {(1 - side / wide) / 2, (1 - side / high) / 2, side / wide, side / high};
    // Makes the square as wide as the opening whatever its resolution. A side of 272 pixels at
    // scale 1 gives 200 pixels per unit and so 1.36 units; at scale 2 it gives 100 and 2.72 units.
    sprite->pixelsPerUnit = side / (width * options.scale);
    // Created on the first call and shared by all monsters built here, so a change to it would
    // show on each of them.
    static const MaterialRef paint = std::make_shared<Material>("Picture", Color(1.2f, 1.2f, 1.2f));
    return object.GetTransform().Find("Picture")->gameObject.AddComponent<SpriteRenderer>(
        [&](SpriteRenderer& renderer) {
            renderer.sprite = sprite;
            renderer.materials = {paint};
        });
}

}  // namespace engine
