#pragma once

// No scene of the game has this component: the players of rooms are in online/session/.

#include "engine/audio/AudioListener.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeListener.h"
#include "weapons/ArmedCharacter.h"

namespace game {
class GravyButton;
}

namespace game::OmbrevoCOnline::Kestrune {

class Movement;

// The first-person character of a player in a room. Every device has a copy of it. Only the copy on the owner's device
// reads input, moves and fires; the others show his place and his weapon.
class Character : public Ombrevo::Kestrune::ArmedCharacter, public Streamed, public RealtimeListener {
public:
    static Character* Instance() { return instance->Get(); }  // this device's player; null if there is none

    Ref<NetworkView> NetView;
    Ref<Movement> MovementController;
    Ref<ReverbZone> AudioReverb;  // around the player's own ears

    // Begins to change to the weapon at this position of the inventory.
    void OnTryInventoryNext(int position);
    bool CanChangeWeapon() const override;  // always true for other players' characters

    void OnTryFire(FireButtonPressedState state) override;
    void OnTryInspect(const ActionContext& context) override;
    void OnLook(Vector2 input) override;
    // Sends the position of a newly taken weapon, or -1 if it has not changed since the last message.
    void Stream(NetworkStream& stream) override;
    void OnPlayerEntered(Player& newcomer) override;

    void Wake() override;
    void OnEnable() override;

protected:
    void Fire() override;
    float LookSensitivity() const override;
    bool ShowsItsView() const override { return IsOwn(); }

private:
    bool IsOwn() const { return !NetView || NetView->IsMine(); }
    Routine Equip(int position);
    void HandOverControls(int position) const;
    Routine ReloadAutomatically();
    void BecomeCopy();

    static inline Static<Ref<Character>> instance;

    int _changeWeaponToId = -1;  // position that has to be sent; -1: none
    int takenPosition = -1;      // position that was requested last
    RoutineHandle changing;
};

}  // namespace game::OmbrevoCOnline::Kestrune
