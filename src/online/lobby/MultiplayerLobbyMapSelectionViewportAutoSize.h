#pragma once

#include "engine/ui/CanvasRect.h"

namespace game::TarnwickOnline {

// Makes the visible part of a row as wide as the row, but no wider than the parent.
class MultiplayerLobbyMapSelectionViewportAutoSize : public Component {
public:
    Ref<CanvasRect> _contentRoot;  // takes the size of its contents
    float _extraWidth = 0, _minWidth = 0;

    void Refresh();

    void LateUpdate() override { Refresh(); }
};

}  // namespace game::TarnwickOnline
