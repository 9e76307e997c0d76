#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Painter.h"
#include "engine/ui/Graphic.h"

namespace engine {

// How a text is laid out.
struct TextStyle {
    float size = 24;  // height of a line in canvas units
    bool bold = false;
    Vector2 alignment{0, 1};  // 0 is left and low, 1 right and high
    bool wraps = true;
    float lineSpacing = 1;
    bool markup = true;
    Color color;
    float rowIndent = 0;  // of rows in which a line goes on, so that none of them looks like a line of its own
};

// A text that is ready to be drawn: triangles in canvas units, with the upper left corner at 0.
struct TypesetText {
    struct Batch {
        TextureRef texture;
        std::vector<PaintVertex> vertices;
    };
    std::vector<Batch> batches;
    Vector2 size;
};
// Lays out a text. Markup: <b>, <color=#FFBD13>, <color=red>, <size=18>, each ended by its </tag>, and <sprite
// name="Coin"> (a resource below "Sprites"). Unknown tags are shown as text. If `width` is 0, lines are never wrapped.
TypesetText LayOutText(std::string_view text, const TextStyle& style, float width, float pixelsPerUnit);

// Returns another player's text, such as a name or a chat message, so that it can stand within a text with markup: on
// one line, and without changing the look or the order of the words around it.
std::string AsTyped(std::string_view text);
// If a text contains Arabic or Hebrew, marks it so that it keeps its own direction, whatever stands around it.
std::string InOwnDirection(std::string text);
// Returns where the cursor stands in a line without markup, from the left edge: before each letter, then behind the
// last. The line is laid out as InOwnDirection marks it.
std::vector<float> CursorPlaces(std::string_view line, const TextStyle& style, float width);

// Shows a text on a canvas.
class Text : public Graphic {
public:
    const std::string& GetText() const { return text; }
    void SetText(std::string_view newText);
    const TextStyle& Style() const { return style; }
    void SetStyle(const TextStyle& newStyle);
    void SetFontSize(float size);
    void SetAlignment(Vector2 alignment);

    // If above 0, a text that is too large for its rectangle shrinks, but never below this size.
    float smallestSize = 0;
    float outline = 0;  // width of a dark rim that makes the letters readable on any ground
    Color outlineColor{0, 0, 0, 0.6f};

    void Paint(CanvasBrush& brush) override;
    Vector2 PreferredSize(float width) const override;

private:
    void Changed();

    std::string text;
    TextStyle style;

    struct Cache {
        TypesetText set;
        Vector2 rect;
        float pixelsPerUnit = 0;
        bool valid = false;

        Cache() = default;
        Cache(const Cache&) {}
    };
    Cache cache;
};

// Writes onto the screen without a canvas. `point` is the upper left corner of the text, in pixels.
void PaintText(Painter& painter, std::string_view text, Vector2 point, const TextStyle& style);

}  // namespace engine
