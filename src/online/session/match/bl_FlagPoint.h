#pragma once

#include "engine/math/Geometry.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

// The flag of a team. Players of the other team take it by touching it and bring it to their own flag. It lies where
// its carrier dies, until another player takes it on or home.
class bl_FlagPoint : public Component {
public:
    enum class FlagState { InHome, PickUp, Captured, Dropped };

    Team flagTeam = Team::Team1;
    Pose home;              // where the flag stands at first
    float ReturnTime = 20;  // seconds that a dropped flag lies before it goes home by itself

    FlagState State() const { return state; }
    int Carrier() const { return carrier; }  // view of the carrier's body; 0: nobody has the flag
    bool IsHome() const { return state == FlagState::InHome; }
    bool CanBePickedUpBy(const Player& player) const;

    // Called by bl_CaptureOfFlag on all devices.
    void OnPickup(Player& player, int viewID);
    void OnCapture(Player& player);
    void Recover(Player& player);
    void DropFlag(Vector3 place);
    void SetFlagToOrigin();
    void SetFlagToCarrier(int viewID);
    bool IsCarriedBy(int player) const;

    // Called every frame. Reports that this device's player has brought the flag home.
    void HandleFlagCapture();
    // A new host counts ReturnTime from now on.
    void CountAgain();

    void Wake() override;
    void OnTriggerEnter(Collider& other) override;
    void LateUpdate() override;

private:
    void ChangeFlagState(FlagState newState) const;
    void SendDrop() const;
    void OnLocalPlayerDeath();
    void WatchAsHost();

    FlagState state = FlagState::InHome;
    int carrier = 0;
    double lies = 0;     // game time at which the flag was dropped
    bool asked = false;  // this host has sent a message about the flag that has not arrived yet
};

}  // namespace game::TarnwickOnline
