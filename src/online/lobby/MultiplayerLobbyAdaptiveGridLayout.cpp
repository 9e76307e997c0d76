#include "online/lobby/MultiplayerLobbyAdaptiveGridLayout.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Transform.h"

namespace game::TarnwickOnline {

void MultiplayerLobbyAdaptiveGridLayout::EnsureInitialized() {
    if (_gridLayoutGroup) return;
    _gridLayoutGroup = GetComponent<GridLayout>();
    if (!_gridLayoutGroup) return;
    const GridLayout& grid = *_gridLayoutGroup;
    _referenceCellSize = grid.cellSize;
    _referenceSpacing = {grid.spacing, grid.rowSpacing};
    left = grid.left;
    right = grid.right;
    top = grid.top;
    bottom = grid.bottom;
}

Vector2 MultiplayerLobbyAdaptiveGridLayout::Dimensions(const GridLayout& grid, int children) {
    const int square = int(std::nearbyint(std::sqrt(float(children))));
    const int columns = std::max(1, grid.columns > 0 ? grid.columns : square);
    return {float(columns), float((children + columns - 1) / columns)};
}

void MultiplayerLobbyAdaptiveGridLayout::Refresh() {
    EnsureInitialized();
    if (!_gridLayoutGroup) return;
    const Vector2 size = GetComponent<CanvasRect>()->Size();
    if (size.x <= 0 || size.y <= 0) return;
    const auto children = int(std::ranges::count_if(transform.Children(), [](const Transform* child) {
        const auto* element = child->GetComponent<LayoutElement>();
        return child->gameObject.ActiveSelf() && !(element && element->ignoresLayout);
    }));
    if (children == 0) return;
    if (_referenceRectSize == Vector2::Zero) _referenceRectSize = size;
    const bool isSameSize =
        std::abs(size.x - _lastRectSize.x) <= SizeEpsilon && std::abs(size.y - _lastRectSize.y) <= SizeEpsilon;
    if (isSameSize && children == _lastChildCount) return;
    _lastRectSize = size;
    _lastChildCount = children;

    GridLayout& grid = *_gridLayoutGroup;
    const Vector2 count = Dimensions(grid, children);
    const Vector2 needed =
        _referenceCellSize * count + Vector2(left + right, top + bottom) + _referenceSpacing * (count - Vector2::One);
    const auto scaleOf = [&](float now, float reference, float wanted) {
        const float scale = std::min(now / std::max(reference, 1.0f), now / wanted);
        return std::max(_allowUpscale ? scale : std::min(scale, 1.0f), _minimumScale);
    };
    const Vector2 scale{scaleOf(size.x, _referenceRectSize.x, needed.x),
                        scaleOf(size.y, _referenceRectSize.y, needed.y)};
    const auto scaled = [](float value, float by) { return std::max(std::nearbyint(value * by), 0.0f); };
    grid.cellSize = {std::max(scaled(_referenceCellSize.x, scale.x), 1.0f),
                     std::max(scaled(_referenceCellSize.y, scale.y), 1.0f)};
    grid.spacing = scaled(_referenceSpacing.x, scale.x);
    grid.rowSpacing = scaled(_referenceSpacing.y, scale.y);
    if (_scalePadding) {
        grid.left = scaled(left, scale.x);
        grid.right = scaled(right, scale.x);
        grid.top = scaled(top, scale.y);
        grid.bottom = scaled(bottom, scale.y);
    }
    GetComponent<CanvasRect>()->Changed();
}

}  // namespace game::TarnwickOnline
