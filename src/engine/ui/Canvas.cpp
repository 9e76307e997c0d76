#include "engine/ui/Canvas.h"

#include <algorithm>

#include "engine/base/World.h"
#include "engine/render/Graphics.h"
#include "engine/render/Renderer.h"
#include "engine/ui/CanvasBrush.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasLayout.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Selectable.h"

namespace engine {

// Draws a canvas that stands in the world.
class CanvasRenderer : public Renderer {
public:
    Bounds GetBounds() const override {
        Vector3 corners[4];
        GetComponent<CanvasRect>()->GetWorldCorners(corners);
        Bounds bounds{corners[0], {}};
        for (Vector3 corner : corners) bounds.Encapsulate(corner);
        return bounds;
    }
    void Collect(DrawList& list) override {
        auto* canvas = GetComponent<Canvas>();
        if (!canvas->inWorld) return;
        CanvasBrush brush(list);
        canvas->Paint(brush);
    }
};

float Canvas::ScaleFactor() const {
    if (inWorld) return 1;
    const Vector2 screen = ScreenPainter().size;
    return std::min(screen.x / referenceSize.x, screen.y / referenceSize.y);
}

void Canvas::Wake() {
    Canvases().canvases.push_back(Ref<Canvas>(this));
    if (inWorld && !GetComponent<CanvasRenderer>()) gameObject.AddComponent<CanvasRenderer>().castsShadows = false;
}

void Canvas::Rebuild() {
    const Vector2 screen = ScreenPainter().size;
    if (!stale && (inWorld || screen == arrangedFor)) return;
    auto& rect = *GetComponent<CanvasRect>();
    stale = false;
    arrangedFor = screen;
    if (inWorld) {
        CanvasLayout::Arrange(rect, rect.SizeDelta());
        return;
    }
    const float scale = ScaleFactor();
    transform.SetLocalPose(Vector3(Vector2(screen.x * rect.Pivot().x, screen.y * rect.Pivot().y)),
                           Quaternion::Identity);
    transform.SetLocalScale({scale, scale, 1});
    CanvasLayout::Arrange(rect, screen / scale);
}

namespace {

void PaintTree(GameObject& object, CanvasBrush& brush) {
    if (!object.ActiveInHierarchy() || object.IsDestroying()) return;
    const float outerAlpha = brush.alpha;
    bool masked = false;
    for (Component* component : object.Components()) {
        if (auto* group = component->Type().Cast<CanvasGroup>(*component); group && group->Enabled())
            brush.alpha = (group->ignoresParents ? 1 : brush.alpha) * group->alpha;
        if (auto* mask = component->Type().Cast<Mask>(*component)) masked = mask->Enabled();
    }
    if (brush.alpha > 0.002f) {
        brush.place = object.GetTransform().LocalToWorld();
        for (Component* component : object.Components())
            if (auto* graphic = component->Type().Cast<Graphic>(*component); graphic && graphic->Enabled())
                graphic->Paint(brush);
        if (masked) brush.PushClip(object.GetComponent<CanvasRect>()->LocalRect());
        for (Transform* child : object.GetTransform().Children()) PaintTree(child->gameObject, brush);
        if (masked) brush.PopClip();
    }
    brush.alpha = outerAlpha;
}

}  // namespace

void Canvas::Paint(CanvasBrush& brush) {
    Rebuild();
    PaintTree(gameObject, brush);
}

GameObject& CreateCanvasObject(std::string name, Transform* parent) {
    auto& object = GameObject::Create(std::move(name), parent);
    object.SetLayer(5);
    object.AddComponent<CanvasRect>();
    return object;
}

Canvas& CreateCanvas(std::string name, int sortingOrder) {
    auto& object = CreateCanvasObject(std::move(name), nullptr);
    return object.AddComponent<Canvas>([=](Canvas& canvas) { canvas.sortingOrder = sortingOrder; });
}

std::optional<Vector2> FindTapPoint(const CanvasRect& control) {
    auto* selectable = control.GetComponent<Selectable>();
    if (selectable && !selectable->IsInteractable()) return {};
    // Tries the middle first, then a few points around it, in case something covers the middle.
    const Rect area = control.LocalRect();
    const Rect screen{0, 0, ScreenPainter().size.x, ScreenPainter().size.y};
    for (float y : {0.5f, 0.25f, 0.75f}) {
        for (float x : {0.5f, 0.25f, 0.75f, 0.1f, 0.9f}) {
            const Vector2 place(
                control.transform.TransformPoint({area.x + area.width * x, area.y + area.height * y, 0}));
            if (!screen.Contains(place)) continue;
            const GameObject* touched = Canvases().TopmostAt(place);
            if (touched && touched->GetTransform().IsChildOf(control.transform)) return place;
        }
    }
    return {};
}

std::optional<Vector2> FindTapPoint(std::string_view name) {
    for (const CanvasRect* rect : Canvases().ControlsNamed(name))
        if (const auto place = FindTapPoint(*rect)) return place;
    return {};
}

}  // namespace engine
