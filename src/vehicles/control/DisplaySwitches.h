#pragma once

#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"

namespace game::Trundor {

// Buttons that let a driver change two of the settings in ScreenSettings.

// A click takes the next quality of the picture.
class QualitySwitch : public Component, public HandlesClick {
public:
    Ref<Text> CurrentFpsText;

    void OnEnable() override;
    void Start() override;
    void OnPointerClick(Pointer& pointer) override;
};

// Switches the limit of frames a second between 30 and 60 when it is clicked. The default is 60 on a computer and 30 on
// a phone.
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
