#pragma once

#include <cstddef>
#include <vector>

#include "core/Singleton.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace game {

class LocalPlayer;
class StickyRocket;

// Knows the sticky rockets that wait to be started, and the one that the player points at.
class StickyRocketsManager : public NewestSingleton<StickyRocketsManager> {
public:
    std::vector<Ref<StickyRocket>> StickyRockets;
    Ref<GameObject> CurrentRocketObject;
    Ref<GameObject> StartRocketsButton, settingsButton;

    void StartRockets();
    void Deactivate();
    void ShowStartButton(bool on);
    void HideButton() { ShowStartButton(false); }
    void CheckInactiveRockets();  // hides the start button if a rocket is hidden, since that one can't be started

    void AwakeSingleton() override {}
    void Update() override;

private:
    void LookForPlayer(LocalPlayer* player);

    ptrdiff_t rocketsNearPlayer = 0;
};

// The panel with the settings of the rocket that the player pointed at.
class StickyRocketSettingsPanel : public Component {
public:
    struct SettingSlider {
        std::string name;  // power, startDelay, workingTime or verticalPower
        Ref<Slider> slider;
        Ref<Text> txt;
    };
    std::vector<SettingSlider> sliders;
    Ref<StickyRocket> currentStickyRocket;

    void UpdateSliderValues();

    void Wake() override;
    void OnEnable() override;
};

}  // namespace game
