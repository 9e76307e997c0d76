#pragma once

#include "engine/ui/Graphic.h"
#include "player/CharacterHealth.h"

namespace game {

// A red arc round the crosshair that points to the last attacker. It turns with the player's view and fades.
class DamageDirection : public Graphic {
public:
    float radius = 130, width = 22;  // canvas units
    float seconds = 1.5f;

    void OnEnable() override;
    void OnDisable() override;
    void Paint(CanvasBrush& brush) override;

private:
    void Point(const DamageReport& report);

    Vector3 source;
    double shownUntil = 0;  // game time
};

}  // namespace game
