#include "engine/ui/CanvasLayout.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Transform.h"
#include "engine/ui/Graphic.h"

namespace engine {

namespace {

float& Part(Vector2& v, bool vertical) { return vertical ? v.y : v.x; }
float Part(const Vector2& v, bool vertical) { return vertical ? v.y : v.x; }

}  // namespace

void CanvasLayout::Arrange(CanvasRect& root, Vector2 size) {
    root.size = size;
    ArrangeChildren(root);
}

std::vector<CanvasRect*> CanvasLayout::ChildrenOf(const CanvasRect& rect, bool inLayout) {
    std::vector<CanvasRect*> children;
    for (Transform* child : rect.transform.Children()) {
        if (!child->gameObject.ActiveSelf() || child->gameObject.IsDestroying()) continue;
        auto* childRect = child->GetComponent<CanvasRect>();
        if (!childRect) continue;
        auto* element = child->GetComponent<LayoutElement>();
        if (inLayout != (element && element->ignoresLayout)) children.push_back(childRect);
    }
    return children;
}

void CanvasLayout::ArrangeChildren(CanvasRect& rect) {
    auto* group = rect.GetComponent<LayoutGroup>();
    if (group && !group->Enabled()) group = nullptr;
    if (auto* linear = dynamic_cast<LinearLayout*>(group))
        ArrangeLinear(rect, *linear, dynamic_cast<VerticalLayout*>(group) != nullptr);
    else if (auto* grid = dynamic_cast<GridLayout*>(group))
        ArrangeGrid(rect, *grid);
    for (CanvasRect* child : ChildrenOf(rect, false)) PlaceByAnchors(*child, rect);
    if (!group)
        for (CanvasRect* child : ChildrenOf(rect, true)) PlaceByAnchors(*child, rect);
}

void CanvasLayout::PlaceByAnchors(CanvasRect& rect, const CanvasRect& parent) {
    rect.anchoredPosition = rect.AnchoredPosition();
    const Vector2 span = (rect.anchorMax - rect.anchorMin) * parent.size;
    rect.size = span + rect.sizeDelta;
    if (auto* fitter = rect.GetComponent<SizeFitter>()) {
        if (fitter->fitsWidth) rect.size.x = WantedSize(rect, 0).x;
        if (fitter->fitsHeight) rect.size.y = WantedSize(rect, rect.size.x).y;
        rect.sizeDelta = rect.size - span;
    }
    Place(rect, parent);
    ArrangeChildren(rect);
}

void CanvasLayout::PutAt(CanvasRect& rect, const CanvasRect& parent, Vector2 corner, Vector2 size) {
    rect.anchorMin = rect.anchorMax = {0, 1};
    rect.sizeDelta = rect.size = size;
    rect.anchoredPosition = corner + size * rect.pivot - Vector2(0, parent.size.y);
    Place(rect, parent);
    ArrangeChildren(rect);
}

void CanvasLayout::Place(CanvasRect& rect, const CanvasRect& parent) {
    const Vector2 anchor = rect.anchorMin + (rect.anchorMax - rect.anchorMin) * rect.pivot;
    const Vector2 place = (anchor - parent.pivot) * parent.size + rect.anchoredPosition;
    const Vector3 local{place.x, place.y, rect.transform.LocalPosition().z};
    if (!(local == rect.transform.LocalPosition())) rect.transform.SetLocalPosition(local);
    rect.placed = rect.transform.LocalPosition();
}

// --- The sizes that rectangles ask for ---

Vector2 CanvasLayout::WantedSize(const CanvasRect& rect, float width) {
    Vector2 wanted;
    if (auto* group = rect.GetComponent<LayoutGroup>(); group && group->Enabled()) {
        wanted = WantedByChildren(rect, *group, width > 0 ? width : rect.size.x);
    } else {
        for (Graphic* graphic : rect.GetComponents<Graphic>()) {
            const Vector2 size = graphic->PreferredSize(width);
            wanted = {std::max(wanted.x, size.x), std::max(wanted.y, size.y)};
        }
        if (wanted.x == 0) wanted.x = rect.sizeDelta.x;
        if (wanted.y == 0) wanted.y = rect.sizeDelta.y;
    }
    if (auto* element = rect.GetComponent<LayoutElement>()) {
        if (element->preferredSize.x >= 0) wanted.x = element->preferredSize.x;
        if (element->preferredSize.y >= 0) wanted.y = element->preferredSize.y;
        wanted = {std::max(wanted.x, element->minSize.x), std::max(wanted.y, element->minSize.y)};
    }
    return wanted;
}

Vector2 CanvasLayout::WantedByChildren(const CanvasRect& rect, const LayoutGroup& group, float width) {
    const auto children = ChildrenOf(rect, true);
    const Vector2 edge{group.left + group.right, group.top + group.bottom};
    if (children.empty()) return edge;
    if (auto* grid = dynamic_cast<const GridLayout*>(&group)) {
        const int columns = std::min(ColumnsOf(*grid, width), int(children.size()));
        const int rows = (int(children.size()) + columns - 1) / columns;
        const Vector2 cell = CellSizeOf(*grid, width);
        return edge +
               Vector2(columns * cell.x + (columns - 1) * grid->spacing, rows * cell.y + (rows - 1) * grid->rowSpacing);
    }
    auto& linear = static_cast<const LinearLayout&>(group);
    const bool vertical = dynamic_cast<const VerticalLayout*>(&group) != nullptr;
    Vector2 sum;
    for (CanvasRect* child : children) {
        Vector2 size = child->sizeDelta;
        const bool stretches = linear.controlsWidth && vertical;
        const Vector2 wanted = WantedSize(*child, stretches ? std::max(0.0f, width - edge.x) : size.x);
        if (linear.controlsWidth) size.x = wanted.x;
        if (linear.controlsHeight) size.y = wanted.y;
        Part(sum, vertical) += Part(size, vertical);
        Part(sum, !vertical) = std::max(Part(sum, !vertical), Part(size, !vertical));
    }
    Part(sum, vertical) += group.spacing * float(children.size() - 1);
    return sum + edge;
}

// --- Groups ---

void CanvasLayout::ArrangeLinear(CanvasRect& rect, LinearLayout& group, bool vertical) {
    const auto children = ChildrenOf(rect, true);
    if (children.empty()) return;
    const Vector2 space = rect.size - Vector2(group.left + group.right, group.top + group.bottom);
    const bool controls[2] = {group.controlsWidth, group.controlsHeight};
    const bool expands[2] = {group.expandsWidth, group.expandsHeight};

    std::vector<Vector2> sizes;
    std::vector<float> shares;
    float used = group.spacing * float(children.size() - 1), allShares = 0;
    for (CanvasRect* child : children) {
        Vector2 size = child->sizeDelta;
        if (controls[!vertical]) {  // the width of a text must be known first, as its height depends on it
            float& across = Part(size, !vertical);
            across = expands[!vertical] ? Part(space, !vertical)
                                        : std::min(Part(space, !vertical), Part(WantedSize(*child, 0), !vertical));
        }
        if (controls[vertical]) Part(size, vertical) = Part(WantedSize(*child, size.x), vertical);
        auto* element = child->GetComponent<LayoutElement>();
        const float asked = element ? Part(element->flexible, vertical) : -1;
        const float share = asked >= 0 ? asked : expands[vertical] ? 1 : 0;
        sizes.push_back(size);
        shares.push_back(share);
        used += Part(size, vertical);
        allShares += share;
    }
    float left = Part(space, vertical) - used;
    if (left > 0 && allShares > 0) {
        if (controls[vertical])
            for (size_t i = 0; i < sizes.size(); ++i) Part(sizes[i], vertical) += left * shares[i] / allShares;
        left = controls[vertical] ? 0 : left;
    }
    // Children that keep their size but share the free space stand in the middle of their share.
    const bool spread = left > 0 && allShares > 0;
    float at = vertical ? group.top : group.left;
    if (!spread) at += left * (vertical ? 1 - group.alignment.y : group.alignment.x);
    for (size_t i = 0; i < children.size(); ++i) {
        const float room = spread ? left * shares[i] / allShares : 0;
        at += room / 2;
        const float across = Part(space, !vertical) - Part(sizes[i], !vertical);
        Vector2 corner;
        if (vertical)
            corner = {group.left + across * group.alignment.x, rect.size.y - at - sizes[i].y};
        else
            corner = {at, group.bottom + across * group.alignment.y};
        PutAt(*children[i], rect, corner, sizes[i]);
        at += Part(sizes[i], vertical) + room / 2 + group.spacing;
    }
}

int CanvasLayout::ColumnsOf(const GridLayout& group, float width) {
    if (group.columns > 0) return group.columns;
    const float space = width - group.left - group.right + group.spacing;
    return std::max(1, int((space + 0.01f) / std::max(1.0f, group.cellSize.x + group.spacing)));
}

Vector2 CanvasLayout::CellSizeOf(const GridLayout& group, float width) {
    if (!group.fillsWidth || group.cellSize.x <= 0) return group.cellSize;
    const int columns = ColumnsOf(group, width);
    const float space = width - group.left - group.right - float(columns - 1) * group.spacing;
    return group.cellSize * std::max(0.0f, space / float(columns) / group.cellSize.x);
}

void CanvasLayout::ArrangeGrid(CanvasRect& rect, GridLayout& group) {
    const auto children = ChildrenOf(rect, true);
    const int columns = ColumnsOf(group, rect.size.x);
    const int inRow = std::min(columns, int(children.size()));
    const Vector2 cell = CellSizeOf(group, rect.size.x);
    const float used = inRow * cell.x + (inRow - 1) * group.spacing;
    const float start = group.left + (rect.size.x - group.left - group.right - used) * group.alignment.x;
    for (size_t i = 0; i < children.size(); ++i) {
        const int column = int(i) % columns, row = int(i) / columns;
        PutAt(*children[i], rect,
              {start + column * (cell.x + group.spacing),
               rect.size.y - group.top - cell.y - row * (cell.y + group.rowSpacing)},
              cell);
    }
}

}  // namespace engine
