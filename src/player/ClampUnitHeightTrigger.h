#pragma once

#include "engine/base/Component.h"
#include "engine/physics/Collider.h"

namespace game {

// A zone in which only actors up to `maxHeight` hunt the player, since taller ones don't fit in.
class ClampUnitHeightTrigger : public Component {
public:
    float maxHeight = 2.5f;  // metres

    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Update() override;

private:
    void SetFree();

    bool limits = false;
    double lastSeen = 0;  // game time at which the player was last in the zone
};

}  // namespace game
