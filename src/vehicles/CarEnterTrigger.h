#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

// Where the player can get into a vehicle, or onto an actor.
class CarEnterTrigger : public Component {
public:
    bool isAds = false;  // costs an ad
    bool isPublicTransport = false;
    Ref<Transform> ExitPosition;
    std::vector<Ref<GameObject>> disableOnExit;

    bool playerIn = false;  // the player stands in the zone

    bool TryEnterCar();  // not in the middle of an action, and not without a free seat
    void DisableButton();
    void Enable() { gameObject.SetActive(true); }
    void Disable() { gameObject.SetActive(false); }
    void DisableObjectsOnCarExited();

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
};

}  // namespace game
