#pragma once

#include "engine/ui/Graphic.h"

namespace game {

// The crosshair of the tool gun in a room. Its colour tells whether the player aims at something that the tool could
// work on.
class ToolGunCrosshair : public Component {
public:
    Color AvailableTarget = Color::White, UnavailableTarget = Color::White;
    Ref<Graphic> Holder;

    void SetTargetStatus(bool available);

    void OnEnable() override { SetTargetStatus(false); }
    void Update() override;
};

}  // namespace game
