#pragma once

#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/render/Texture.h"

namespace engine {

// Draws the letters of all texts. Each letter is drawn once for each size in pixels, in white, into a shared texture.
class Font {
public:
    struct Glyph {
        TextureRef texture;  // null for a blank, such as a space
        Rect part;           // place in the texture
        Rect box;            // in pixels, relative to the place on the base line where the letter begins
        float advance = 0;   // pixels to the next letter
    };

    // Throws std::runtime_error when no font is installed.
    static Font& Default();

    // Returns a letter as drawn in this size. The reference is only valid until the next call.
    const Glyph& Get(char32_t letter, int pixels, bool bold = false);
    float Ascent(int pixels) const;  // height of the line above its base line
    float LineHeight(int pixels) const;

    // Returns the size in which to draw letters that are shown in this one. Large sizes are rounded up in steps, so
    // that a growing text needs few of them.
    static int DrawnSize(float pixels);

    ~Font();

private:
    Font();
    struct Native;
    struct Face;
    struct Sheet {
        TextureRef texture;
        int x = 1, y = 1, rowHeight = 0;
    };
    Glyph Draw(const Face& face, unsigned index, int pixels, bool bold);
    Rect Store(const uint8_t* pixels, int width, int height, int pitch, TextureRef& texture);

    std::unique_ptr<Native> native;
    std::map<std::tuple<char32_t, int, bool>, Glyph> glyphs;
    std::vector<Sheet> sheets;
};

// Splits a text into its letters. Bytes that are no UTF-8 become question marks.
std::vector<char32_t> Letters(std::string_view utf8);
// Returns whether a text shows anything on the screen: many letters are as blank as a space.
bool CanBeSeen(std::string_view utf8);

}  // namespace engine
