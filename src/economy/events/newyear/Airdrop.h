#pragma once

#include "economy/events/FallingCrate.h"

namespace engine {
class Collider;
}

namespace game::NYEvent2025 {

class AirdropPanel;

// A crate with snowballs. When the player walks up to it, a window asks how he wants to take them.
class Airdrop : public FallingCrate {
public:
    Ref<Collider> _triggerCollider;

    void Initialize(int lootAmount, Ref<AirdropPanel> panel);

    void Update() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

protected:
    void OnLanded() override;

private:
    Ref<AirdropPanel> _airdropPanel;
    int _lootReward = 0;
    bool _shownPanel = false;
};

}  // namespace game::NYEvent2025
