/*
 * Lets the player choose a colour with a hue and a saturation slider and shows it in a preview.
 * MakeColorPicker builds the parts and fills in the references, which must be in place before
 * Start listens to the sliders or SetColor moves them.
 */
#include "core/menu/ColorPicker.h"

#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Widgets.h"

namespace game {

void ColorPicker::Start() {
    hue->OnValueChanged.Add(*this, &ColorPicker::Changed);
    saturation->OnValueChanged.Add(*this, &ColorPicker::Changed);
}

void ColorPicker::SetColor(Color newColor) {
    color = newColor;
    float h, s, v;
    Color::ToHsv(color, h, s, v);
    // Set silently, or Changed would run while one slider is still old, replace the colour by one
    // of full brightness and report it.
    hue->SetSilently(h);
    saturation->SetSilently(s);
    preview->color = color;
}

void ColorPicker::Changed(float) {
    // Brightness is fixed at 1, so a darker colour given to SetColor stays dark only until a
    // slider moves.
    color = Color::FromHsv(hue->Value(), saturation->Value(), 1);
    preview->color = color;
    OnColorChanged(color);
}

namespace {

// The colours along the slider.
SpriteRef Rainbow() {
    const auto texture = std::make_shared<Texture>(64, 1);
    // Dividing by 63 lets the last pixel reach hue 1, which is red again like hue 0.
    for (int x = 0; x < 64; ++x) texture->SetPixel(x, 0, Color::FromHsv(float(x) / 63, 0.85f, 1));
    texture->Changed();
    return MakeSprite(texture);
}

}  // namespace

ColorPicker& MakeColorPicker(GameObject& parent, std::string name) {
    CanvasRect& place = Widgets::Place(parent, std::move(name));
    place.SetSizeDelta({360, 96});
    auto& picker = place.gameObject.AddComponent<ColorPicker>();
    Image& preview = Widgets::Panel(place.gameObject, "Preview", Color::White);
    preview.GetRect().Pin({0, 0.5f}, {0, 0}, {72, 72});
    picker.preview = Ref<Image>(preview);
    Image& band = Widgets::Picture(place.gameObject, "Band", Rainbow());
    band.isTarget = false;
    // 16 is (40 - 8) / 2, so the band runs along the middle of the hue slider.
    band.GetRect().Pin({1, 1}, {0, -16}, {264, 8});
    Slider& hue = Widgets::MakeSlider(place.gameObject, "Hue", 0, 1);
    hue.GetComponent<CanvasRect>()->Pin({1, 1}, {0, 0}, {264, 40});
    Slider& saturation = Widgets::MakeSlider(place.gameObject, "Saturation", 0, 1);
    saturation.GetComponent<CanvasRect>()->Pin({1, 0}, {0, 0}, {264, 40});
    picker.hue = Ref<Slider>(hue);
    picker.saturation = Ref<Slider>(saturation);
    return picker;
}

}  // namespace game
