#pragma once

#include "engine/render/Graphics.h"

namespace game::TarnwickOnline {

// Switches the effects over the picture as this device's player wants them for matches in rooms. Afterwards they are as
// before.
class bl_PostProcessEffects : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnEffectChange(bool aberration, bool antialiasing, bool bloom, bool occlusion, bool motionBlur);

    PostEffects before;
};

}  // namespace game::TarnwickOnline
