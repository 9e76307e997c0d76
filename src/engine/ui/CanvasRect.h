#pragma once

#include <optional>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"

namespace engine {

class Canvas;

// The rectangle of an object on a canvas. It hangs on its parent's rectangle by two anchors (0 to 1 across the parent):
// where they are one point, the rectangle keeps its size; where they differ, it stretches with the parent.
//
// Lengths are canvas units: 1280 x 720 of them fit on every screen. x goes right, y up. The transform's scale and
// rotation work about the pivot; a position that is written to the transform moves the rectangle.
class CanvasRect : public Component {
public:
    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);
    Vector2 Pivot() const { return pivot; }  // 0 to 1 across the own rectangle
    void SetPivot(Vector2 newPivot);
    // From the anchors to the pivot.
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 position);
    // The size, less the distance of the anchors.
    Vector2 SizeDelta() const { return sizeDelta; }
    void SetSizeDelta(Vector2 delta);

    // Hangs on one point of the parent, by the same point of its own: {1, 1} is the upper right corner.
    void Pin(Vector2 point, Vector2 position, Vector2 size);
    // Fills the parent, with these margins.
    void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);

    // As it is now: changes of this frame are taken in first.
    Vector2 Size() const;
    void SetSize(Vector2 size);
    Rect LocalRect() const;                             // round the pivot
    void GetWorldCorners(Vector3 (&corners)[4]) const;  // lower left, upper left, upper right, lower right
    // From a point of the screen, in pixels, to one round the pivot.
    Vector2 ScreenToLocal(Vector2 screenPoint) const;
    bool ContainsScreenPoint(Vector2 screenPoint) const;

    Canvas* GetCanvas() const;  // null outside one

    void OnEnable() override { Changed(); }
    void OnDisable() override { Changed(); }
    void OnParentChanged() override { Changed(); }
    // Tells the canvas that something has to be arranged anew.
    void Changed() const;

    CanvasRect() = default;
    CanvasRect(const CanvasRect& original);

private:
    friend class Canvas;
    friend class CanvasLayout;

    Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f};
    Vector2 pivot{0.5f, 0.5f};
    Vector2 anchoredPosition;
    Vector2 sizeDelta{100, 100};

    Vector2 size{100, 100};         // as it was last arranged
    std::optional<Vector3> placed;  // the transform's local position as it was last arranged
};

}  // namespace engine
