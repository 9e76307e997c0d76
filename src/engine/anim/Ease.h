#pragma once

namespace engine {

// The ways in which a movement gains and loses speed. "In" starts slowly, "Out" ends slowly; Back overshoots, Elastic
// swings.
enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce,
};

// Returns how far the movement is when the part `t` of its time, 0 to 1, has passed.
float Eased(Ease ease, float t);

}  // namespace engine
