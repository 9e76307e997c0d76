#pragma once

#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/RandomSource.h"
#include "engine/render/Palette.h"
#include "engine/render/PictureMaker.h"

namespace game {

// Draws the portraits of picture monsters from a description in words. Details that the words leave open are derived
// from the words and the seed. The functions of FaceKind set the fields in the middle part; eyes, mouth, hats and the
// rest are placed by them.
class FacePainter {
public:
    using Shape = PictureShape;
    using Paint = std::function<void()>;
    enum class Mood { Angry, Crazy, Sad, Smug, Scared, Happy, Sleepy };

    FacePainter(uint32_t seed, std::string_view text, int size);

    // `lids`: how far the eyes are closed; `roar`: how far the mouth is open beyond its shape at rest.
    TextureRef Draw(float lids, float roar);

    bool Has(std::string_view word) const { return words.contains(word); }
    // Returns the colour in front of a word ("red hat"), or the other one if there is none.
    Color Tint(std::string_view word, std::string_view otherwise) const;
    Color Tint(std::string_view word, Color otherwise) const;
    Color Pick(std::initializer_list<std::string_view> names);

    // Draw a shape: Inked with a dark outline, Plain without one, Both also mirrored on the left.
    void Inked(const Shape& shape, PictureFill fill);
    void Plain(const Shape& shape, PictureFill fill, float softness = 0) { maker->Paint(shape, fill, softness); }
    void Both(const Shape& right, PictureFill fill, bool inked = true);

    // Values of the current head.
    std::string_view kind;  // the word for the kind of head; "person" if there is none
    Mood mood = Mood::Angry;
    Color skin, hair, ground, iris;
    const Color line = *PaletteColor("dark-");
    Shape head = Shape::Circle({}, 0.6f);
    Vector2 top{0, 0.56f};  // place of a hat
    float hatWidth = 0.9f;
    int eyes = 2;
    float eyeSize = 0.2f, eyeGap = 0.04f, eyeHeight = 0.16f;
    float mouthWidth = 0.32f, mouthHeight = -0.4f;
    float open = 0;  // how far the mouth is open now, from 0 at rest
    bool brows = true, shadows = true, shoulders = false;
    // Functions that draw parts of the head. `mouth` replaces the usual mouth. All of them may be empty.
    Paint behind, over, nose, mouth, front;
    RandomSource random;

private:
    void Read(std::string_view text);
    void Decide();
    void Ground();
    void Shoulders();
    void Skin();
    void Mouth();
    void Eyes();
    void Eye(Vector2 at, float size, float out);
    void Lid(const Shape& ball, Vector2 at, float size, float tall, float out);
    void Whiskers();
    void OnFace();
    void Glasses();
    void Hat();
    void Below();
    void Flames(float height, bool inFront);
    void Water();

    uint32_t seed;
    int size;
    std::map<std::string, std::optional<Color>, std::less<>> words;
    PictureMaker* maker = nullptr;
    float closed = 0;
};

// A kind of head, and the word that selects it.
struct FaceKind {
    std::string_view word;
    void (*set)(FacePainter& face);
};
std::span<const FaceKind> CreatureFaces();
std::span<const FaceKind> ThingFaces();

}  // namespace game
