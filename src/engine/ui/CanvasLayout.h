#pragma once

#include "engine/ui/CanvasRect.h"
#include "engine/ui/LayoutGroup.h"

namespace engine {

// Gives every rectangle of a canvas its size and place.
class CanvasLayout {
public:
    // Arranges the whole canvas. `root` is its own rectangle, which gets this size.
    static void Arrange(CanvasRect& root, Vector2 size);

private:
    static void ArrangeChildren(CanvasRect& rect);
    static void ArrangeLinear(CanvasRect& rect, LinearLayout& group, bool vertical);
    static void ArrangeGrid(CanvasRect& rect, GridLayout& group);
    static void PlaceByAnchors(CanvasRect& rect, const CanvasRect& parent);
    static void PutAt(CanvasRect& rect, const CanvasRect& parent, Vector2 corner, Vector2 size);
    static void Place(CanvasRect& rect, const CanvasRect& parent);

    static std::vector<CanvasRect*> ChildrenOf(const CanvasRect& rect, bool inLayout);
    static Vector2 WantedSize(const CanvasRect& rect, float width);
    static Vector2 WantedByChildren(const CanvasRect& rect, const LayoutGroup& group, float width);
    static int ColumnsOf(const GridLayout& group, float width);
    static Vector2 CellSizeOf(const GridLayout& group, float width);
};

}  // namespace engine
