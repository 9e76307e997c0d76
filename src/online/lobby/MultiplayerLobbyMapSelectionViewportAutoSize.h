#pragma once

#include "engine/ui/CanvasRect.h"

namespace game::TarnwickOnline {

// Makes the window of a row as wide as the row, and at most as wide as what holds it.
class MultiplayerLobbyMapSelectionViewportAutoSize : public Component {
public:
    Ref<CanvasRect> _contentRoot;  // takes the size of its contents
    float _extraWidth = 0, _minWidth = 0;

    void Refresh();

    void LateUpdate() override { Refresh(); }
};

}  // namespace game::TarnwickOnline
