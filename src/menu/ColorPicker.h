#pragma once

#include "engine/base/Event.h"
#include "engine/math/Color.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"

namespace game {

// Chooses a colour by its hue and how strong it is.
class ColorPicker : public Component {
public:
    Ref<Slider> hue, saturation;
    Ref<Image> preview;
    Ref<Image> full;  // below the second slider: the hue at its strongest
    Event<Color> OnColorChanged;

    Color GetColor() const { return color; }
    void SetColor(Color newColor);

    void Start() override;

private:
    void Changed(float);
    void Show();
    Color color;
};

// Builds one with its sliders below the parent.
ColorPicker& MakeColorPicker(GameObject& parent, std::string name);

}  // namespace game
