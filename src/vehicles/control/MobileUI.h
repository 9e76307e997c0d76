#pragma once

#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace game::Trundor {

// Chooses between several sets of on-screen driving controls: pedals with buttons, a wheel, tilting.
class MobileUI : public Component {
public:
    Ref<Button> SelectNextControl;
    Ref<Text> CurrentControlText;
    std::vector<Ref<GameObject>> AllControls;
    Ref<GameObject> _crosshair, _shootButton;

    void Start() override;
    void OnEnable() override;

private:
    void SelectNext();
    void SelectControl(int index);

    int SelectedIndex = 0;
};

}  // namespace game::Trundor
