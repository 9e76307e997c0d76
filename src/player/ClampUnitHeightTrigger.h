#pragma once

#include "engine/base/Component.h"
#include "engine/physics/Collider.h"

namespace game {

// A zone in which only actors up to a height hunt the player: taller ones do not fit.
class ClampUnitHeightTrigger : public Component {
public:
    float maxHeight = 2.5f;  // metres

    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Update() override;

private:
    void SetFree();

    bool limits = false;
    double lastSeen = 0;  // the player, in it
};

}  // namespace game
