/*
 * Declares the popup that takes an age from the slider and stores it together with a flag that it
 * was given.
 */
#pragma once

#include "engine/base/Component.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace game {

class AlphaSwitcher;

// Asks a new player once how old he is.
class AgePopup : public Component {
public:
    static constexpr const char *AgeSavedKey = "AgePopup_AgeSaved", *SavedAgeKey = "AgePopup_SavedAge";

    Ref<GameObject> _content;
    Ref<Slider> _ageSlider;
    Ref<Text> _ageText;
    Ref<Button> _confirmButton;
    Ref<AlphaSwitcher> _alphaSwitcher;
    int _maxAge = 100;

    void Open();
    void Close();
    void Wake() override;

private:
    void SliderChanged(float value);
    void Confirm();
    // Follows the slider as a whole number and is written to the preferences only on Confirm.
    int _currentAge = 0;
};

}  // namespace game
