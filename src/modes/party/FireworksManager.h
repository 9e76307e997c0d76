#pragma once

#include <vector>

#include "core/Singleton.h"
#include "modes/party/IFirework.h"
#include "player/ButtonUI.h"

namespace game::Logic::Fireworks {

// Keeps a list of the map's fireworks. A player who stands before one that is not lit yet gets a button that lights
// them all.
class FireworksManager : public NewestSingleton<FireworksManager> {
public:
    Ref<ButtonUI> _activationButton;

    void AddNewFirework(IFirework& firework);
    void AddActivatedFirework(IFirework& firework);
    void RemoveFirework(IFirework& firework);  // removes the firework from the lists only
    // Removes the player's fireworks from the map; those of others stay, and can still be lit.
    void RemoveAllFireworks();
    void ActivateAllFireworks();
    void ShowActivationButton();
    void HideActivationButton();

    void Start() override;
    void Update() override;

private:
    std::vector<Ref<IFirework>> _notActivatedFireworks, _allFireworks;
};

}  // namespace game::Logic::Fireworks
