#include "engine/ui/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <stdexcept>

#include "engine/base/Utf8.h"
#include "engine/ui/LetterOrder.h"

namespace engine {

struct Font::Face {
    FT_Face face;
    bool isThin;  // the letters are drawn thicker, to match the other fonts
};

struct Font::Native {
    FT_Library library = nullptr;
    std::vector<Face> faces;  // the first one that contains a letter draws it

    ~Native() {
        for (const Face& each : faces) FT_Done_Face(each.face);
        FT_Done_FreeType(library);
    }
};

static std::string FindFontFile(std::string_view name) {
    for (const char* folder : {"/usr/share/fonts/truetype/quicksand/", "/usr/share/fonts/truetype/dejavu/",
                               "/usr/share/fonts/truetype/tlwg/", "/usr/share/fonts/truetype/wqy/",
                               "/usr/share/fonts/truetype/ancient-scripts/", "/usr/share/fonts/quicksand/",
                               "/usr/share/fonts/dejavu/", "/usr/local/share/fonts/"}) {
        const std::string path = folder + std::string(name);
        if (std::filesystem::exists(path)) return path;
    }
    return {};
}

Font& Font::Default() {
    static Font font;
    return font;
}

Font::Font() : native(std::make_unique<Native>()) {
    FT_Init_FreeType(&native->library);
    const auto open = [this](const char* name, bool isThin) {
        FT_Face face;
        const std::string path = FindFontFile(name);
        if (!path.empty() && FT_New_Face(native->library, path.c_str(), 0, &face) == 0)
            native->faces.push_back({face, isThin});
    };
    for (const char* name : {"Quicksand-Bold.ttf", "DejaVuSans-Bold.ttf", "DejaVuSans.ttf"}) open(name, false);
    open("Loma-Bold.ttf", false);    // Thai
    open("wqy-microhei.ttc", true);  // Chinese, Japanese, Korean
    open("Symbola_hint.ttf", true);  // pictures
    if (native->faces.empty()) throw std::runtime_error("no font: install fonts-quicksand and fonts-dejavu-core");
}

Font::~Font() = default;

int Font::DrawnSize(float pixels) {
    const int size = std::max(6, int(std::lround(pixels)));
    const int step = size <= 32 ? 1 : size <= 64 ? 4 : 16;
    return std::min(256, (size + step - 1) / step * step);
}

float Font::Ascent(int pixels) const {
    const FT_Face face = native->faces.front().face;
    return float(face->ascender) * float(pixels) / float(face->units_per_EM);
}

float Font::LineHeight(int pixels) const {
    const FT_Face face = native->faces.front().face;
    return float(face->height) * float(pixels) / float(face->units_per_EM);
}

const Font::Glyph& Font::Get(char32_t letter, int pixels, bool bold) {
    static const Glyph nothing;
    if (HasNoShape(letter)) return nothing;
    const auto known = glyphs.find({letter, pixels, bold});
    if (known != glyphs.end()) return known->second;
    constexpr char32_t missing = 0x110000;  // stands for all letters that no font contains; higher than any real letter
    const Face* face = &native->faces.front();
    unsigned index = 0;
    for (const Face& each : native->faces) {
        if (letter != missing) index = FT_Get_Char_Index(each.face, letter);
        if (!index) continue;
        face = &each;
        break;
    }
    if (!index && letter != missing) return Get(missing, pixels, bold);
    const Glyph drawn = Draw(*face, index, pixels, bold);
    return glyphs[{letter, pixels, bold}] = drawn;
}

Font::Glyph Font::Draw(const Face& in, unsigned index, int pixels, bool bold) {
    Glyph glyph;
    const FT_Face face = in.face;
    FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixels));
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) return glyph;
    if (bold) FT_Outline_Embolden(&face->glyph->outline, pixels * 64 / 24);
    if (in.isThin) FT_Outline_Embolden(&face->glyph->outline, pixels * 64 / 32);
    FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL);
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    // Not rounded to whole pixels, so that texts break into the same lines on all screens.
    glyph.advance = float(face->glyph->linearHoriAdvance) / 65536 + (bold ? float(pixels) / 24 : 0);
    if (bitmap.width == 0 || bitmap.rows == 0) return glyph;
    glyph.part = Store(bitmap.buffer, int(bitmap.width), int(bitmap.rows), bitmap.pitch, glyph.texture);
    glyph.box = {float(face->glyph->bitmap_left), float(face->glyph->bitmap_top) - float(bitmap.rows),
                 float(bitmap.width), float(bitmap.rows)};
    return glyph;
}

// Puts a letter into the last sheet, in rows from the bottom. Players can write ever new letters, so when there are too
// many sheets all letters are forgotten and drawn again. Texts on the screen keep the sheets that they use.
Rect Font::Store(const uint8_t* pixels, int width, int height, int pitch, TextureRef& texture) {
    constexpr int side = 1024;
    constexpr size_t most = 16;  // sheets, of 4 MB
    auto fits = [&](Sheet& sheet) {
        if (sheet.x + width + 1 > side) {
            sheet.x = 1;
            sheet.y += sheet.rowHeight + 1;
            sheet.rowHeight = 0;
        }
        return sheet.y + height + 1 <= side;
    };
    if (sheets.empty() || !fits(sheets.back())) {
        if (sheets.size() == most) {
            sheets.clear();
            glyphs.clear();
        }
        sheets.push_back({std::make_shared<Texture>(side, side, Color(1, 1, 1, 0)), 1, 1, 0});
        sheets.back().texture->name = "Font";
    }
    Sheet& sheet = sheets.back();
    for (int y = 0; y < height; ++y) {
        uint8_t* row = &sheet.texture->Pixels()[(size_t(sheet.y + y) * side + sheet.x) * 4];
        for (int x = 0; x < width; ++x) row[x * 4 + 3] = pixels[(height - 1 - y) * pitch + x];
    }
    sheet.texture->Changed();
    const Rect part{float(sheet.x) / side, float(sheet.y) / side, float(width) / side, float(height) / side};
    sheet.x += width + 1;
    sheet.rowHeight = std::max(sheet.rowHeight, height);
    texture = sheet.texture;
    return part;
}

std::vector<char32_t> Letters(std::string_view text) {
    std::vector<char32_t> letters;
    for (size_t at = 0; at < text.size();) letters.push_back(NextLetter(text, at).value_or(U'?'));
    return letters;
}

bool CanBeSeen(std::string_view text) {
    const auto isSeen = [](char32_t letter) { return letter > ' ' && Font::Default().Get(letter, 16).texture; };
    return std::ranges::any_of(Letters(text), isSeen);
}

}  // namespace engine
