#pragma once

#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"

namespace game::Trundor {

// At the wheel the player changes two of the settings of his screen, too: see ScreenSettings.

// A click takes the next quality of the picture.
class QualitySwitch : public Component, public HandlesClick {
public:
    Ref<Text> CurrentFpsText;

    void OnEnable() override;
    void Start() override;
    void OnPointerClick(Pointer& pointer) override;
};

// A click changes between at most 30 and 60 pictures a second. Whoever has chosen nothing gets 60 here, on a phone 30.
class TargetFrameSwitch : public Component, public HandlesClick {
public:
    Ref<Text> CurrentFpsText;

    void OnEnable() override;
    void Start() override;
    void OnPointerClick(Pointer& pointer) override;

private:
    void Set(int framesPerSecond, bool save);
};

}  // namespace game::Trundor
