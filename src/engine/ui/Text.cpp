#include "engine/ui/Text.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "engine/base/Utf8.h"
#include "engine/data/Resources.h"
#include "engine/ui/CanvasBrush.h"
#include "engine/ui/Font.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/LetterOrder.h"

namespace engine {

namespace {

constexpr char32_t noTag = 0x200b;  // put behind a '<' that begins no tag; it is invisible

// How letters look at a place in the markup.
struct Look {
    Color color;
    float size;
    bool bold;
};

// A letter or small picture of a text.
struct Piece {
    char32_t letter = 0;
    Look look;
    SpriteRef sprite;
    float advance = 0;  // canvas units to the next piece

    const Font::Glyph& GlyphFor(float pixelsPerUnit) const {
        return Font::Default().Get(letter, Pixels(pixelsPerUnit), look.bold);
    }
    int Pixels(float pixelsPerUnit) const { return Font::DrawnSize(look.size * pixelsPerUnit); }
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
    explicit MarkupReader(const TextStyle& style) : looks{{style.color, style.size, style.bold}} {}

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
        for (char32_t letter : Letters(text)) pieces.push_back({letter, looks.back(), nullptr, 0});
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

    std::vector<Look> looks;
    std::vector<Piece> pieces;
};

// Returns the order in which the pieces are shown. Letters keep their look when they are joined or change places.
LetterOrder OrderOf(std::vector<Piece>& pieces) {
    if (std::ranges::none_of(pieces, RunsRightToLeft, &Piece::letter)) return {};
    constexpr char32_t picture = 0xfffc;
    std::vector<char32_t> letters;
    for (const Piece& piece : pieces) letters.push_back(piece.sprite ? picture : piece.letter);
    LetterOrder order(letters);
    for (size_t i = 0; i < pieces.size(); ++i)
        if (!pieces[i].sprite) pieces[i].letter = letters[i];
    return order;
}

struct Row {
    size_t first, end;
    float width = 0, size = 0;
    float indent = 0;
};

std::vector<Row> BreakRows(const std::vector<Piece>& pieces, const TextStyle& style, float width) {
    struct Break {
        size_t end, next;
        float width;
    };
    std::vector<Row> rows;
    Row row{0, 0, 0, style.size};
    std::optional<Break> usual, inNeed;  // the last possible breaks in this row
    const auto finish = [&](const Break& at, float indent) {
        row.end = at.end;
        row.width = at.width;
        rows.push_back(row);
        row = {at.next, at.next, 0, style.size, indent};
        usual = inNeed = {};
    };
    for (size_t i = 0; i < pieces.size(); ++i) {
        const Piece& piece = pieces[i];
        if (piece.letter == '\n') {
            finish({i, i + 1, row.width}, 0);
            continue;
        }
        if (piece.letter == ' ') {
            usual = {i, i + 1, row.width};
        } else if (i > row.first) {
            const RowBreak here = BreakBetween(pieces[i - 1].letter, piece.letter);
            if (here != RowBreak::Never) inNeed = {i, i, row.width};
            if (here == RowBreak::Usual) usual = inNeed;
        }
        if (width > 0 && row.indent + row.width + piece.advance > width + 0.01f && piece.letter != ' ') {
            if (const auto before = usual ? usual : inNeed) {
                finish(*before, style.rowIndent);
                i = row.first - 1;
                continue;
            }
        }
        row.width += piece.advance;
        row.size = std::max(row.size, piece.look.size);
    }
    finish({pieces.size(), pieces.size(), row.width}, 0);
    return rows;
}

// A text that is split into rows, with the width of each letter.
struct Arranged {
    std::vector<Piece> pieces;
    LetterOrder order;
    std::vector<Row> rows;
    float width = 0;  // width of the widest row

    Arranged(std::string_view text, const TextStyle& style, float wrapWidth, float pixelsPerUnit)
        : pieces(MarkupReader(style).Read(text, style.markup)), order(OrderOf(pieces)) {
        for (Piece& piece : pieces)
            if (!piece.sprite && piece.letter != '\n')
                piece.advance =
                    piece.GlyphFor(pixelsPerUnit).advance * piece.look.size / float(piece.Pixels(pixelsPerUnit));
        rows = BreakRows(pieces, style, style.wraps ? wrapWidth : 0);
        for (const Row& row : rows) width = std::max(width, row.indent + row.width);
    }

    static float Start(const Row& row, const TextStyle& style, float across) {
        return row.indent + (across - row.indent - row.width) * style.alignment.x;
    }
};

}  // namespace

TypesetText LayOutText(std::string_view text, const TextStyle& style, float width, float pixelsPerUnit) {
    const Font& font = Font::Default();
    const Arranged arranged(text, style, width, pixelsPerUnit);
    TypesetText set;
    set.size.x = arranged.width;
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
    for (const Row& row : arranged.rows) {
        float pen = Arranged::Start(row, style, across);
        const float base = top - ascent * row.size;
        for (size_t i : arranged.order.OfRow(row.first, row.end)) {
            const Piece& piece = arranged.pieces[i];
            if (piece.sprite) {
                const float side = piece.look.size;
                add(piece.sprite->texture, {pen, base - side * 0.18f, side, side}, piece.sprite->part,
                    Color::White.WithAlpha(piece.look.color.a));
            } else {
                const Font::Glyph& glyph = piece.GlyphFor(pixelsPerUnit);
                const float unit = piece.look.size / float(piece.Pixels(pixelsPerUnit));
                if (glyph.texture)
                    add(glyph.texture,
                        {pen + glyph.box.x * unit, base + glyph.box.y * unit, glyph.box.width * unit,
                         glyph.box.height * unit},
                        glyph.part, piece.look.color);
            }
            pen += piece.advance;
        }
        top -= height * row.size * style.lineSpacing;
    }
    set.size.y = -top;
    return set;
}

std::vector<float> CursorPlaces(std::string_view line, const TextStyle& style, float width) {
    const std::string shown = InOwnDirection(std::string(line));
    const Arranged arranged(shown, style, 0, 1);
    const size_t count = Letters(line).size();
    const size_t before = arranged.pieces.size() > count ? 1 : 0;  // the invisible sign that InOwnDirection has added
    struct Edges {
        float left, right;
    };
    std::vector<Edges> edges(arranged.pieces.size());
    float pen = Arranged::Start(arranged.rows.front(), style, std::max(width, 0.0f));
    for (size_t i : arranged.order.OfRow(0, edges.size())) {
        edges[i] = {pen, pen + arranged.pieces[i].advance};
        pen = edges[i].right;
    }
    std::vector<float> places{pen};
    for (size_t i = before; i < before + count; ++i) {
        const bool runsBack = arranged.order.RunsBack(i);
        if (i == before) places[0] = runsBack ? edges[i].right : edges[i].left;
        places.push_back(runsBack ? edges[i].left : edges[i].right);
    }
    return places;
}

std::string InOwnDirection(std::string text) {
    if (std::ranges::none_of(Letters(text), RunsRightToLeft)) return text;
    return "\u2068" + text + "\u2069";
}

std::string AsTyped(std::string_view text) {
    std::string typed;
    for (const char32_t letter : Letters(OneLine(text))) {
        if (TurnsDirection(letter) || letter == noTag) continue;
        AppendLetter(typed, letter);
        if (letter == '<') AppendLetter(typed, noTag);
    }
    return InOwnDirection(std::move(typed));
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
    // The length of a text only matters to a layout that adapts to its contents.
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
