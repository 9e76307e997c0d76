#include "engine/ui/Text.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "engine/base/Utf8.h"
#include "engine/data/Resources.h"
#include "engine/ui/CanvasBrush.h"
#include "engine/ui/Font.h"
#include "engine/ui/LayoutGroup.h"

namespace engine {

namespace {

constexpr char32_t noTag = 0x200b;  // behind a bracket that begins no tag; it has no width

// How the next letters look, as markup has it.
struct Look {
    Color color;
    float size;
    bool bold;
};

// A letter or small picture that is ready to be put into a line.
struct Piece {
    char32_t letter = 0;
    Look look;
    SpriteRef sprite;
    float advance = 0;  // canvas units
};

std::optional<Color> ReadColor(std::string_view text) {
    if (text.size() >= 2 && text.front() == '"') text = text.substr(1, text.size() - 2);
    if (text.size() == 7 || text.size() == 9) {
        uint32_t number = 0;
        if (text[0] != '#' ||
            std::from_chars(text.data() + 1, text.data() + text.size(), number, 16).ptr != text.data() + text.size())
            return {};
        return text.size() == 7 ? Color::Hex(number) : Color::Hex(number >> 8, float(number & 255) / 255);
    }
    static constexpr std::pair<std::string_view, Color> names[] = {
        {"red", Color::Hex(0xFF3E3E)},    {"green", Color::Hex(0x39DD00)},  {"blue", Color::Hex(0x4C9BE8)},
        {"yellow", Color::Hex(0xFFC914)}, {"white", Color::White},          {"black", Color::Black},
        {"orange", Color::Hex(0xFF9E2C)}, {"purple", Color::Hex(0xC411D2)}, {"grey", Color::Grey}};
    for (auto& [name, color] : names)
        if (text == name) return color;
    return {};
}

class MarkupReader {
public:
    MarkupReader(const TextStyle& style, float pixelsPerUnit)
        : pixelsPerUnit(pixelsPerUnit), looks{{style.color, style.size, style.bold}} {}

    std::vector<Piece> Read(std::string_view text, bool markup) {
        while (!text.empty()) {
            const size_t open = markup ? text.find('<') : text.npos;
            AddLetters(text.substr(0, open));
            if (open == text.npos) break;
            text.remove_prefix(open);
            const size_t close = text.find('>');
            if (close == text.npos || !ReadTag(text.substr(1, close - 1))) {
                AddLetters(text.substr(0, 1));
                text.remove_prefix(1);
            } else {
                text.remove_prefix(close + 1);
            }
        }
        return std::move(pieces);
    }

private:
    void AddLetters(std::string_view text) {
        const Look& look = looks.back();
        const int pixels = Font::DrawnSize(look.size * pixelsPerUnit);
        for (char32_t letter : Letters(text)) {
            if (letter == noTag) continue;
            const float advance =
                letter == '\n' ? 0 : Font::Default().Get(letter, pixels, look.bold).advance * look.size / float(pixels);
            pieces.push_back({letter, look, nullptr, advance});
        }
    }

    bool ReadTag(std::string_view tag) {
        if (!tag.empty() && tag[0] == '/') {
            if (looks.size() == 1) return false;
            looks.pop_back();
            return true;
        }
        const size_t equals = tag.find('=');
        const std::string_view name = tag.substr(0, equals);
        const std::string_view value = equals == tag.npos ? "" : tag.substr(equals + 1);
        Look look = looks.back();
        if (tag == "b") {
            look.bold = true;
        } else if (name == "color") {
            const auto color = ReadColor(value);
            if (!color) return false;
            look.color = color->WithAlpha(color->a * look.color.a);
        } else if (name == "size") {
            float size = 0;
            if (std::from_chars(value.data(), value.data() + value.size(), size).ptr != value.data() + value.size() ||
                !(size > 0))
                return false;
            look.size = std::min(size, 300.0f);
        } else if (name == "sprite name") {
            if (value.size() < 2) return false;
            if (auto sprite = Resources().Load<Sprite>("Sprites/" + std::string(value.substr(1, value.size() - 2))))
                pieces.push_back({0, look, sprite, look.size * 1.1f});
            return true;
        } else {
            return false;
        }
        looks.push_back(look);
        return true;
    }

    float pixelsPerUnit;
    std::vector<Look> looks;
    std::vector<Piece> pieces;
};

struct Line {
    size_t first, end;
    float width = 0, size = 0;
};

std::vector<Line> BreakLines(const std::vector<Piece>& pieces, float width, float usualSize) {
    std::vector<Line> lines;
    Line line{0, 0, 0, usualSize};
    size_t lastBlank = SIZE_MAX;
    float widthToBlank = 0;
    auto finish = [&](size_t end, size_t next, float lineWidth) {
        line.end = end;
        line.width = lineWidth;
        lines.push_back(line);
        line = {next, next, 0, usualSize};
        lastBlank = SIZE_MAX;
    };
    for (size_t i = 0; i < pieces.size(); ++i) {
        const Piece& piece = pieces[i];
        if (piece.letter == '\n') {
            finish(i, i + 1, line.width);
            continue;
        }
        if (piece.letter == ' ') {
            lastBlank = i;
            widthToBlank = line.width;
        }
        if (width > 0 && line.width + piece.advance > width + 0.01f && piece.letter != ' ' && i > line.first) {
            const size_t blank = lastBlank;
            if (blank != SIZE_MAX) {
                finish(blank, blank + 1, widthToBlank);
                i = blank;
                continue;
            }
            finish(i, i, line.width);
        }
        line.width += piece.advance;
        line.size = std::max(line.size, piece.look.size);
    }
    finish(pieces.size(), pieces.size(), line.width);
    return lines;
}

}  // namespace

TypesetText LayOutText(std::string_view text, const TextStyle& style, float width, float pixelsPerUnit) {
    Font& font = Font::Default();
    const auto pieces = MarkupReader(style, pixelsPerUnit).Read(text, style.markup);
    const auto lines = BreakLines(pieces, style.wraps ? width : 0, style.size);
    TypesetText set;
    for (const Line& line : lines) set.size.x = std::max(set.size.x, line.width);
    const float across = width > 0 ? width : set.size.x;

    auto add = [&](const TextureRef& texture, Rect box, Rect part, Color color) {
        if (set.batches.empty() || set.batches.back().texture != texture) set.batches.push_back({texture, {}});
        const PaintVertex a{{box.x, box.y}, {part.x, part.y}, color};
        const PaintVertex b{{box.x, box.y + box.height}, {part.x, part.y + part.height}, color};
        const PaintVertex c{
            {box.x + box.width, box.y + box.height}, {part.x + part.width, part.y + part.height}, color};
        const PaintVertex d{{box.x + box.width, box.y}, {part.x + part.width, part.y}, color};
        auto& vertices = set.batches.back().vertices;
        vertices.insert(vertices.end(), {a, b, c, a, c, d});
    };
    const float ascent = font.Ascent(100) / 100, height = font.LineHeight(100) / 100;
    float top = 0;
    for (const Line& line : lines) {
        float pen = (across - line.width) * style.alignment.x;
        const float base = top - ascent * line.size;
        for (size_t i = line.first; i < line.end; ++i) {
            const Piece& piece = pieces[i];
            if (piece.sprite) {
                const float side = piece.look.size;
                add(piece.sprite->texture, {pen, base - side * 0.18f, side, side}, piece.sprite->part,
                    Color::White.WithAlpha(piece.look.color.a));
            } else {
                const int pixels = Font::DrawnSize(piece.look.size * pixelsPerUnit);
                const Font::Glyph& glyph = font.Get(piece.letter, pixels, piece.look.bold);
                const float unit = piece.look.size / float(pixels);
                if (glyph.texture)
                    add(glyph.texture,
                        {pen + glyph.box.x * unit, base + glyph.box.y * unit, glyph.box.width * unit,
                         glyph.box.height * unit},
                        glyph.part, piece.look.color);
            }
            pen += piece.advance;
        }
        top -= height * line.size * style.lineSpacing;
    }
    set.size.y = -top;
    return set;
}

std::string AsTyped(std::string_view text) {
    std::string typed;
    for (const char letter : OneLine(text)) {
        typed += letter;
        if (letter == '<') AppendLetter(typed, noTag);
    }
    return typed;
}

// --- The component ---

void Text::SetText(std::string_view newText) {
    if (text == newText) return;
    text = newText;
    Changed();
}

void Text::SetStyle(const TextStyle& newStyle) {
    style = newStyle;
    Changed();
}

void Text::SetFontSize(float size) {
    if (style.size == size) return;
    style.size = size;
    Changed();
}

void Text::SetAlignment(Vector2 alignment) {
    style.alignment = alignment;
    Changed();
}

void Text::Changed() {
    cache.valid = false;
    // Only a layout that follows the contents cares how long a text is.
    const GameObject* parent = gameObject.Parent();
    if (GetComponent<SizeFitter>() || (parent && parent->GetComponent<LayoutGroup>()))
        if (auto* rect = GetComponent<CanvasRect>()) rect->Changed();
}

Vector2 Text::PreferredSize(float width) const { return LayOutText(text, style, width, 1).size + Vector2(0.01f, 0); }

void Text::Paint(CanvasBrush& brush) {
    if (text.empty()) return;
    const Rect rect = GetRect().LocalRect();
    const float scale = brush.PixelsPerUnit();
    if (!cache.valid || !(cache.rect == rect.Size()) || std::abs(cache.pixelsPerUnit - scale) > 0.02f * scale) {
        cache.set = LayOutText(text, style, rect.width, scale);
        TextStyle smaller = style;
        while (smallestSize > 0 && smaller.size > smallestSize &&
               (cache.set.size.y > rect.height + 0.5f || cache.set.size.x > rect.width + 0.5f)) {
            smaller.size = std::max(smallestSize, smaller.size * 0.94f);
            cache.set = LayOutText(text, smaller, rect.width, scale);
        }
        cache.rect = rect.Size();
        cache.pixelsPerUnit = scale;
        cache.valid = true;
    }
    const Vector2 corner{rect.x, rect.y + cache.set.size.y + (rect.height - cache.set.size.y) * style.alignment.y};
    const Color tint = ShownColor();
    auto paint = [&](Vector2 shift, Color color, bool keepsColors) {
        for (auto& batch : cache.set.batches) {
            auto vertices = batch.vertices;
            for (PaintVertex& vertex : vertices) {
                vertex.position += corner + shift;
                vertex.color = keepsColors ? vertex.color * color : color.WithAlpha(color.a * vertex.color.a);
            }
            brush.Triangles(batch.texture, vertices);
        }
    };
    if (outline > 0)
        for (Vector2 way : {Vector2(1, 0), Vector2(-1, 0), Vector2(0, 1), Vector2(0, -1), Vector2(0.7f, -0.7f),
                            Vector2(-0.7f, -0.7f)})
            paint(way * outline, outlineColor.WithAlpha(outlineColor.a * tint.a), false);
    paint(Vector2::Zero, tint, true);
}

void PaintText(Painter& painter, std::string_view text, Vector2 point, const TextStyle& style) {
    const TypesetText set = LayOutText(text, style, 0, 1);
    for (auto& batch : set.batches) {
        for (size_t i = 0; i + 2 < batch.vertices.size(); i += 3) {
            PaintVertex corners[3] = {batch.vertices[i], batch.vertices[i + 1], batch.vertices[i + 2]};
            for (PaintVertex& corner : corners) corner.position += point;
            painter.Triangle(batch.texture, corners[0], corners[1], corners[2]);
        }
    }
}

}  // namespace engine
