#include "player/PlatedText.h"

#include "engine/ui/CanvasBrush.h"

namespace game {

PlatedText& PlatedText::Add(GameObject& parent, std::string name, float size, Vector2 alignment) {
    auto& line = Widgets::Place(parent, std::move(name)).gameObject.AddComponent<PlatedText>();
    line.isTarget = false;
    line.SetStyle({.size = size, .alignment = alignment, .color = Color::White});
    return line;
}

void PlatedText::Paint(CanvasBrush& brush) {
    if (GetText().empty()) return;
    const Rect rect = GetRect().LocalRect();
    if (measured != GetText() || measuredWidth != rect.width) {
        measured = GetText();
        measuredWidth = rect.width;
        extent = PreferredSize(rect.width);
        const std::string said = measured.substr(0, measured.find_last_not_of('\n') + 1);
        emptyBelow = extent.y - LayOutText(said, Style(), rect.width, 1).size.y;
        extent.y -= emptyBelow;
    }
    constexpr Vector2 edge{10, 3};
    const Vector2 whole = extent + Vector2(0, emptyBelow);
    const Vector2 corner = Vector2(rect.x, rect.y + emptyBelow) + (rect.Size() - whole) * Style().alignment - edge;
    const Vector2 size = extent + edge * 2;
    const Color shown = plate.WithAlpha(plate.a * ShownColor().a);
    Image::PaintSliced(brush, {corner.x, corner.y, size.x, size.y}, *Widgets::RoundedSprite(8), shown);
    Text::Paint(brush);
}

}  // namespace game
