#include "catalogue/ResizeRectIfChapterIs.h"

#include "catalogue/MainKelvaryPanel.h"

namespace game {

void ResizeRectIfChapterIs::Wake() {
    if (!_panel) _panel = Ref<MainKelvaryPanel>(GetComponentInParent<MainKelvaryPanel>(true));
    if (!_target) _target = Ref<CanvasRect>(GetComponent<CanvasRect>());
    if (_target && _rememberDefaultOnAwake) {
        const Vector2 min = _target->AnchoredPosition() - _target->SizeDelta() * _target->Pivot();
        _default = {min, min + _target->SizeDelta()};
    }
    Apply(true);
}

void ResizeRectIfChapterIs::Apply(bool force) {
    if (!_panel || !_target) return;
    const bool applied = _panel->CurrentChapter == _chapterType;
    if (!force && applied == _isApplied) return;
    _isApplied = applied;
    const Offsets& offsets = applied ? _targetOffsets : _default;
    _target->SetSizeDelta(offsets.max - offsets.min);
    _target->SetAnchoredPosition(offsets.min + _target->SizeDelta() * _target->Pivot());
}

}  // namespace game
