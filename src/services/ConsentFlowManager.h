#pragma once

#include "engine/base/Component.h"

namespace game {

// Starts the services for attribution and ads. The player's consent counts as given: nothing leaves the device. Real
// services need his answer first.
class ConsentFlowManager : public Component {
public:
    void ResolveConsentAndStart();
    void OnMaxInitialized();

    void Wake() override { gameObject.KeepAcrossScenes(); }
    void OnEnable() override;
    void OnDisable() override;
    void Start() override;

private:
    bool _consentResolved = false;
};

}  // namespace game
