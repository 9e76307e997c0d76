#pragma once

#include "engine/math/Geometry.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

// The flag of a team. Players of the other one take it by touching it and bring it to their own. It lies where its
// carrier falls, until somebody takes it on or home.
class bl_FlagPoint : public Component {
public:
    enum class FlagState { InHome, PickUp, Captured, Dropped };

    Team flagTeam = Team::Team1;
    Pose home;              // taken from where it stands at first
    float ReturnTime = 20;  // seconds that it lies there before it goes home by itself

    FlagState State() const { return state; }
    int Carrier() const { return carrier; }  // the view of his body; 0: nobody has it
    bool IsHome() const { return state == FlagState::InHome; }
    bool CanBePickedUpBy(const Player& player) const;

    // What the controller hears for all devices.
    void OnPickup(Player& player, int viewID);
    void OnCapture(Player& player);
    void Recover(Player& player);
    void DropFlag(Vector3 place);
    void SetFlagToOrigin();
    void SetFlagToCarrier(int viewID);
    bool IsCarriedBy(int player) const;

    // The own player brings it home. Every frame.
    void HandleFlagCapture();
    // A new host counts the time from now on.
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
    double lies = 0;     // since when, in game time
    bool asked = false;  // the others have not heard it yet
};

}  // namespace game::TarnwickOnline
