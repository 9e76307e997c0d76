#include "world/RopeLine.h"

#include <algorithm>

#include "engine/render/Palette.h"

namespace game {

Rope& RopeLine::Make(Transform& from, Vector3 fromPoint, Transform& to, Vector3 toPoint, float length) {
    auto& object = GameObject::Create("Rope");
    auto& rope = object.AddComponent<Rope>([&](Rope& made) {
        made.Tie(from, fromPoint, to, toPoint);
        if (length > 0) made.SetLength(length);
    });
    auto& line = object.AddComponent<LineRenderer>([](LineRenderer& made) {
        made.startWidth = made.endWidth = 0.06f;
        made.startColor = made.endColor = *PaletteColor("wood+");
        made.materials = {std::make_shared<Material>("Rope")};
    });
    object.AddComponent<RopeLine>([&](RopeLine& drawn) {
        drawn.rope = rope;
        drawn.line = line;
        drawn.ends = {from, to};
    });
    return rope;
}

bool RopeLine::Holds(const Transform& thing) const {
    return std::ranges::any_of(ends, [&](const auto& end) { return end && end->IsChildOf(thing); });
}

void RopeLine::LateUpdate() {
    if (!rope || !rope->IsTied()) {  // something that the rope held is gone
        line->points.clear();
        return;
    }
    const Vector3 first = rope->FirstPoint(), second = rope->SecondPoint();
    if (!line->points.empty() && first == from && second == to) return;
    from = first;
    to = second;
    line->points = rope->Course(Vector3::Distance(from, to) > rope->Length() * 0.99f ? 2 : 12);
}

}  // namespace game
