#pragma once

#include "engine/ui/CanvasRect.h"

namespace engine {

// Arranges the active children of its rectangle, in their order.
class LayoutGroup : public Component {
public:
    float left = 0, right = 0, top = 0, bottom = 0;  // free edge
    float spacing = 0;
    Vector2 alignment{0, 1};  // of the children in the space that is left: 0 is left and low, 1 right and high
};

// In a row or a column.
class LinearLayout : public LayoutGroup {
public:
    // Gives the children the size that they want, instead of leaving them theirs.
    bool controlsWidth = false, controlsHeight = false;
    // Shares out what is left among them.
    bool expandsWidth = false, expandsHeight = false;
};
class HorizontalLayout : public LinearLayout {};
class VerticalLayout : public LinearLayout {};

// In rows of equal cells.
class GridLayout : public LayoutGroup {
public:
    Vector2 cellSize{100, 100};
    float rowSpacing = 0;
    int columns = 0;          // 0: as many as fit
    bool fillsWidth = false;  // the cells grow until a row of them is full
};

// What its object wants of a layout above it. Values below 0 leave it to the contents.
class LayoutElement : public Component {
public:
    bool ignoresLayout = false;
    Vector2 minSize{-1, -1};
    Vector2 preferredSize{-1, -1};
    Vector2 flexible{-1, -1};  // its share of what is left
};

// Gives its rectangle the size of its contents.
class SizeFitter : public Component {
public:
    bool fitsWidth = false, fitsHeight = true;
};

}  // namespace engine
