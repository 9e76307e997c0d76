#include "player/PositionSwitcher.h"

#include "content/CoroutineRunner.h"
#include "engine/anim/Tween.h"
#include "engine/base/Coroutine.h"
#include "engine/ui/Widgets.h"

namespace game {

using Veltro::Server::API::CoroutineRunner;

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

void PositionSwitcher::HideWithAutoDisable() {
    if (isOpened) Switch(false, [this] { gameObject.SetActive(false); });
}

void PositionSwitcher::ShowFor(float seconds) {
    gameObject.SetActive(true);
    showing.Stop();
    showing = CoroutineRunner::Instance().StartRoutine(OpenAndClose(Ref<PositionSwitcher>(this), seconds));
}

Routine PositionSwitcher::OpenAndClose(Ref<PositionSwitcher> panel, float seconds) {
    panel->Switch(true);
    co_await Seconds(seconds);
    if (panel) panel->Switch(false);
}

}  // namespace game
