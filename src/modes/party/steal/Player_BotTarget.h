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

// Lets the player take part: he has the first base, carries figures away, and is knocked down by bots.
class Player_BotTarget : public Component, public IBotTarget, public IBrainrotHolder, public IStealModePlayer {
public:
    float _size = 1;
    Ref<Transform> _grabPoint;  // before his eyes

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

    void Start() override;
    void Update() override;

private:
    // He has come up to something, or left it.
    void OnCameUpTo(Common::IInteractable& thing);
    void OnLeft(Common::IInteractable& thing);
    void OnPlayerDied(LocalPlayer&) { ReleaseBrainrotToLastSpot(); }

    static constexpr float safeAfterStun = 0.2f;  // seconds

    std::shared_ptr<StealMode_PlayerInfo> playerInfo;
    Ref<Brainrot> held;
    bool stunned = false;
    double hittableAgain = -1;  // game time; below 0: he still lies
};

}  // namespace game::Logic::StealMode
