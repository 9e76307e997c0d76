#pragma once

#include "engine/ui/LayoutGroup.h"

namespace game::TarnwickOnline {

// Keeps the cards of a grid readable on every screen, by scaling them with the space that the grid has. Add it to the
// object of the grid, whose values must fit the size that its rectangle has at first.
class MultiplayerLobbyAdaptiveGridLayout : public Component {
public:
    float _minimumScale = 0.1f;
    bool _allowUpscale = true;
    bool _scalePadding = true;

    void Refresh();

    void OnEnable() override { Refresh(); }
    void LateUpdate() override { Refresh(); }

private:
    static constexpr float SizeEpsilon = 0.5f;

    void EnsureInitialized();
    static Vector2 Dimensions(const GridLayout& grid, int children);  // columns and rows

    Ref<GridLayout> _gridLayoutGroup;
    Vector2 _referenceRectSize, _referenceCellSize, _referenceSpacing;
    float left = 0, right = 0, top = 0, bottom = 0;  // padding of the grid at its first size
    Vector2 _lastRectSize{-1, -1};
    int _lastChildCount = -1;
};

}  // namespace game::TarnwickOnline
