#pragma once

#include "engine/physics/Collider.h"

namespace game {

// A cash machine of the role-play city. It has an offer for the player who walks up to it.
class ATM : public Component {
public:
    Ref<Collider> _trigger;

    void ShowOffer();
    void HideOffer();
    void Enable() { Switch(true); }
    void Disable() { Switch(false); }

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    void Switch(bool on);

    bool _enabled = true;
};

}  // namespace game
