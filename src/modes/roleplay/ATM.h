#pragma once

#include "modes/roleplay/PlayerZone.h"

namespace game {

// A cash machine of the role-play city. Shows its offer to a player who walks up to it.
class ATM : public PlayerZone {
public:
    void ShowOffer();
    void HideOffer();
    void Enable() { Switch(true); }
    void Disable() { Switch(false); }

protected:
    void OnPlayerEntered() override { ShowOffer(); }
    void OnPlayerLeft() override { HideOffer(); }

private:
    void Switch(bool on);
};

}  // namespace game
