#pragma once

#include <optional>

#include "engine/data/Json.h"
#include "engine/math/Color.h"
#include "menu/ColorPicker.h"

namespace game {

// The setting for the colour of the gravity gun's beam. The gun reads it from the stored file.
class SettingsColor : public Component {
public:
    struct ColorSave {
        engine::Color color;

        RECORD_FIELDS(color)
    };

    Ref<ColorPicker> colorPicker;
    static constexpr Color usualColor{0.35f, 0.75f, 1};  // stands for none: the beam has the colour of the gun's skin

    void ResetButtonClick();
    // Returns nothing if the player has chosen no colour.
    static std::optional<Color> Saved();

    void Wake() override;
    void OnDisable() override;

private:
    // The colour that is shown because the stored one couldn't be read; it isn't stored unless it changes.
    std::optional<Color> unknown;
};

}  // namespace game
