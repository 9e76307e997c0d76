#pragma once

#include <vector>

#include "core/Singleton.h"
#include "modes/party/IFirework.h"
#include "player/ButtonUI.h"

namespace game::Logic::Fireworks {

// Knows the fireworks of the map. Whoever stands before one that is not lit yet gets a button that lights them all.
class FireworksManager : public NewestSingleton<FireworksManager> {
public:
    Ref<ButtonUI> _activationButton;

    void AddNewFirework(IFirework& firework);
    void AddActivatedFirework(IFirework& firework);
    void RemoveFirework(IFirework& firework);  // forgets it
    void RemoveAllFireworks();                 // from the map; those of friends stay, and can still be lit
    void ActivateAllFireworks();
    void ShowActivationButton();
    void HideActivationButton();

    void Start() override;
    void Update() override;

private:
    std::vector<Ref<IFirework>> _notActivatedFireworks, _allFireworks;
};

}  // namespace game::Logic::Fireworks
