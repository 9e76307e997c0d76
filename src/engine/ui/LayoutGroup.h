#pragma once

#include "engine/ui/CanvasRect.h"

namespace engine {

// Arranges the active children of its object, in their order.
class LayoutGroup : public Component {
public:
    float left = 0, right = 0, top = 0, bottom = 0;  // margins that stay free
    float spacing = 0;
    Vector2 alignment{0, 1};  // of the children within the free space: 0 is left and low, 1 right and high
};

// Arranges its children in a row or a column.
class LinearLayout : public LayoutGroup {
public:
    // Gives the children the size that they ask for. Otherwise they keep theirs.
    bool controlsWidth = false, controlsHeight = false;
    // Shares out the free space among the children.
    bool expandsWidth = false, expandsHeight = false;
};
class HorizontalLayout : public LinearLayout {};
class VerticalLayout : public LinearLayout {};

// Arranges its children in rows of equal cells.
class GridLayout : public LayoutGroup {
public:
    Vector2 cellSize{100, 100};
    float rowSpacing = 0;
    int columns = 0;          // 0: as many as fit
    bool fillsWidth = false;  // the cells grow until a row fills the width
};

// The sizes that an object asks a LayoutGroup above it for. Values below 0 leave it to the object's contents.
class LayoutElement : public Component {
public:
    bool ignoresLayout = false;
    Vector2 minSize{-1, -1};
    Vector2 preferredSize{-1, -1};
    Vector2 flexible{-1, -1};  // share of the free space
};

// Gives its rectangle the size that its contents need.
class SizeFitter : public Component {
public:
    bool fitsWidth = false, fitsHeight = true;
};

}  // namespace engine
