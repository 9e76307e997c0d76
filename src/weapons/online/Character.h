#pragma once

// No scene of the game has it: players of rooms are in online/session/.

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

// The first-person character of a player in a room. Every device has a copy of it. Only its owner's reads input, moves
// and fires; the others show where he is and which weapon he holds.
class Character : public Ombrevo::Kestrune::ArmedCharacter, public Streamed, public RealtimeListener {
public:
    static Character* Instance() { return instance->Get(); }  // the own player's; null without one

    Ref<NetworkView> NetView;
    Ref<Movement> MovementController;
    Ref<ReverbZone> AudioReverb;  // round his own ears

    // Begins to take the weapon at this position of the inventory.
    void OnTryInventoryNext(int position);
    bool CanChangeWeapon() const override;  // always true for the copies of others

    void OnTryFire(FireButtonPressedState state) override;
    void OnTryInspect(const ActionContext& context) override;
    void OnLook(Vector2 input) override;
    // The position that its owner has taken since the last message, -1 for none.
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

    int _changeWeaponToId = -1;  // to be sent
    int takenPosition = -1;      // the last one that was asked for
    RoutineHandle changing;
};

}  // namespace game::OmbrevoCOnline::Kestrune
