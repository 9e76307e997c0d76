#pragma once

#include <optional>

#include "engine/data/Json.h"
#include "engine/math/Color.h"
#include "menu/ColorPicker.h"

namespace game {

// The colour of the gravity gun's beam, chosen in the settings. The gun reads the file.
class SettingsColor : public Component {
public:
    struct ColorSave {
        engine::Color color;

        RECORD_FIELDS(color)
    };

    Ref<ColorPicker> colorPicker;
    Color defaultColorAndroid{0.35f, 0.75f, 1}, defaultColorIos{0.35f, 0.75f, 1};

    void ResetButtonClick();
    // Nothing when the player has chosen none.
    static std::optional<Color> Saved();

    void Wake() override;
    void OnDisable() override;

private:
    Color EditionColor() const;

    std::optional<Color> unknown;  // shown in place of one that couldn't be read
};

}  // namespace game
