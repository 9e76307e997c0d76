#pragma once

#include <vector>

#include "core/Singleton.h"

namespace game {

class SwitchUiVisibilityButton;

// Lets the player fly about, unharmed and with next to nothing on the screen, to watch or film; and back.
class FreeCamModeButton : public NewestSingleton<FreeCamModeButton> {
public:
    Ref<GameObject> _healthPanel;
    std::vector<Ref<GameObject>> objectsToSwitch;  // hidden meanwhile
    Ref<GameObject> slowmoButton;                  // shown only meanwhile, like the next
    Ref<SwitchUiVisibilityButton> uiToogle;
    Ref<GameObject> adsIco;

    bool FreeCam() const { return freeCam; }
    void OnClick() { ActivateFreeCam(); }
    void ActivateFreeCam();  // on, and then off again
    void CheckOpen();

    void AwakeSingleton() override;
    void Start() override { CheckOpen(); }

private:
    bool freeCam = false;
};

}  // namespace game
