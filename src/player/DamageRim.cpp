#include "player/DamageRim.h"

#include "engine/ui/CanvasBrush.h"

namespace game {

void DamageRim::Paint(CanvasBrush& brush) {
    const Rect outer = GetRect().LocalRect();
    const float inset = outer.height * width;
    const Rect inner{outer.x + inset, outer.y + inset, outer.width - 2 * inset, outer.height - 2 * inset};
    const auto corner = [](const Rect& rect, int i) {
        return Vector2(rect.x + (i == 1 || i == 2 ? rect.width : 0), rect.y + (i >= 2 ? rect.height : 0));
    };
    const Color clear = edge.WithAlpha(0);
    std::vector<PaintVertex> rim;
    for (int i = 0; i < 4; ++i) {
        const int next = (i + 1) % 4;
        const PaintVertex a{corner(outer, i), {}, edge}, b{corner(outer, next), {}, edge},
            c{corner(inner, next), {}, clear}, d{corner(inner, i), {}, clear};
        rim.insert(rim.end(), {a, b, c, a, c, d});
    }
    brush.Triangles(nullptr, rim);
}

}  // namespace game
