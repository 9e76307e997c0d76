#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/ui/CanvasGroup.h"

namespace game::TarnwickOnline {

// The region in the multiplayer window. It fades in once the region is known, and a popup covers the window while the
// player changes it.
class RegionSwitcher : public Component {
public:
    Ref<CanvasGroup> canvasGroup;
    bool BlockCanvasGroup = false;  // true: visible from the start

    void Start() override;
    void Update() override;

private:
    Routine Appear();
};

}  // namespace game::TarnwickOnline
