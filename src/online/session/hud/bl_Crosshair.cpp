#include "online/session/hud/bl_Crosshair.h"

#include "engine/base/Clock.h"
#include "engine/ui/CanvasBrush.h"
#include "online/session/bl_EventHandler.h"

namespace game::TarnwickOnline {

void bl_Crosshair::OnEnable() { bl_EventHandler::onLocalPlayerHitEnemy->Add(*this, &bl_Crosshair::OnHit); }
void bl_Crosshair::OnDisable() { bl_EventHandler::onLocalPlayerHitEnemy->Remove(*this, &bl_Crosshair::OnHit); }

void bl_Crosshair::OnHit() { hitAt = Time().Now(); }

void bl_Crosshair::Paint(CanvasBrush& brush) {
    const float part = float(Time().Now() - hitAt) / Duration;
    if (part < 0 || part >= 1) return;
    const Vector2 middle = GetRect().LocalRect().Center();
    const float near = gap + 4 * part, far = near + length * (1 - part / 2);
    const auto strokes = [&](float width, Color color) {
        std::vector<PaintVertex> corners;
        for (const Vector2 way :
             {Vector2(0.7f, 0.7f), Vector2(-0.7f, 0.7f), Vector2(-0.7f, -0.7f), Vector2(0.7f, -0.7f)}) {
            const Vector2 side = Vector2(-way.y, way.x) * (width / 2);
            const Vector2 a = middle + way * near, b = middle + way * far;
            for (const Vector2 point : {a - side, a + side, b + side, a - side, b + side, b - side})
                corners.push_back({point, {}, color});
        }
        brush.Triangles(nullptr, corners);
    };
    strokes(thickness + 2, Color(0, 0, 0, 0.5f * (1 - part)));
    strokes(thickness, HitMarkerColor.WithAlpha(1 - part));
}

}  // namespace game::TarnwickOnline
