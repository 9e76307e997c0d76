#pragma once

#include <optional>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"

namespace engine {

class Canvas;

// The rectangle of an object on a canvas. It hangs on its parent's rectangle by two anchors, which are points of the
// parent (0 to 1). If both are the same point, the rectangle keeps its size; if they differ, it stretches with the
// parent.
//
// Lengths are canvas units: 1280 x 720 of them fit on every screen. x goes right, y up. The transform scales and
// rotates the rectangle about its pivot; setting the transform's position moves the rectangle.
class CanvasRect : public Component {
public:
    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);
    Vector2 Pivot() const { return pivot; }  // point of the rectangle itself, 0 to 1
    void SetPivot(Vector2 newPivot);
    // Distance from the anchors to the pivot.
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 position);
    // Size minus the distance between the two anchors.
    Vector2 SizeDelta() const { return sizeDelta; }
    void SetSizeDelta(Vector2 delta);

    // Fastens `point` of the rectangle to the same point of the parent: {1, 1} is the upper right corner.
    void Pin(Vector2 point, Vector2 position, Vector2 size);
    // Makes the rectangle fill its parent, except for these margins.
    void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);

    // Returns the current size: if anything has changed in this frame, the canvas is arranged first.
    Vector2 Size() const;
    void SetSize(Vector2 size);
    Rect LocalRect() const;                             // relative to the pivot
    void GetWorldCorners(Vector3 (&corners)[4]) const;  // lower left, upper left, upper right, lower right
    // Converts a point of the screen, in pixels, to one relative to the pivot.
    Vector2 ScreenToLocal(Vector2 screenPoint) const;
    bool ContainsScreenPoint(Vector2 screenPoint) const;

    Canvas* GetCanvas() const;  // null if the object is on no canvas

    void OnEnable() override { Changed(); }
    void OnDisable() override { Changed(); }
    void OnParentChanged() override { Changed(); }
    // Makes the canvas arrange its rectangles again before they are used next.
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

    Vector2 size{100, 100};         // at the last arrangement
    std::optional<Vector3> placed;  // local position of the transform at the last arrangement
};

}  // namespace engine
