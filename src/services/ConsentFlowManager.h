#pragma once

#include "engine/base/Component.h"

namespace game {

// Starts the services for attribution and ads without asking for the player's consent, since no data leaves the device.
// Real services would need his consent first.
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
