#pragma once

// No scene of the game has this component.

#include "core/GameObjectType.h"
#include "engine/ui/CanvasRect.h"

namespace game {

class MainKelvaryPanel;

// Gives a rectangle other margins while one tab of the spawn panel is open.
class ResizeRectIfChapterIs : public Component {
public:
    // Lower left and upper right corner, relative to the anchors.
    struct Offsets {
        Vector2 min, max;
    };

    Ref<MainKelvaryPanel> _panel;  // if not set: the one above this object
    Ref<CanvasRect> _target;       // if not set: the one on this object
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
