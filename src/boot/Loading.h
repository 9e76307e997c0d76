#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

// Drives the start of the game: waits for the packs, then opens the main menu and removes itself.
class Loading : public Component {
public:
    bool loadScene = true;  // off: it only waits

    // What was unlocked by watching ads lasts for one run: at each start it is locked again.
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
