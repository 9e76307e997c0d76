#pragma once

#include <cstddef>
#include <vector>

#include "core/Singleton.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace game {

class LocalPlayer;
class StickyRocket;

// Knows the rockets that wait to be started, and which of them the player points at.
class StickyRocketsManager : public NewestSingleton<StickyRocketsManager> {
public:
    std::vector<Ref<StickyRocket>> StickyRockets;
    Ref<GameObject> CurrentRocketObject;
    Ref<GameObject> StartRocketsButton, settingsButton;

    void StartRockets();
    void Deactivate();
    void ShowStartButton(bool on);
    void HideButton() { ShowStartButton(false); }
    void CheckInactiveRockets();  // one that is out of sight cannot be started

    void AwakeSingleton() override {}
    void Update() override;

private:
    void LookForPlayer(LocalPlayer* player);

    ptrdiff_t rocketsNearPlayer = 0;
};

// Sets the rocket that the player pointed at.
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
