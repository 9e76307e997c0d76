#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Painter.h"
#include "engine/ui/Graphic.h"

namespace engine {

// How a text is set.
struct TextStyle {
    float size = 24;  // of the line, in canvas units
    bool bold = false;
    Vector2 alignment{0, 1};  // 0 is left and low, 1 right and high
    bool wraps = true;
    float lineSpacing = 1;
    bool markup = true;
    Color color;
    float rowIndent = 0;  // of the rows in which a line goes on: none of them passes for a line of its own
};

// A text that has been set: triangles in the units of its style, its upper left corner at 0.
struct TypesetText {
    struct Batch {
        TextureRef texture;
        std::vector<PaintVertex> vertices;
    };
    std::vector<Batch> batches;
    Vector2 size;
};
// Markup: <b>, <color=#FFBD13>, <color=red>, <size=18>, <sprite name="Coin"> (from the resources below "Sprites"), each
// but the last ended by its </tag>. Unknown tags are shown as they stand. `width` 0 never wraps.
TypesetText LayOutText(std::string_view text, const TextStyle& style, float width, float pixelsPerUnit);

// A text of another player, a name or what he said, as it may stand in one that has markup: as he typed it, on one
// line. Of the words around it, it neither changes look nor order.
std::string AsTyped(std::string_view text);
// A text that holds Arabic or Hebrew in the direction in which it begins, whatever stands around it.
std::string InOwnDirection(std::string text);
// Where a cursor stands in a line without markup: before each letter, then behind the last, from the left edge. The
// letters are in their own direction.
std::vector<float> CursorPlaces(std::string_view line, const TextStyle& style, float width);

// Text on a canvas.
class Text : public Graphic {
public:
    const std::string& GetText() const { return text; }
    void SetText(std::string_view newText);
    const TextStyle& Style() const { return style; }
    void SetStyle(const TextStyle& newStyle);
    void SetFontSize(float size);
    void SetAlignment(Vector2 alignment);

    float smallestSize = 0;  // above 0: the text shrinks to here rather than leave its rectangle
    float outline = 0;       // width of a dark rim that keeps letters readable over anything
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

// Writes straight onto the screen; the point is the text's upper left corner, in pixels.
void PaintText(Painter& painter, std::string_view text, Vector2 point, const TextStyle& style);

}  // namespace engine
