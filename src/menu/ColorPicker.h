#pragma once

#include "engine/base/Event.h"
#include "engine/math/Color.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"

namespace game {

// Two sliders that choose a colour by its hue and its strength.
class ColorPicker : public Component {
public:
    Ref<Slider> hue, saturation;
    Ref<Image> preview;
    Ref<Image> full;  // lies below the second slider and shows the hue at full strength
    Event<Color> OnColorChanged;

    Color GetColor() const { return color; }
    void SetColor(Color newColor);

    void Start() override;

private:
    void Changed(float);
    void Show();
    Color color;
};

// Builds a colour picker with its sliders below the parent.
ColorPicker& MakeColorPicker(GameObject& parent, std::string name);

}  // namespace game
