#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

// Runs the start of the game: waits for the packs, opens the main menu and then removes itself.
class Loading : public Component {
public:
    bool loadScene = true;  // false: it only waits for the packs

    // Locks again what the player unlocked by watching ads. Such items are unlocked for one run of the game.
    static void UpdateSaves();

    void Wake() override { gameObject.KeepAcrossScenes(); }
    void OnEnable() override;
    void OnDisable() override;
    void Start() override { StartRoutine(Boot()); }

private:
    static constexpr float _checkInterval = 0.1f;  // real seconds

    Routine Boot();
    void OnLoadingScreenHidden() { _loadingScreenHidden = true; }

    bool _loadingScreenHidden = false;
};

}  // namespace game
