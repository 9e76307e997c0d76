#pragma once

#include <functional>

#include "engine/anim/Ease.h"
#include "engine/base/Component.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

// Fades a panel in or out. Each fade begins fully closed or fully open, whatever the panel's alpha was.
class AlphaSwitcher : public Component {
public:
    float openAlpha = 1, closedAlpha = 0;
    float transitionTime = 0.25f;  // seconds
    engine::Ease ease = engine::Ease::OutQuad;

    void SetAlpha(float alpha);
    void Switch(bool open, std::function<void()> onComplete = {});

private:
    CanvasGroup& Group();
    Ref<CanvasGroup> group;
};

}  // namespace game
