#pragma once

// No scene of the game has it.

#include "core/GameObjectType.h"
#include "engine/ui/CanvasRect.h"

namespace game {

class MainKelvaryPanel;

// Gives a rectangle other margins while one tab of the spawn panel is open.
class ResizeRectIfChapterIs : public Component {
public:
    // Lower left and upper right corner, seen from the anchors.
    struct Offsets {
        Vector2 min, max;
    };

    Ref<MainKelvaryPanel> _panel;  // at first the one above
    Ref<CanvasRect> _target;       // at first the own one
    ChapterType _chapterType = ChapterType::Buildings;
    bool _rememberDefaultOnAwake = true;
    Offsets _default, _targetOffsets;

    void Wake() override;
    void OnEnable() override { Apply(true); }
    void Update() override { Apply(false); }

private:
    void Apply(bool force);

    bool _isApplied = false;
};

}  // namespace game
