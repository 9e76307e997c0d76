#include "engine/ui/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <cmath>
#include <cstring>
#include <filesystem>
#include <stdexcept>

#include "engine/base/Utf8.h"

namespace engine {

struct Font::Native {
    FT_Library library = nullptr;
    std::vector<FT_Face> faces;  // the first one that has a letter draws it

    ~Native() {
        for (FT_Face face : faces) FT_Done_Face(face);
        FT_Done_FreeType(library);
    }
};

static std::string FindFontFile(std::string_view name) {
    for (const char* folder : {"/usr/share/fonts/truetype/quicksand/", "/usr/share/fonts/truetype/dejavu/",
                               "/usr/share/fonts/quicksand/", "/usr/share/fonts/dejavu/", "/usr/local/share/fonts/"}) {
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
    for (const char* name : {"Quicksand-Bold.ttf", "DejaVuSans-Bold.ttf", "DejaVuSans.ttf"}) {
        FT_Face face;
        const std::string path = FindFontFile(name);
        if (!path.empty() && FT_New_Face(native->library, path.c_str(), 0, &face) == 0) native->faces.push_back(face);
    }
    if (native->faces.empty()) throw std::runtime_error("no font: install fonts-quicksand and fonts-dejavu-core");
}

Font::~Font() = default;

int Font::DrawnSize(float pixels) {
    const int size = std::max(6, int(std::lround(pixels)));
    const int step = size <= 32 ? 1 : size <= 64 ? 4 : 16;
    return std::min(256, (size + step - 1) / step * step);
}

float Font::Ascent(int pixels) const {
    const FT_Face face = native->faces.front();
    return float(face->ascender) * float(pixels) / float(face->units_per_EM);
}

float Font::LineHeight(int pixels) const {
    const FT_Face face = native->faces.front();
    return float(face->height) * float(pixels) / float(face->units_per_EM);
}

const Font::Glyph& Font::Get(char32_t letter, int pixels, bool bold) {
    auto [entry, isNew] = glyphs.try_emplace({letter, pixels, bold});
    Glyph& glyph = entry->second;
    if (!isNew) return glyph;
    FT_Face face = native->faces.front();
    for (FT_Face each : native->faces) {
        if (!FT_Get_Char_Index(each, letter)) continue;
        face = each;
        break;
    }
    FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixels));
    if (FT_Load_Char(face, letter, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) return glyph;
    if (bold) FT_Outline_Embolden(&face->glyph->outline, pixels * 64 / 24);
    FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL);
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    // Not rounded to whole pixels, so that a text breaks its lines alike on all screens.
    glyph.advance = float(face->glyph->linearHoriAdvance) / 65536 + (bold ? float(pixels) / 24 : 0);
    if (bitmap.width == 0 || bitmap.rows == 0) return glyph;
    glyph.part = Store(bitmap.buffer, int(bitmap.width), int(bitmap.rows), bitmap.pitch, glyph.texture);
    glyph.box = {float(face->glyph->bitmap_left), float(face->glyph->bitmap_top) - float(bitmap.rows),
                 float(bitmap.width), float(bitmap.rows)};
    return glyph;
}

// Puts a letter into the first sheet with room for it, in rows from the bottom.
Rect Font::Store(const uint8_t* pixels, int width, int height, int pitch, TextureRef& texture) {
    constexpr int side = 1024;
    auto fits = [&](Sheet& sheet) {
        if (sheet.x + width + 1 > side) {
            sheet.x = 1;
            sheet.y += sheet.rowHeight + 1;
            sheet.rowHeight = 0;
        }
        return sheet.y + height + 1 <= side;
    };
    if (sheets.empty() || !fits(sheets.back())) {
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

}  // namespace engine
