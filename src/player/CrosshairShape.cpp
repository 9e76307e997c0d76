#include "player/CrosshairShape.h"

#include "engine/ui/CanvasBrush.h"
#include "engine/ui/Widgets.h"
#include "player/CrosshairController.h"

namespace game {

void CrosshairShape::Paint(CanvasBrush& brush) {
    const CrosshairController* controller = CrosshairController::Instance();
    if (!controller) return;
    const float scale = controller->GlobalScale;
    const float spread = gap * scale + controller->GetRecoil() * controller->RecoilMultiplierPixels;
    const float reach = length * scale, width = thickness * scale;
    const Vector2 middle = GetRect().LocalRect().Center() + controller->GlobalTranslation;
    const auto box = [&](Vector2 center, Vector2 size, Color fill) {
        brush.Quad(nullptr, {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y}, {}, fill);
    };
    const auto shape = [&](float rim, Color fill) {
        if (dot > 0) {
            const float size = dot * scale + rim;
            brush.Quad(Widgets::DiscSprite()->texture, {middle.x - size / 2, middle.y - size / 2, size, size},
                       {0, 0, 1, 1}, fill);
        }
        for (int i = 0; i < bars; ++i) {
            const bool sideways = bars == 4 ? i % 2 == 0 : true;
            const float side = i < 2 ? 1.0f : -1.0f;
            const float away = side * (spread + reach / 2);
            box(middle + (sideways ? Vector2(away, 0) : Vector2(0, away)),
                (sideways ? Vector2(reach, width) : Vector2(width, reach)) + Vector2(rim, rim), fill);
        }
    };
    shape(3, Color(0, 0, 0, 0.6f));  // a dark rim, so that the crosshair shows on the sky and on snow as well
    shape(0, ShownColor() * controller->GlobalTintColor);
}

}  // namespace game
