#pragma once

#include <memory>

#include "core/IInteractable.h"
#include "engine/base/Component.h"
#include "modes/party/steal/Participants.h"
#include "modes/party/steal/StealMode_PlayerInfo.h"

namespace game {
class LocalPlayer;
}

namespace game::Logic::StealMode {

// Lets the local player take part: gives him the first base, lets him carry figures, and lets bots knock him down.
class Player_BotTarget : public Component, public IBotTarget, public IBrainrotHolder, public IStealModePlayer {
public:
    float _size = 1;
    Ref<Transform> _grabPoint;  // in front of the camera

    static Player_BotTarget* Instance();  // on the player's body; null while there is none

    StealMode_PlayerInfo* PlayerInfo() const override { return playerInfo.get(); }
    Transform& TargetTransform() override { return transform; }
    float Size() const override { return _size; }
    bool IsStunned() const override { return stunned; }
    void OnHit(Vector3 direction) override;
    void FinishStun();

    Brainrot* HeldBrainrot() const override { return held.Get(); }
    void GrabBrainrot(Brainrot& figure) override;
    void ReleaseBrainrotToLastSpot() override;
    void ReleaseBrainrotToNewSpot() override;
    void ClearHeldBrainrot() override { held = {}; }
    void OnCameUpTo(Common::IInteractable& thing);  // offers a figure that is in front of the player

    void Start() override;
    void Update() override;

private:
    void OnLeft(Common::IInteractable& thing);
    void OnPlayerDied(LocalPlayer&) { ReleaseBrainrotToLastSpot(); }

    static constexpr float safeAfterStun = 0.2f;  // seconds

    std::shared_ptr<StealMode_PlayerInfo> playerInfo;
    Ref<Brainrot> held;
    bool stunned = false;
    // Game time from which bots can hit the player again; below 0 while he still lies on the ground.
    double hittableAgain = -1;
};

}  // namespace game::Logic::StealMode
