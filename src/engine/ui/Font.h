#pragma once

#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/render/Texture.h"

namespace engine {

// The game's lettering. Letters are drawn in white into textures, once for each size in pixels.
class Font {
public:
    struct Glyph {
        TextureRef texture;  // null for a blank
        Rect part;           // in the texture
        Rect box;            // in pixels, from the pen's place on the base line
        float advance = 0;   // pixels to the next letter
    };

    // Throws std::runtime_error when no font is installed.
    static Font& Default();

    // It stays until the next one is asked for.
    const Glyph& Get(char32_t letter, int pixels, bool bold = false);
    float Ascent(int pixels) const;  // of the base line below the top of the line
    float LineHeight(int pixels) const;

    // The sizes in which letters are drawn: every one while small, then coarser, so that growing texts need few.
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

// The letters of a text one by one; what is no UTF-8 becomes a question mark.
std::vector<char32_t> Letters(std::string_view utf8);
// Whether it leaves anything on the screen: many letters are as blank as a space.
bool CanBeSeen(std::string_view utf8);

}  // namespace engine
