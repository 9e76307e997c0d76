/*
 * Turns a line of words and a seed into a painted cartoon face. The constructor splits the text
 * into words with optional colours and mixes some of them into the seed. Draw then resets the
 * random generator through Decide, which picks mood, colours, sizes and the kind of face, and
 * paints from back to front, each step covering what lies below. The steps share the fields that
 * Decide fills, the random sequence, and the maker pointer, which is set just while Draw runs.
 * Moving a step therefore changes what covers what, and may also change the details drawn after
 * it.
 */
#include "catalogue/FacePainter.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>

namespace game {

namespace {

using Mood = FacePainter::Mood;

// Two or three words can mean the same mood. Read uses the table to spot mood words, and Decide
// walks it from top to bottom, so the order is a ranking: with both "happy" and "angry" in the
// text the face is happy, whichever was written first.
constexpr std::pair<std::string_view, Mood> moods[] = {
    {"angry", Mood::Angry},   {"evil", Mood::Angry},   {"crazy", Mood::Crazy},  {"mad", Mood::Crazy},
    {"sad", Mood::Sad},       {"cry", Mood::Sad},      {"smug", Mood::Smug},    {"sly", Mood::Smug},
    {"scared", Mood::Scared}, {"shock", Mood::Scared}, {"happy", Mood::Happy},  {"love", Mood::Happy},
    {"sleepy", Mood::Sleepy}, {"bored", Mood::Sleepy}, {"tired", Mood::Sleepy},
};

// Straight distance between two colours in red, green and blue; alpha is left out. With channels
// from 0 to 1, black and white are about 1.73 apart, which gives a scale for the 0.35 limit in
// Decide.
float Far(Color a, Color b) {
    const Color d = a - b;
    return std::sqrt(d.r * d.r + d.g * d.g + d.b * d.b);
}

// Searches the creatures before the things, so a word found in both lists gives the creature. The
// result is null for words that are no kind of face, which is the normal case for things like
// "horns".
const FaceKind* FindKind(std::string_view word) {
    for (const auto& kinds : {CreatureFaces(), ThingFaces()})
        for (const FaceKind& kind : kinds)
            if (kind.word == word) return &kind;
    return nullptr;
}

}  // namespace

FacePainter::FacePainter(uint32_t seed, std::string_view text, int size) : seed(seed), size(size) { Read(text); }

// Fills words and stirs the seed. A colour waits in the local variable until a word that can own
// it arrives: "red angry horns" stores "angry" without a colour and "horns" with red. A colour
// with no such word after it is dropped.
void FacePainter::Read(std::string_view text) {
    std::optional<Color> color;
    auto take = [&](const std::string& word) {
        if (word.empty()) return;
        // Colour words return before the seed is touched, so painting the same things in other
        // colours keeps the seed. A second colour in a row replaces the first.
        if (const auto named = PaletteColor(word)) {
            color = named;
            return;
        }
        const auto found = std::ranges::find(moods, word, &std::pair<std::string_view, Mood>::first);
        if (found != std::end(moods)) {
            words[word] = {};
            return;  // the colour read before belongs to a later word
        }
        // A repeated word takes the colour of its last mention: in "red horns horns" the second
        // one stores an empty colour, and red is lost. The reset below stops one colour from
        // spreading to the words after it.
        words[word] = color;
        color.reset();
        if (word != "burning" && word != "dripping")  // these words must not change the details of the face
            for (char letter : word) seed = (seed ^ uint8_t(letter)) * 16777619u;
    };
    std::string word;
    for (char letter : text) {
        // The cast to uint8_t matters because the character functions have undefined behaviour for
        // negative values, which a plain char can hold for bytes outside ASCII. Plus and minus
        // count as part of a word since palette names such as "red--" end in them.
        const bool part = std::isalnum(uint8_t(letter)) || letter == '+' || letter == '-' || letter == '#';
        // A capital also starts a new word, so "RedHorns" reads like "red horns". Words that begin
        // with # are exempt, or a colour written with capital hex digits would be cut apart. Runs
        // of separators yield empty words, which take ignores.
        if (!part || (std::isupper(uint8_t(letter)) && !word.empty() && word[0] != '#')) {
            take(word);
            word.clear();
        }
        if (part) word += char(std::tolower(uint8_t(letter)));
    }
    // The last word has no separator behind it, so it must be handed over here.
    take(word);
}

// The fallback name is dereferenced unchecked, so it must be one that the palette knows.
Color FacePainter::Tint(std::string_view word, std::string_view otherwise) const {
    return Tint(word, *PaletteColor(otherwise));
}
// Gives the fallback both when the word is absent and when it was written without a colour. The
// result thus does not tell whether a thing was asked for; the painting steps test that with Has.
Color FacePainter::Tint(std::string_view word, Color otherwise) const {
    const auto found = words.find(word);
    return found == words.end() ? otherwise : found->second.value_or(otherwise);
}
// Uses up one random number per call. Callers pass the result to Tint as an argument, so the
// number is drawn even when the text names a colour, and the later details stay the same. The
// index relies on the integer Range leaving out its upper bound, and the names must be in the
// palette.
Color FacePainter::Pick(std::initializer_list<std::string_view> names) {
    return *PaletteColor(names.begin()[random.Range(0, int(names.size()))]);
}

// Paints a copy grown by 0.03 in the line colour and then the shape itself, which leaves a border
// of that width. Parts that should share one outline must be joined with | before they come here.
void FacePainter::Inked(const Shape& shape, PictureFill fill) {
    maker->Paint(shape.Grown(0.03f), line);
    maker->Paint(shape, fill);
}
// Paints the given shape first and its mirror image second, so where the two meet in the middle
// the mirrored one lies on top, including its border if inked.
void FacePainter::Both(const Shape& right, PictureFill fill, bool inked) {
    for (const Shape& shape : {right, right.Mirrored()}) inked ? Inked(shape, fill) : Plain(shape, fill);
}

// Sets the fields for one drawing in a fixed order: random choices and defaults, then the changes
// made by the kind of face, then the words of the text. Later stages win, so a word like "cyclops"
// overrules the number of eyes that the kind asked for.
void FacePainter::Decide() {
    random.SetSeed(seed * 2654435761ull + 1);  // all frames get the same details
    // Angry stands in the list twice and so comes up one time in three. Happy and Sleepy are
    // missing, so a face gets them through words alone. The number is drawn even if a word sets
    // the mood below, which keeps the next choices in step.
    mood = std::array{Mood::Angry, Mood::Crazy, Mood::Angry, Mood::Smug, Mood::Scared, Mood::Sad}[random.Range(0, 6)];
    for (auto& [word, meaning] : moods)
        if (Has(word)) mood = meaning;
    hair = Tint("hair", Pick({"dark", "wood-", "wood--", "orange", "yellow", "grey", "red-", "purple"}));
    iris = Tint("eyes", Pick({"teal", "green", "blue", "wood", "yellow", "red"}));

    // A text without a kind word gives a person, so that entry must exist: found is used below
    // without a check. If several words name a kind, the last one met while walking through words
    // wins.
    const FaceKind* found = FindKind("person");
    for (auto& [word, color] : words)
        if (const FaceKind* other = FindKind(word)) found = other;
    kind = found->word;
    // Defaults are written again for each drawing because set may change them. A kind then has to
    // state just what differs, and no painting callback survives from an earlier call. The fields
    // head and skin get no default here, so a kind has to supply them. It must assign skin anew
    // each time, since Skin blends that field in place.
    top = {0, 0.56f};
    hatWidth = 0.9f;
    eyes = 2;
    eyeSize = random.Range(0.18f, 0.23f);
    eyeGap = random.Range(0.02f, 0.06f);
    eyeHeight = 0.16f;
    mouthWidth = random.Range(0.28f, 0.38f);
    mouthHeight = -0.4f;
    brows = shadows = true;
    shoulders = false;
    behind = over = nose = mouth = front = {};
    found->set(*this);
    if (Has("cyclops")) eyes = 1;
    // These factors act on the size the kind left behind, and they multiply: an eye of 0.2 with
    // both "bulging" and "beady" becomes 0.2 * 1.25 * 0.6 = 0.15. Shadows, glasses and brows
    // follow, since they are placed from eyeSize.
    if (Has("bulging")) eyeSize *= 1.25f;
    if (Has("beady")) eyeSize *= 0.6f;
    // Comes after the tint for "eyes", so fire beats even a colour written in the text.
    if (Has("burning")) iris = *PaletteColor("yellow");

    // Needs skin, so it has to follow the call of set. The loop below has no exit other than a
    // colour far enough from the skin; when changing its list or adding a skin, make sure at least
    // one entry is 0.35 or more away.
    ground = Pick({"teal", "purple", "blue", "yellow", "pink", "grass", "red", "navy", "orange", "cream-"});
    // The face must stand out from the background.
    while (Far(ground, skin) < 0.35f) ground = Pick({"navy", "purple", "teal", "yellow", "red-", "cream", "dark+"});
    // A ground colour from the text is taken as it is, without the distance test. Fire and water
    // overrule it, and with both words the blue of the water wins because it is assigned last.
    ground = Tint("ground", ground);
    if (Has("burning")) ground = *PaletteColor("red--");
    if (Has("dripping")) ground = *PaletteColor("blue--");
}

// Paints one frame. Both arguments run from 0 to 1: lids closes the eyes, roar opens the mouth.
// The painting steps here never let these two values decide how many random numbers are drawn.
// Keep to that in new steps, or teeth, veins and bubbles will jump between the frames of one face.
TextureRef FacePainter::Draw(float lids, float roar) {
    closed = lids;
    open = roar;
    Decide();
    PictureMaker picture(size, size, {ground, Shade(ground, 1)});
    // Points at a local object, so painting works just between this line and the reset near the
    // end. The callbacks of a kind must not be called outside that span.
    maker = &picture;
    // A kind may leave any of these callbacks empty, so each is tested before it is called. The
    // mouth differs: an empty one means that the standard Mouth is used.
    auto run = [](const Paint& paint) {
        if (paint) paint();
    };
    Ground();
    // Fire is painted twice, tall flames behind the head here and low ones over the finished face
    // further down, so that the head seems to stand in it.
    if (Has("burning")) Flames(1.7f, false);
    if (shoulders) Shoulders();
    run(behind);
    // The outline of the head comes after the parts behind it, so ears or hair painted there are
    // cut off cleanly at its edge.
    Plain(head.Grown(0.035f), line);
    Skin();
    run(over);
    OnFace();
    if (mouth)
        mouth();
    else
        Mouth();
    run(nose);
    // Must follow the mouth and nose: the beard is laid over the face with a hole left for the
    // mouth.
    Whiskers();
    Eyes();
    run(front);
    Glasses();
    Hat();
    Below();
    if (Has("burning")) Flames(0.42f, true);
    if (Has("dripping")) Water();
    maker = nullptr;
    return picture.Picture();
}

void FacePainter::Ground() {
    const Color light = Shade(ground, 1).WithAlpha(0.5f), dark = Shade(ground, -1).WithAlpha(0.6f);
    static constexpr std::string_view styles[] = {"rays", "dots", "stripes", "checks", "rings", "night", "plain"};
    // Draws from the first five styles, so "night" and "plain" appear by request. A style word
    // overrules the draw, the last one in the array if there are several. Fire and water then
    // force style 6, which has no branch below and leaves just the soft glow.
    int style = random.Range(0, 5);
    for (int i = 0; i < int(std::size(styles)); ++i)
        if (Has(styles[i])) style = i;
    if (Has("burning") || Has("dripping")) style = 6;
    if (style == 0) {
        // Eight wedges start 45 degrees apart and are 22.5 degrees wide, so rays and gaps are
        // equal. Their length of 2 carries them past the corners of the picture, about 1.41 from
        // the middle.
        for (int i = 0; i < 8; ++i) {
            const float a = i * Pi / 4, b = a + Pi / 8;
            Plain(Shape::Polygon({{0, 0}, {2 * std::cos(a), 2 * std::sin(a)}, {2 * std::cos(b), 2 * std::sin(b)}}),
                  light);
        }
    } else if (style == 1) {
        // Odd rows shift by 0.2, half the distance between dots, which staggers the pattern.
        for (int row = 0; row < 6; ++row)
            for (int i = 0; i < 7; ++i)
                Plain(Shape::Circle({-1.2f + i * 0.4f + (row % 2) * 0.2f, -1 + row * 0.4f}, 0.07f), light);
    } else if (style == 2) {
        for (float x = -1.2f; x < 1.4f; x += 0.5f) Plain(Shape::Box({x, 0}, {0.22f, 4}, 0, 20), light);
    } else if (style == 3) {
        // Five cells of 0.4 centred from -0.8 to 0.8 fill the picture exactly from -1 to 1.
        // Starting at row % 2 and going in steps of two gives the chequered pattern.
        for (int row = 0; row < 5; ++row)
            for (int i = row % 2; i < 5; i += 2)
                Plain(Shape::Box({-0.8f + i * 0.4f, -0.8f + row * 0.4f}, {0.4f, 0.4f}), dark);
    } else if (style == 4) {
        for (float radius = 0.75f; radius < 1.5f; radius += 0.22f)
            Plain(Shape::Circle({0, 0}, radius).Outline(0.08f), light);
    } else if (style == 5) {
        for (int i = 0; i < 26; ++i)
            Plain(Shape::Circle({random.Range(-1.0f, 1.0f), random.Range(-1.0f, 1.0f)}, random.Range(0.012f, 0.035f)),
                  *PaletteColor("cream"));
        // Leaves early so that the glow below does not wash out the stars.
        return;
    }
    Plain(Shape::Circle({0, 0}, 0.8f), Shade(ground, 2).WithAlpha(0.5f), 0.9f);
}

void FacePainter::Shoulders() {
    const Color cloth = Tint("shirt", Pick({"navy", "white", "red", "dark", "green", "purple", "yellow"}));
    // The box reaches from -0.77 down to -1.43, below the picture, so its lower round corners stay
    // out of sight. Stripes and shirt front are cut with body to keep them inside the cloth.
    const Shape body = Shape::Box({0, -1.1f}, {1.56f, 0.66f}, 0.3f);
    Inked(body, cloth);
    if (Has("striped"))
        for (float y : {-0.84f, -0.97f}) Plain(body & Shape::Box({0, y}, {2, 0.06f}), *PaletteColor("red"));
    if (Has("suit")) {
        Plain(body & Shape::Polygon({{-0.24f, -0.7f}, {0.24f, -0.7f}, {0, -1.1f}}), *PaletteColor("white"));
        // The colour of "suit" goes to the tie. The cloth takes its colour from "shirt".
        Plain(Shape::Polygon({{-0.05f, -0.8f}, {0.05f, -0.8f}, {0.08f, -1.1f}, {-0.08f, -1.1f}}), Tint("suit", "red"));
    }
    // The neck covers the collar and spans -0.92 to -0.56; the head, painted later, hides its
    // upper end.
    if (kind == "person") Plain(Shape::Box({0, -0.74f}, {0.4f, 0.36f}, 0.1f), Shade(skin, -2));
}

// Changes the skin field as well as painting it, so eyelids, warts and scars that shade from skin
// later match a face tinted by fire or water. Calling it twice in one drawing would blend the tint
// twice.
void FacePainter::Skin() {
    const Color hot = *PaletteColor("red-"), wet = *PaletteColor("blue");
    if (Has("burning")) skin = Color::Lerp(skin, hot, 0.28f);
    if (Has("dripping")) skin = Color::Lerp(skin, wet, 0.28f);
    Plain(head, {Shade(skin, -1), skin});
    // The overlap of the head with a copy moved up and to the left leaves out a strip at the lower
    // right. Lightening that overlap makes the light seem to come from the upper left.
    Plain((head & head.Moved({-0.1f, 0.12f})).Grown(-0.1f), Shade(skin, 1).WithAlpha(0.35f), 0.3f);
}

// Draws shadows below the eyes, cheeks, spots and wounds.
void FacePainter::OnFace() {
    const float out = eyeSize + eyeGap;
    // Cuts both marks with the head, so a cheek or shadow near the edge of a narrow head does not
    // spill onto the background.
    auto both = [&](const Shape& shape, Color color, float softness) {
        Plain(head & shape, color, softness);
        Plain(head & shape.Mirrored(), color, softness);
    };
    // The shadows sit under a pair of eyes at the distance out, which does not fit the places of
    // one or three eyes.
    if (shadows && eyes == 2)
        both(Shape::Ellipse({out, eyeHeight - eyeSize * 0.7f}, {eyeSize * 1.05f, eyeSize * 0.75f}),
             Color::Lerp(skin, *PaletteColor("purple"), 0.5f).WithAlpha(0.6f), 0.08f);
    if (mood == Mood::Happy || mood == Mood::Smug || Has("cheeks"))
        both(Shape::Ellipse({0.42f, eyeHeight - 0.36f}, {0.14f, 0.1f}), Tint("cheeks", "red").WithAlpha(0.45f), 0.1f);
    if (Has("freckles"))
        for (Vector2 at : {Vector2(0.3f, -0.12f), {0.4f, -0.07f}, {0.42f, -0.17f}})
            both(Shape::Circle(at, 0.022f), Shade(skin, -3), 0);
    if (Has("warts"))
        for (Vector2 at : {Vector2(0.46f, -0.1f), {-0.4f, 0.46f}, {-0.5f, -0.22f}, {0.2f, 0.48f}, {-0.34f, -0.44f}})
            Inked(Shape::Circle(at, 0.05f), Shade(skin, 1));
    if (Has("cracked"))
        Plain(Shape::Stroke({{0.1f, 0.66f}, {0.2f, 0.46f}, {0.1f, 0.4f}, {0.3f, 0.2f}, {0.24f, 0.12f}, {0.42f, 0}},
                            0.028f, false),
              line);
    if (Has("scar")) {
        Plain(Shape::Stroke({{0.3f, -0.08f}, {0.46f, -0.36f}}, 0.03f), Shade(skin, -3));
        // Short strokes across the scar at three points along it. For t = 0.5 the stroke runs from
        // (0.33, -0.25) to (0.44, -0.19), and its middle lies almost on the middle of the scar at
        // (0.38, -0.22).
        for (float t : {0.2f, 0.5f, 0.8f})
            Plain(Shape::Stroke({{0.25f + 0.16f * t, -0.12f - 0.26f * t}, {0.36f + 0.16f * t, -0.06f - 0.26f * t}},
                                0.022f),
                  Shade(skin, -3));
    }
    if (Has("plaster"))
        for (float turn : {40.0f, -50.0f})
            Inked(Shape::Box({-0.36f, 0.46f}, {0.34f, 0.11f}, 0.05f, turn), *PaletteColor("skin-"));
}

// Builds the mouth from two numbers: curve bends it, positive for a smile, and high is half its
// height. The mood sets both, words replace them, and the opening is added last. The points of
// both lips are kept because teeth and stitches are attached to them.
void FacePainter::Mouth() {
    float curve = 0, high = 0.1f;
    switch (mood) {
        case Mood::Angry: curve = -0.05f, high = 0.15f; break;
        case Mood::Crazy: curve = 0.16f, high = 0.2f; break;
        case Mood::Sad: curve = -0.12f, high = 0.07f; break;
        case Mood::Smug: curve = 0.12f, high = 0.09f; break;
        case Mood::Scared: curve = -0.03f, high = 0.24f; break;
        case Mood::Happy: curve = 0.18f, high = 0.16f; break;
        case Mood::Sleepy: curve = 0.02f, high = 0.08f; break;
    }
    float w = mouthWidth;
    // Later words replace curve and high, but the width factors pile up: "grin" with "jaws" has
    // the bend and height of the jaws, and a width of 1.35 * 1.3 = 1.755 times the normal one.
    if (Has("grin")) curve = 0.22f, high = 0.14f, w *= 1.35f;
    if (Has("jaws")) curve = 0.05f, high = 0.24f, w *= 1.3f;
    if (Has("screaming")) curve = 0, high = 0.3f, w *= 0.8f;
    if (Has("pout")) curve = -0.02f, high = 0.07f, w *= 0.45f;
    if (Has("stitched")) high = 0.02f, curve = 0.14f, w *= 1.45f;
    // Added after the words, so even a stitched mouth opens, from 0.02 to 0.2 at full roar.
    high += 0.18f * open;
    w *= 1 + 0.08f * open;
    const Vector2 at{0, mouthHeight - 0.04f * open};
    // The mouth is a bent band with round ends.
    constexpr int steps = 16;
    std::vector<Vector2> upper, lower;
    for (int i = 0; i <= steps; ++i) {
        // Here t runs from -1 at the left corner to 1 at the right, and bulge follows a half
        // circle that is zero at both corners. The max guards the square root against a value just
        // below zero from rounding.
        const float t = 2.0f * i / steps - 1, bulge = std::sqrt(std::max(0.0f, 1 - t * t));
        const float bend = curve * (t * t - 0.5f);
        // A clear smile keeps a quarter of the upper bulge, which gives it a flat top. For Happy
        // with curve 0.18 and high 0.16, the middle of the upper lip lies 0.05 below the centre of
        // the mouth and the lower lip 0.25 below it, while the corners rise by 0.09.
        upper.push_back(at + Vector2(t * w, bend + bulge * high * (curve > 0.08f ? 0.25f : 1)));
        lower.push_back(at + Vector2(t * w, bend - bulge * high));
    }
    std::vector<Vector2> outline = upper;
    // Goes back along the lower lip from right to left. Its first and last points are skipped
    // because they coincide with the corners of the upper lip. The outline has 17 + 15 = 32
    // points.
    outline.insert(outline.end(), lower.rbegin() + 1, lower.rend() - 1);
    const Shape hole = Shape::Polygon(outline).Grown(0.02f);
    if (Has("lips") || Has("pout")) Inked(hole.Grown(0.06f), Tint(Has("lips") ? "lips" : "pout", "red"));
    Plain(hole.Grown(0.03f), line);
    Plain(hole, *PaletteColor("red---"));
    Plain(hole & Shape::Ellipse(at - Vector2(0, high + 0.02f), {w * 0.6f, high * 0.8f}), *PaletteColor("red+"));

    // Teeth grow down from the upper lip and up from the lower one.
    struct Row {
        int count;
        float length;  // relative to the height of the mouth
        bool sharp;
    };
    const bool fierce = mood == Mood::Angry || mood == Mood::Crazy;
    // Values in braces are evaluated from left to right, so count, length and sharpness are drawn
    // in that order. The chance is drawn for fierce moods alone, so the mood can shift the random
    // details that follow.
    Row above{random.Range(3, 7), random.Range(0.5f, 0.9f), fierce && random.Chance(0.5f)};
    // Sharp upper teeth bring a lower row with one tooth more, so that the points of the two rows
    // fall between each other. Other mouths show no lower teeth by default.
    Row below{above.sharp ? above.count + 1 : 0, 0.5f, true};
    // Half of the possible values lie beyond the last tooth and then nothing is missing. With four
    // teeth the range is 0 to 7, and 4 to 7 leave the row whole. A value of -1 below rules out a
    // gap.
    int gap = random.Range(0, above.count * 2);
    // The tests run in order, and a later match replaces what an earlier one set: "fangs" with
    // "jaws" ends up with six teeth above and five below.
    if (Has("needles")) above = {10, 1.1f, true}, below = {11, 0.8f, true}, gap = -1;
    if (Has("fangs")) above = {2, 1.5f, true}, below = {0, 0, false}, gap = -1;
    if (Has("buck")) above = {2, 1.25f, false}, below = {0, 0, false}, gap = -1;
    if (Has("grin") && !Has("needles")) above = {8, 1.05f, false}, below = {0, 0, false}, gap = Has("gap") ? 3 : -1;
    if (Has("jaws")) above = {6, 0.7f, true}, below = {5, 0.7f, true}, gap = -1;
    if (Has("underbite")) above = {5, 0.35f, false}, below = {4, 1.2f, true}, gap = -1;
    if (Has("toothless") || Has("pout") || Has("stitched")) above.count = below.count = 0;
    if (Has("gap") && !Has("grin")) above = {4, 0.7f, false}, below.count = 0, gap = 1;
    const Color ivory =
        Tint("teeth", Color::Lerp(*PaletteColor("white"), *PaletteColor("yellow"), random.Range(0.0f, 0.25f)));
    auto edgeAt = [&](const std::vector<Vector2>& edge, float t) {
        // Finds the lip point nearest to t: -1 gives index 0, 0 gives 8, and 1 gives 16. The clamp
        // keeps the index inside the array for values outside that range.
        return edge[std::clamp(int((t + 1) / 2 * steps + 0.5f), 0, steps)];
    };
    // Long teeth reach out of the mouth.
    auto row = [&](const Row& teeth, const std::vector<Vector2>& edge, float way) {
        // Paints one row; way is -1 for teeth that hang from the upper lip and 1 for those that
        // stand on the lower one. The value of reach says how much of the width the teeth spread
        // over, less for long lower ones so they stay clear of the corners.
        const float reach = Has("fangs") || Has("buck") ? 0.5f : teeth.length > 1 && way > 0 ? 0.7f : 0.9f;
        // The mouth is 2 * w wide, so normal teeth share most of it. The max avoids a division by
        // zero for an empty row.
        const float thick = (Has("fangs") ? 0.5f : Has("buck") ? 0.66f : 1.85f) * w / std::max(teeth.count, 1);
        for (int i = 0; i < teeth.count; ++i) {
            if (way < 0 && i == gap) continue;
            // Centres the teeth in equal slots. Four teeth give t = -0.75, -0.25, 0.25 and 0.75,
            // and with a reach of 0.9 their centres are 0.45 * w apart.
            const float t = (i + 0.5f) / teeth.count * 2 - 1, spread = Has("buck") ? 0.36f : reach;
            // Moves the root 0.03 behind the edge of the lip, upwards for upper teeth and
            // downwards for lower ones, so no slit shows between tooth and lip.
            const Vector2 root = edgeAt(edge, t * spread) - Vector2(0, way * 0.03f);
            const float x = at.x + t * w * spread, y = root.y;
            // The sign of way gives the direction of growth. The flattened upper lip of a smile
            // leaves a mouth 1.25 * high tall in the middle instead of 2 * high, or 0.625 of it,
            // so upper teeth shrink by about the same share.
            const float length = (2 * high * teeth.length + 0.04f) * way * (curve > 0.08f && way < 0 ? 0.62f : 1);
            const float tip = y + (teeth.sharp ? length * 0.8f : length * 0.7f);
            const Shape tooth = teeth.sharp ? Shape::Polygon({{x - thick / 2, y}, {x + thick / 2, y}, {x, tip}})
                                            : Shape::Box({x, (y + tip) / 2}, {thick * 0.92f, std::abs(tip - y)}, 0.03f);
            // Teeth longer than the mouth are painted whole, over the lips. A grin and needles
            // also have lengths above 1 but remain cut to the hole.
            const bool out = teeth.length > 1 && !Has("grin") && !Has("needles");
            Plain(out ? tooth.Grown(0.022f) : hole & tooth.Grown(0.014f), line);
            Plain(out ? tooth : hole & tooth, ivory);
        }
    };
    row(above, upper, -1);
    row(below, lower, 1);
    // Takes every second lip point, which makes eight stitches that overlap the lips by 0.07 on
    // both sides and avoid the corners.
    if (Has("stitched"))
        for (int i = 1; i < steps; i += 2)
            Plain(Shape::Stroke({upper[i] + Vector2(0, 0.07f), lower[i] - Vector2(0, 0.07f)}, 0.028f), line);
    if (Has("tongue")) {
        // The top of the tongue lies 0.06 above the lowest point of the mouth, so it seems to come
        // from inside, and it hangs 0.3 below that point.
        const Shape tongue = Shape::Box(at + Vector2(0.06f, -high - 0.12f), {0.24f, 0.36f}, 0.12f, 8);
        Inked(tongue, {*PaletteColor("red"), *PaletteColor("red+")});
        Plain(Shape::Stroke({at + Vector2(0.05f, -high), at + Vector2(0.07f, -high - 0.18f)}, 0.02f),
              *PaletteColor("red--"));
    }
}

// Places the eyes and tells each one its side: -1 for left, 1 for right and 0 for the middle. Eye
// and Lid use that value to mirror gaze, lids and brows. A count other than 1 or 3 gives a pair.
void FacePainter::Eyes() {
    const float out = eyeSize + eyeGap;
    if (eyes == 1) {
        Eye({0, eyeHeight}, eyeSize * 1.6f, 0);
    } else if (eyes == 3) {
        Eye({-out * 1.2f, eyeHeight}, eyeSize * 0.85f, -1);
        Eye({out * 1.2f, eyeHeight}, eyeSize * 0.85f, 1);
        Eye({0, eyeHeight + eyeSize * 1.1f}, eyeSize * 0.95f, 0);
    } else {
        // With 0.26 the left eye shrinks to 0.74 of its size and the right one grows to 1.26. The
        // usual 0.04 keeps the pair from looking perfectly even.
        const float uneven = Has("uneven") || (mood == Mood::Crazy && !Has("even")) ? 0.26f : 0.04f;
        for (float side : {-1.0f, 1.0f})
            Eye({side * out, eyeHeight + side * uneven * 0.1f}, eyeSize * (1 + side * uneven), side);
    }
}

// Paints one eye from the outline inwards and ends with Lid. Hollow and beady eyes return earlier,
// so they get neither lashes nor brows and must show a blink in their own way.
void FacePainter::Eye(Vector2 at, float size, float out) {
    const float tall = mood == Mood::Scared ? 1.15f : 1;
    const bool hollow = Has("hollow") || kind == "skull";
    const Shape ball =
        Has("square") ? Shape::Box(at, {size * 1.8f, size * 1.8f}, 0.03f) : Shape::Ellipse(at, {size, size * tall});
    Plain(ball.Grown(0.035f), line);
    if (hollow) {
        const float glow = size * 0.3f;
        Plain(ball, *PaletteColor("dark--"));
        // The glow fades and its core shrinks as the eye closes. At closed = 1 nothing of either
        // is left, which replaces the lid.
        Plain(Shape::Circle(at, glow * 2), iris.WithAlpha(0.5f * (1 - closed)), glow * 2);
        Plain(Shape::Circle(at, glow * (1 - closed)), Shade(iris, 1));
        return;
    }
    if (Has("beady")) {
        Plain(ball, line);
        Plain(Shape::Circle(at + Vector2(size, size) * 0.35f, size * 0.28f), Color::White);
        // A beady eye is too small for a partial lid: as soon as it starts to close, skin covers
        // it entirely.
        if (closed > 0) Plain(ball, Shade(skin, -1));
        return;
    }
    Plain(ball, {*PaletteColor("grey+"), Tint("eyeballs", "white")});
    if (mood == Mood::Crazy || mood == Mood::Angry)
        for (int i = 0; i < 5; ++i) {
            // Each vein starts at the rim and runs inwards to 0.62 of the radius. The angles come
            // from the shared random sequence, so the two eyes differ.
            const float a = random.Range(0.0f, 2 * Pi);
            const Vector2 way{std::cos(a), std::sin(a) * tall};
            Plain(Shape::Stroke({at + way * size, at + way * size * 0.8f + Vector2(0.02f, 0), at + way * size * 0.62f},
                                0.012f),
                  *PaletteColor("red"));
        }
    const float pupil = size * (mood == Mood::Scared || mood == Mood::Crazy ? 0.26f : 0.42f);
    // The factor -out turns both eyes slightly towards the nose: normally the right one looks
    // 0.045 to the left and the left one as much to the right. A smug face has no such factor, so
    // both look the same way.
    Vector2 look = mood == Mood::Crazy
                       ? Vector2(-out * 0.04f + random.Range(-0.05f, 0.05f), random.Range(-0.04f, 0.04f))
                   : mood == Mood::Smug ? Vector2(0.05f, 0)
                   : mood == Mood::Sad  ? Vector2(-out * 0.03f, 0.04f)
                                        : Vector2(-out * 0.045f, -0.02f);
    if (Has("squint")) look = {-out * size * 0.45f, -0.03f};
    if (Has("upwards")) look = {0, size * 0.4f};
    if (Has("spiral")) {
        std::vector<Vector2> turns;
        // The angle grows by 0.75 per point and ends at 15.75, about two and a half turns, while
        // the radius rises from 0 to about 0.86 of the eye.
        for (int i = 0; i < 22; ++i)
            turns.push_back(at + Vector2(std::cos(i * 0.75f), std::sin(i * 0.75f)) * (size * 0.9f * i / 22));
        Plain(ball & Shape::Stroke(turns, 0.035f), iris);
    } else {
        Plain(ball & Shape::Circle(at + look, pupil * 1.35f), iris);
        Plain(ball & (Has("slit")    ? Shape::Ellipse(at + look, {pupil * 0.4f, pupil * 1.3f})
                      : Has("level") ? Shape::Ellipse(at + look, {pupil * 1.3f, pupil * 0.45f})
                                     : Shape::Circle(at + look, pupil * 0.85f)),
              line);
        Plain(Shape::Circle(at + look + Vector2(pupil, pupil) * 0.42f, pupil * 0.28f), Color::White);
    }
    Lid(ball, at, size, tall, out);
}

// Draws the eyelid, with lashes and the brow above. It slants inwards for anger and outwards for grief.
void FacePainter::Lid(const Shape& ball, Vector2 at, float size, float tall, float out) {
    // The value of slant is in degrees, and lid is the covered share of the eye, from 0 for open
    // to 1 for shut. Moods without a case have no lid until the eye blinks.
    float slant = 0, lid = 0;
    switch (mood) {
        case Mood::Angry: slant = 22, lid = 0.3f; break;
        case Mood::Crazy: slant = 10, lid = out > 0 ? 0.0f : 0.15f; break;
        case Mood::Sad: slant = -18, lid = 0.25f; break;
        case Mood::Smug: slant = 4, lid = 0.42f; break;
        case Mood::Sleepy: slant = -4, lid = 0.5f; break;
        default: break;
    }
    // A blink can close the eye further but never opens it: a sleepy eye at 0.5 does not react
    // until closed exceeds that.
    lid = std::max(lid, closed);
    if (lid > 0) {
        // Multiplying by the side mirrors the slant, and a single eye in the middle gets a level
        // lid.
        const float turn = out * slant, a = turn * DegreesToRadians;
        // The edge moves from the top of the eye at lid 0 through its middle at 0.5 to the bottom
        // at 1. The box for the lid is 1 high, so shifting it by 0.5 along up puts its lower
        // border right on this edge.
        const Vector2 edge = at + Vector2(0, size * tall * (1 - 2 * lid)), up{-std::sin(a), std::cos(a)};
        Plain(ball & Shape::Box(edge + up * 0.5f, {2, 1}, 0, turn), Tint("lids", Shade(skin, -1)));
        Plain(ball & Shape::Box(edge, {2, 0.035f}, 0, turn), line);
    }
    if (Has("lashes"))
        for (float turn : {20.0f, 45.0f, 70.0f}) {
            const float a = (out < 0 ? 180 - turn : turn) * DegreesToRadians;
            const Vector2 way{std::cos(a), std::sin(a) * tall};
            Plain(Shape::Stroke({at + way * size, at + way * (size + 0.1f) + Vector2(0, 0.02f)}, 0.035f), line);
        }
    if (!brows || Has("browless")) return;
    const float thick = Has("bushy") ? 0.14f : 0.075f, lift = size + 0.08f + (mood == Mood::Scared ? 0.08f : 0);
    // For anger tilt is 22 * 0.0055 = 0.121, which lowers the inner end of the brow by that amount
    // and raises the outer end by about 0.073. An eye in the middle has side 0 and borrows the
    // right side, since its brow would otherwise have no width.
    const float tilt = slant == 0 ? (mood == Mood::Scared ? -0.06f : 0.02f) : slant * 0.0055f, way = out == 0 ? 1 : out;
    const Vector2 inner = at + Vector2(-way * size * 0.85f, lift - tilt);
    const Vector2 outer = at + Vector2(way * size * 1.05f, lift + tilt * 0.6f);
    const Color color = Tint("brows", kind == "person" ? Shade(hair, -1) : line);
    const Shape brow = Shape::Stroke({inner, (inner + outer) / 2 + Vector2(0, 0.04f), outer}, thick);
    if (Has("bushy")) Plain(brow.Grown(0.025f), line);
    Plain(brow, color);
}

void FacePainter::Whiskers() {
    if (Has("whiskers") || kind == "cat" || kind == "hamster")
        for (float side : {-1.0f, 1.0f})
            for (float turn : {-0.08f, 0.02f, 0.12f})
                Plain(Shape::Stroke({{side * 0.34f, -0.2f + turn * 0.3f}, {side * 0.86f, -0.2f + turn}}, 0.018f), line);
    const Color color = Tint("moustache", Shade(hair, -1)), beard = Tint("beard", hair);
    if (Has("beard")) {
        std::vector<Vector2> edge{{-0.58f, 0}, {-0.5f, -0.3f}};
        // The lower edge zigzags: odd points reach down to -0.94, and even ones stay between -0.72
        // and about -0.81.
        for (int i = 0; i <= 6; ++i)
            edge.push_back({-0.45f + i * 0.15f, i % 2 ? -0.94f : -0.72f - 0.1f * std::sin(i * 0.52f)});
        edge.insert(edge.end(), {{0.5f, -0.3f}, {0.58f, 0}, {0.34f, -0.22f}, {0, -0.2f}, {-0.34f, -0.22f}});
        // The beard is painted after the mouth and would hide it, so this ellipse is cut out. It
        // grows by 0.18 with the opening, just as the mouth does.
        const Shape mouthRoom = Shape::Ellipse({0, mouthHeight}, {mouthWidth * 1.15f, 0.14f + 0.18f * open});
        Inked(Shape::Polygon(edge).Grown(0.03f) - mouthRoom, {Shade(beard, -1), beard});
    }
    const float y = mouthHeight + 0.17f;
    // "Curled" is enough to get a moustache, and it wins if both words are present.
    if (Has("curled"))
        Both(Shape::Stroke({{0, y}, {0.2f, y - 0.05f}, {0.4f, y + 0.03f}, {0.47f, y + 0.15f}, {0.38f, y + 0.18f}},
                           0.065f),
             color);
    else if (Has("moustache"))
        Both(Shape::Stroke({{0, y + 0.01f}, {0.16f, y}, {0.34f, y - 0.14f}}, 0.15f), color);
}

// Puts on whatever is worn over the eyes. The tests are independent, so several can be stacked.
// Most pieces take their place from the same out as Eyes, while shades and binoculars have fixed
// places across the face.
void FacePainter::Glasses() {
    const float out = eyeSize + eyeGap;
    const Color frame = Tint("glasses", line);
    if (Has("glasses")) {
        for (float side : {-1.0f, 1.0f}) {
            const Shape lens = Shape::Circle({side * out, eyeHeight}, eyeSize + 0.055f);
            // Taking 0.75 off the alpha makes the lens thin enough for the eye behind it to show.
            Plain(lens, *PaletteColor("glass++") - Color(0, 0, 0, 0.75f));
            Plain(lens.Outline(0.085f), line);
            // A frame in the line colour would merge with its own outline, so it is lightened by
            // one shade.
            Plain(lens.Outline(0.045f), frame == line ? Shade(frame, 1) : frame);
        }
        Plain(Shape::Stroke({{-0.06f, eyeHeight + 0.06f}, {0.06f, eyeHeight + 0.06f}}, 0.05f), line);
    }
    if (Has("monocle")) {
        const Shape lens = Shape::Circle({out, eyeHeight}, eyeSize + 0.05f);
        Plain(lens.Outline(0.09f), line);
        Plain(lens.Outline(0.05f), *PaletteColor("yellow"));
        Plain(Shape::Stroke({{out + eyeSize, eyeHeight - 0.1f}, {0.62f, -0.3f}, {0.54f, -0.7f}}, 0.025f),
              *PaletteColor("yellow-"));
    }
    if (Has("patch")) {
        Plain(Shape::Stroke({{-0.62f, eyeHeight + 0.3f}, {0.6f, eyeHeight - 0.02f}}, 0.05f), line);
        Plain(Shape::Ellipse({-out, eyeHeight + 0.02f}, {eyeSize + 0.03f, eyeSize}), Tint("patch", line));
    }
    if (Has("shades")) {
        const Shape lens = Shape::Polygon({{0.04f, eyeHeight + 0.14f},
                                           {0.56f, eyeHeight + 0.18f},
                                           {0.46f, eyeHeight - 0.16f},
                                           {0.14f, eyeHeight - 0.14f}});
        Both(lens.Grown(0.03f), {*PaletteColor("dark"), Tint("shades", "purple")});
        Plain(Shape::Stroke({{-0.1f, eyeHeight + 0.12f}, {0.1f, eyeHeight + 0.12f}}, 0.05f), line);
        Both(Shape::Stroke({{0.2f, eyeHeight - 0.04f}, {0.3f, eyeHeight + 0.1f}}, 0.035f), Color(1, 1, 1, 0.6f), false);
    }
    if (Has("goggles")) {
        Plain(Shape::Stroke({{-0.7f, eyeHeight + 0.02f}, {0.7f, eyeHeight + 0.02f}}, 0.14f), *PaletteColor("wood--"));
        for (float side : {-1.0f, 1.0f}) {
            const Shape ring = Shape::Circle({side * out, eyeHeight}, eyeSize + 0.06f).Outline(0.1f);
            Inked(ring, Tint("goggles", "yellow-"));
        }
    }
    if (Has("binoculars")) {
        for (float side : {-1.0f, 1.0f}) {
            // The lenses hide the eyes below, so new ones are painted on them. They shrink to a
            // fifth when closed, the pupil from 0.1 to 0.02.
            Inked(Shape::Circle({side * 0.36f, eyeHeight}, 0.34f), *PaletteColor("dark+"));
            Plain(Shape::Circle({side * 0.36f, eyeHeight}, 0.26f), *PaletteColor("white"));
            Plain(Shape::Circle({side * 0.36f + 0.03f, eyeHeight}, 0.17f * (1 - closed * 0.8f)), iris);
            Plain(Shape::Circle({side * 0.36f + 0.03f, eyeHeight}, 0.1f * (1 - closed * 0.8f)), line);
            Plain(Shape::Circle({side * 0.36f - 0.08f, eyeHeight + 0.12f}, 0.05f), Color::White);
        }
        Inked(Shape::Box({0, eyeHeight}, {0.16f, 0.14f}, 0.03f), *PaletteColor("grey"));
    }
}

void FacePainter::Hat() {
    const float w = hatWidth / 2, x = top.x, y = top.y;
    // Measures sideways in halves of the hat's width but upwards in plain units, so hats widen
    // with the head and keep their height. With the defaults, at(1, 0.32) is (0.45, 0.88). Hats
    // are tested one by one and stack in this order.
    auto at = [&](float across, float up) { return Vector2(x + across * w, y + up); };
    if (Has("horns"))
        Both(Shape::Polygon({{w * 0.5f, y - 0.1f}, {w * 0.95f, y - 0.2f}, {w * 1.2f, y + 0.3f}}).Grown(0.03f),
             {Tint("horns", "red"), Shade(Tint("horns", "red"), 2)});
    if (Has("crown")) {
        Inked(Shape::Polygon({at(-0.9f, -0.06f), at(0.9f, -0.06f), at(1, 0.32f), at(0.5f, 0.14f), at(0, 0.36f),
                              at(-0.5f, 0.14f), at(-1, 0.32f)}),
              {*PaletteColor("orange"), Tint("crown", "yellow")});
        for (float across : {-0.5f, 0.0f, 0.5f}) Plain(Shape::Circle(at(across, 0.03f), 0.04f), *PaletteColor("red"));
    }
    if (Has("bowler")) {
        const Color felt = Tint("bowler", "dark");
        // Cutting the ellipse with a box whose lower border is at the top of the head gives the
        // crown of the hat a flat base. Other domes below are made the same way.
        Inked(Shape::Ellipse(at(0, 0.04f), {w * 0.82f, 0.32f}) & Shape::Box(at(0, 0.2f), {2, 0.4f}),
              {felt, Shade(felt, 1)});
        Plain(Shape::Box(at(0, 0.06f), {w * 1.6f, 0.08f}), *PaletteColor("red"));
        Inked(Shape::Box(at(0, 0), {w * 2.3f, 0.09f}, 0.045f), felt);
    }
    if (Has("cap")) {  // a guard's cap
        const Color cloth = Tint("cap", "navy");
        Inked(Shape::Polygon({at(-0.9f, 0), at(0.9f, 0), at(1.3f, 0.28f), at(0, 0.38f), at(-1.3f, 0.28f)}).Grown(0.02f),
              {Shade(cloth, -1), cloth});
        Inked(Shape::Box(at(0, 0), {w * 1.9f, 0.12f}, 0.03f), *PaletteColor("red"));
        Inked(Shape::Ellipse(at(0, -0.07f), {w * 0.9f, 0.08f}), line);
        Inked(Shape::Circle(at(0, 0.16f), 0.07f), *PaletteColor("yellow"));
    }
    if (Has("beanie")) {
        const Color wool = Tint("beanie", "red");
        const Shape dome = Shape::Ellipse(at(0, -0.06f), {w * 1.02f, 0.38f}) & Shape::Box(at(0, 0.16f), {2, 0.46f});
        // The bobble comes before the dome, which covers its lower part.
        Inked(Shape::Circle(at(0, 0.34f), 0.1f), *PaletteColor("cream"));
        Inked(dome, wool);
        for (float across : {-0.5f, 0.0f, 0.5f})
            Plain(dome & Shape::Stroke({at(across, -0.1f), at(across * 0.6f, 0.32f)}, 0.05f), Shade(wool, -1));
        Inked(Shape::Box(at(0, -0.05f), {w * 2.15f, 0.15f}, 0.07f), Shade(wool, 1));
    }
    if (Has("nightcap")) {
        const Color cloth = Tint("nightcap", "purple");
        // The hanging tail and the cap are joined before inking, so no line runs between them.
        Inked(Shape::Stroke({at(-0.3f, 0.06f), at(0.3f, 0.26f), at(1.1f, 0.24f), at(1.4f, -0.06f)}, 0.2f) |
                  Shape::Ellipse(at(0, 0), {w * 0.95f, 0.26f}),
              {Shade(cloth, -1), cloth});
        Inked(Shape::Circle(at(1.42f, -0.14f), 0.1f), *PaletteColor("cream"));
        Inked(Shape::Box(at(0, -0.08f), {w * 2.1f, 0.15f}, 0.07f), *PaletteColor("cream"));
    }
    if (Has("rotor")) {
        // The blades narrow while the mouth is open or the eyes are closed, so switching between
        // such frames makes the rotor seem to spin. An open mouth takes precedence.
        const float turn = open > 0 ? 0.5f : closed > 0 ? 0.75f : 1;
        Inked(Shape::Ellipse(at(0, -0.1f), {w, 0.3f}) & Shape::Box(at(0, 0.1f), {2, 0.4f}), Tint("rotor", "red"));
        Inked(Shape::Box(at(0, 0.25f), {0.06f, 0.16f}), *PaletteColor("grey"));
        Both(Shape::Ellipse({x + 0.38f * turn, y + 0.33f}, {0.38f * turn, 0.055f}), *PaletteColor("yellow"));
        Inked(Shape::Circle(at(0, 0.33f), 0.06f), *PaletteColor("grey+"));
    }
    if (Has("acorn")) {
        const Color shell = *PaletteColor("wood-");
        const Shape dome =
            Shape::Ellipse(at(0, -0.08f), {w * 1.18f, 0.38f}) & Shape::Box(at(0, 0.1f), {2, 0.42f}, 0.06f);
        Inked(Shape::Stroke({at(0, 0.24f), at(0.1f, 0.42f)}, 0.09f), Shade(shell, -1));
        Inked(dome, shell);
        for (int i = -5; i <= 5; ++i)
            for (float way : {-0.3f, 0.3f})
                Plain(dome & Shape::Stroke({at(i * 0.28f, -0.12f), at(i * 0.28f + way * 2, 0.34f)}, 0.018f),
                      Shade(shell, -2));
    }
    if (Has("peel")) {
        const Color peel = *PaletteColor("yellow");
        for (float side : {-1.0f, 1.0f})
            Inked(Shape::Stroke(
                      {at(0, 0.18f), at(side * 0.7f, 0.12f), at(side * 1.2f, -0.1f), at(side * 1.35f, -0.42f)}, 0.19f),
                  {Shade(peel, -1), peel});
        Inked(Shape::Stroke({at(0, 0.18f), at(0.12f, 0), at(0.02f, -0.2f)}, 0.22f), peel);
        Inked(Shape::Stroke({at(0, 0.2f), at(-0.06f, 0.36f)}, 0.11f), *PaletteColor("wood-"));
    }
    if (Has("curlers"))
        for (float across : {-0.9f, -0.3f, 0.3f, 0.9f}) {
            // The square of across lowers the outer rolls and the turn tilts them, following the
            // curve of the head: at 0.9 a roll sits about 0.13 lower than the middle would and
            // leans by 21.6 degrees.
            const Shape roll =
                Shape::Box(at(across, 0.1f - across * across * 0.16f), {0.23f, 0.2f}, 0.09f, -across * 24);
            Inked(roll, Tint("curlers", "pink"));
            Plain(roll & Shape::Box(at(across, 0.1f - across * across * 0.16f), {0.05f, 0.4f}, 0, -across * 24),
                  *PaletteColor("pink--"));
        }
    if (Has("wreath"))
        for (int i = -3; i <= 3; ++i) {
            const Vector2 middle = at(i * 0.34f, 0.04f - i * i * 0.022f);
            Inked(Shape::Ellipse(middle + Vector2(0.08f, 0.02f), {0.12f, 0.06f}, 30), *PaletteColor("green"));
            // Leaves grow at all seven places, flowers just at -2, 0 and 2. The test also holds
            // for negative odd numbers, whose remainder is -1. Five petals at steps of 1.26 make a
            // full circle.
            if (i % 2) continue;
            for (int k = 0; k < 5; ++k)
                Plain(Shape::Circle(middle + Vector2(std::cos(k * 1.26f), std::sin(k * 1.26f)) * 0.075f, 0.06f),
                      Tint("wreath", "red"));
            Plain(Shape::Circle(middle, 0.045f), *PaletteColor("yellow"));
        }
    if (Has("dish")) {  // a dish aerial
        Inked(Shape::Box(at(0, 0.05f), {0.08f, 0.24f}), *PaletteColor("grey-"));
        const Shape bowl = Shape::Ellipse(at(0, 0.24f), {0.46f, 0.2f}, 14);
        Inked(bowl, *PaletteColor("grey+"));
        Plain(bowl.Grown(-0.05f), *PaletteColor("grey"));
        Plain(Shape::Stroke({at(0, 0.22f), at(0.16f, 0.4f)}, 0.035f), line);
        Inked(Shape::Circle(at(0.16f, 0.4f), 0.05f), *PaletteColor("red"));
    }
    if (Has("headband")) {
        Inked(head & Shape::Box(at(0, -0.13f), {2, 0.14f}), Tint("headband", "red"));
        Inked(Shape::Polygon({at(-0.84f, -0.12f), at(-1.5f, 0.1f), at(-1.4f, -0.22f)}), Tint("headband", "red"));
    }
}

// Draws things below the face, or that come out of the mouth.
void FacePainter::Below() {
    if (Has("straw")) {
        const Shape straw =
            Shape::Stroke({{0.1f, mouthHeight}, {0.4f, mouthHeight + 0.12f}, {0.58f, -0.8f}}, 0.09f, false);
        Inked(straw, *PaletteColor("white"));
        // The stripes follow the lower leg of the straw and are cut to its width. The glass is
        // painted afterwards and hides the end of the straw.
        for (float t : {0.1f, 0.35f, 0.6f, 0.85f})
            Plain(straw & Shape::Box({0.4f + t * 0.18f, mouthHeight + 0.1f - t * 0.6f}, {0.4f, 0.05f}, 0, 30),
                  *PaletteColor("green"));
        const Shape glass = Shape::Polygon({{0.34f, -0.6f}, {0.86f, -0.6f}, {0.8f, -1.1f}, {0.4f, -1.1f}});
        Inked(glass, Tint("straw", "grass"));
        Plain(Shape::Box({0.6f, -0.62f}, {0.5f, 0.06f}, 0.03f), *PaletteColor("cream"));
    }
    if (Has("bubbles"))
        for (int i = 0; i < 14; ++i) {
            const Vector2 at{random.Range(-0.95f, 0.95f), random.Range(-0.9f, 0.9f)};
            // Keeps the middle free for the face, so of the 14 tries fewer than half are likely to
            // be painted.
            if (std::abs(at.x) < 0.55f) continue;
            const Shape bubble = Shape::Circle(at, random.Range(0.04f, 0.1f));
            Plain(bubble, Tint("bubbles", "white").WithAlpha(0.35f));
            Plain(bubble.Outline(0.022f), Tint("bubbles", "white"));
        }
    if (Has("scarf")) {
        const Color wool = Tint("scarf", "red");
        Inked(Shape::Box({0.34f, -0.88f}, {0.24f, 0.5f}, 0.05f, 8), Shade(wool, -1));
        Inked(Shape::Stroke({{-0.56f, -0.66f}, {0, -0.8f}, {0.56f, -0.66f}}, 0.2f), wool);
        for (float x : {-0.4f, -0.13f, 0.13f, 0.4f})
            Plain(Shape::Stroke({{x - 0.03f, -0.68f - 0.04f}, {x + 0.03f, -0.84f}}, 0.05f), *PaletteColor("cream"));
    }
    if (Has("bowtie")) {
        const Color silk = Tint("bowtie", "red");
        Both(Shape::Polygon({{0, -0.82f}, {0.34f, -0.7f}, {0.34f, -0.96f}}).Grown(0.02f), silk);
        Inked(Shape::Circle({0, -0.82f}, 0.08f), Shade(silk, 1));
    }
    if (Has("toast")) {
        const Shape slice = Shape::Box({0, -0.5f}, {1.5f, 0.9f}, 0.2f) - Shape::Ellipse({0, -0.24f}, {0.5f, 0.42f});
        Inked(slice, *PaletteColor("wood"));
        // The bite in the crumb is larger than the one in the slice, which leaves a rim of crust
        // around the hole for the mouth.
        Plain((Shape::Box({0, -0.5f}, {1.32f, 0.72f}, 0.14f) - Shape::Ellipse({0, -0.24f}, {0.56f, 0.48f})),
              *PaletteColor("cream"));
    }
    if (Has("fan")) {  // a paper fan
        for (int i = 0; i < 6; ++i) {
            // Six blades of 22 degrees open from 100 down to -32. The end of each is the start of
            // the next, so no gaps appear.
            const float a = (100 - i * 22) * DegreesToRadians, b = a - 22 * DegreesToRadians;
            const Vector2 root{0.3f, -1.05f};
            Inked(Shape::Polygon({root, root + Vector2(std::cos(a), std::sin(a)) * 0.74f,
                                  root + Vector2(std::cos(b), std::sin(b)) * 0.74f}),
                  i % 2 ? *PaletteColor("cream") : Tint("fan", "red"));
        }
    }
}

// Paints three layers of the same flames, the largest and darkest first and smaller, brighter ones
// over it. Shapes come from sines of the index instead of random numbers, and open and closed
// shift them, so the fire flickers from frame to frame.
void FacePainter::Flames(float height, bool inFront) {
    const int count = inFront ? 7 : 5;
    for (auto [part, color] : {std::pair(1.0f, "orange-"), {0.72f, "orange"}, {0.42f, "yellow"}}) {
        for (int i = 0; i < count; ++i) {
            const float wide = 2.4f / count, x = -1.05f + wide * (i + 0.3f);
            // The factor lies between 0.44 and 1. Flames of height 1.7 in the largest layer are
            // thus about 0.75 to 1.7 tall, with tips between -0.25 and 0.7.
            const float tall = height * part * (0.72f + 0.28f * std::sin(i * 2.4f + open * 2 + closed));
            const float sway = 0.07f * std::sin(i * 1.7f + open * 3 + closed * 2),
                        half = wide * 0.56f * (0.5f + part / 2);
            Plain(Shape::Polygon({{x - half, -1.1f},
                                  {x - half * 1.05f, -1 + tall * 0.3f},
                                  {x - half * 0.35f, -1 + tall * 0.62f},
                                  {x + sway, -1 + tall},
                                  {x + half * 0.5f, -1 + tall * 0.55f},
                                  {x + half, -1 + tall * 0.26f},
                                  {x + half, -1.1f}})
                      .Grown(0.02f),
                  *PaletteColor(color));
        }
    }
    if (inFront)
        for (int i = 0; i < 10; ++i)
            Plain(
                Shape::Circle({random.Range(-0.95f, 0.95f), random.Range(-0.4f, 0.95f)}, random.Range(0.015f, 0.035f)),
                *PaletteColor("yellow"));
}

void FacePainter::Water() {
    const Color water = *PaletteColor("blue+");
    for (int i = 0; i < 6; ++i) {  // water that runs down from the frame
        // Drips further than 0.5 from the middle are nearly three times as long as the two in the
        // middle, which keeps the face mostly free.
        const float x = -0.88f + i * 0.35f,
                    length = random.Range(0.14f, 0.4f) * (std::abs(x) > 0.5f ? 1.7f : 0.6f) + 0.06f * open;
        const Shape drip =
            Shape::Stroke({{x, 1.1f}, {x, 0.95f - length}}, 0.12f) | Shape::Circle({x, 0.93f - length}, 0.085f);
        Inked(drip, water);
        Plain(Shape::Circle({x - 0.025f, 0.95f - length}, 0.025f), Color::White);
    }
    for (Vector2 at : {Vector2(-0.42f, -0.22f), {0.5f, 0.02f}, {0.3f, 0.5f}, {0.2f, -0.62f}, {-0.56f, 0.3f}}) {
        const Shape drop =
            Shape::Circle(at, 0.05f) |
            Shape::Polygon({at + Vector2(-0.045f, 0.02f), at + Vector2(0.045f, 0.02f), at + Vector2(0, 0.13f)});
        Inked(drop, water);
    }
    // The first two points are the lower corners, right before left, so that the surface, which
    // runs from left to right, closes the polygon without crossing. The white foam skips these two
    // and follows the surface alone. The opening of the mouth shifts the waves.
    std::vector<Vector2> wave{{1.2f, -1.2f}, {-1.2f, -1.2f}};
    for (int i = 0; i <= 24; ++i) wave.push_back({-1.2f + i * 0.1f, -0.74f + 0.05f * std::sin(i * 1.05f + open * 2)});
    Plain(Shape::Polygon(wave), Shade(water, -1).WithAlpha(0.75f));
    Plain(Shape::Stroke(std::vector<Vector2>(wave.begin() + 2, wave.end()), 0.04f), *PaletteColor("white"));
}

}  // namespace game
