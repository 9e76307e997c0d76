#include "player/DamageDirection.h"

#include <cmath>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/Camera.h"
#include "engine/ui/CanvasBrush.h"
#include "player/ViewController.h"

namespace game {

void DamageDirection::OnEnable() { CharacterHealth::OnDamageReported->Add(*this, &DamageDirection::Point); }
void DamageDirection::OnDisable() {
    CharacterHealth::OnDamageReported->Remove(*this, &DamageDirection::Point);
    shownUntil = 0;
}

void DamageDirection::Point(const DamageReport& report) {
    // Falls and the like have no direction. Hits on a mount name the mount itself.
    const ViewController* view = ViewController::Instance();
    if (!report.from && (!report.sender || report.sender->GetComponent<CharacterHealth>() ||
                         (view && view->currentTarget == &report.sender->GetTransform())))
        return;
    source = report.from ? *report.from : report.sender->GetTransform().Position();
    shownUntil = Time().Now() + seconds;
}

void DamageDirection::Paint(CanvasBrush& brush) {
    const ViewController* view = ViewController::Instance();
    const auto left = float(shownUntil - Time().Now());
    if (left <= 0 || !view || !view->currentTarget || !view->currentCamera) return;
    const Vector3 way = source - view->currentTarget->Position();
    // Clockwise from the middle of the view.
    const float ahead = std::atan2(way.x, way.z) - view->currentCamera->transform.EulerAngles().y / RadiansToDegrees;

    constexpr int steps = 12;
    constexpr float half = 0.45f;  // half the length of the arc, in radians
    const Vector2 middle = GetRect().LocalRect().Center();
    const float fade = std::min(1.0f, 2 * left / seconds);
    std::vector<PaintVertex> arc;
    const auto corner = [&](int step, bool outer) {
        const float part = float(step) / steps * 2 - 1;  // -1 to 1 along the arc
        const float angle = ahead + part * half;
        const float distance = outer ? radius + width * (1 - part * part) : radius;
        const Color red(0.95f, 0.16f, 0.12f, fade * (1 - part * part) * 0.9f);
        return PaintVertex{middle + Vector2(std::sin(angle), std::cos(angle)) * distance, {}, red};
    };
    for (int i = 0; i < steps; ++i) {
        const PaintVertex a = corner(i, false), b = corner(i, true), c = corner(i + 1, true), d = corner(i + 1, false);
        arc.insert(arc.end(), {a, b, c, a, c, d});
    }
    brush.Triangles(nullptr, arc);
}

}  // namespace game
