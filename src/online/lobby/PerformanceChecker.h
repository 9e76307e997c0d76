#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"

namespace game::TarnwickOnline {

// Measures the ping and frame rate of a match on this device, and reports each of them once in a match if it is poor.
class PerformanceChecker : public Component {
public:
    static constexpr int MAX_PING_VALUE = 150;  // milliseconds
    static constexpr float MIN_FPS_VALUE = 20;

    static inline Static<int> PING{0};
    static inline Static<float> FPS{0.0f};

    void Start() override { StartRoutine(Check()); }
    void Update() override;

private:
    Routine Check();

    float frameSeconds = 0;  // length of a frame, smoothed
};

}  // namespace game::TarnwickOnline
