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

// A click changes between at most 30 and 60 pictures a second. The default is 60 here, on a phone 30.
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
