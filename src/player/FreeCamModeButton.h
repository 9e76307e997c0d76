#pragma once

#include <vector>

#include "core/Singleton.h"

namespace game {

class SwitchUiVisibilityButton;

// Switches the free camera on and off: the player flies about, can't be hurt, and nearly all of the screen's controls
// are hidden, to watch or film.
class FreeCamModeButton : public NewestSingleton<FreeCamModeButton> {
public:
    Ref<GameObject> _healthPanel;
    std::vector<Ref<GameObject>> objectsToSwitch;  // hidden while the free camera is on
    Ref<GameObject> slowmoButton;                  // this and `uiToogle` are shown only while the free camera is on
    Ref<SwitchUiVisibilityButton> uiToogle;
    Ref<GameObject> adsIco;

    bool FreeCam() const { return freeCam; }
    void OnClick() { ActivateFreeCam(); }
    void ActivateFreeCam();  // switches the free camera on or off
    void CheckOpen();

    void AwakeSingleton() override;
    void Start() override { CheckOpen(); }

private:
    bool freeCam = false;
};

}  // namespace game
