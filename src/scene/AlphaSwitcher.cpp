#include "scene/AlphaSwitcher.h"

#include "engine/anim/Tween.h"
#include "engine/ui/Widgets.h"

namespace game {

CanvasGroup& AlphaSwitcher::Group() {
    if (!group) group = Ref<CanvasGroup>(GetComponent<CanvasGroup>());
    return *group;
}

void AlphaSwitcher::SetAlpha(float alpha) { Group().alpha = alpha; }

void AlphaSwitcher::Switch(bool open, std::function<void()> onComplete) {
    Tweens::Kill(Group());
    SetAlpha(open ? closedAlpha : openAlpha);
    Tweens::Fade(Group(), open ? openAlpha : closedAlpha, transitionTime).Ease(ease).OnComplete([onComplete] {
        if (onComplete) onComplete();
    });
}

}  // namespace game
