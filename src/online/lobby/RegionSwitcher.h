#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/ui/CanvasGroup.h"

namespace game::TarnwickOnline {

// The region in the multiplayer window: it appears once one is known, and all waits while the player changes over.
class RegionSwitcher : public Component {
public:
    Ref<CanvasGroup> canvasGroup;
    bool BlockCanvasGroup = false;  // it is there from the start

    void Start() override;
    void Update() override;

private:
    Routine Appear();
};

}  // namespace game::TarnwickOnline
