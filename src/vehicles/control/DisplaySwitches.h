#pragma once

#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"

namespace game::Trundor {

// A click takes the next quality of the picture, which is remembered.
class QualitySwitch : public Component, public HandlesClick {
public:
    Ref<Text> CurrentFpsText;

    void Start() override;
    void OnPointerClick(Pointer& pointer) override;

private:
    void Apply(int quality);
};

// A click changes between at most 30 and 60 pictures a second.
class TargetFrameSwitch : public Component, public HandlesClick {
public:
    Ref<Text> CurrentFpsText;

    void Start() override;
    void OnPointerClick(Pointer& pointer) override;

private:
    void Apply(int framesPerSecond);
};

}  // namespace game::Trundor
