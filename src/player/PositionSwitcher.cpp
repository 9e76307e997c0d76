#include "player/PositionSwitcher.h"

#include "engine/anim/Tween.h"
#include "engine/ui/Widgets.h"

namespace game {

void PositionSwitcher::Switch(bool open, std::function<void()> onComplete, float seconds) {
    if (open) gameObject.SetActive(true);
    CanvasRect& rect = *GetComponent<CanvasRect>();
    rect.SetAnchoredPosition(open ? closedPos : openPos);
    Tweens::Slide(rect, open ? openPos : closedPos, seconds == 0 ? transitionTime : seconds)
        .Ease(ease)
        .OnComplete([this, open, onComplete] {
            if (onComplete) onComplete();
            isOpened = open;
        });
}

}  // namespace game
