/*
 * Builds a picker with a hue and a saturation slider and keeps its colour in step with them.
 * MakeColorPicker creates the controls and hands them to the component, whose Start listens to
 * both sliders. A moved slider goes through Changed, which computes the colour, repaints and
 * raises OnColorChanged; SetColor goes the other way and raises no event.
 */
#include "menu/ColorPicker.h"

#include <functional>

#include "engine/ui/Widgets.h"
#include "menu/MenuKit.h"

namespace game {

void ColorPicker::Start() {
    hue->OnValueChanged.Add(*this, &ColorPicker::Changed);
    saturation->OnValueChanged.Add(*this, &ColorPicker::Changed);
}

void ColorPicker::SetColor(Color newColor) {
    color = newColor;
    float h, s, v;
    Color::ToHsv(color, h, s, v);
    // Changed must not run here, as it would replace the given colour with one of full brightness.
    hue->SetSilently(h);
    saturation->SetSilently(s);
    Show();
}

void ColorPicker::Show() {
    preview->color = color;
    if (full) full->color = Color::FromHsv(hue->Value(), 1, 1);
}

void ColorPicker::Changed(float) {
    color = Color::FromHsv(hue->Value(), saturation->Value(), 1);
    Show();
    OnColorChanged(color);
}

namespace {

// Draws a band with round ends. `colorAt` gives the colour for a place from 0 to 1.
SpriteRef Band(const std::function<Color(float)>& colorAt) {
    constexpr int width = 240, height = 20;
    Texture band(width, height);
    // Dividing by width - 1 makes the last column reach exactly 1: 239 / 239.
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y) band.SetPixel(x, y, colorAt(float(x) / (width - 1)));
    return MenuKit::RoundedPicture(band, height / 2.0f);
}

Slider& AddSlider(GameObject& picker, const char* name, float height, SpriteRef band) {
    Slider& slider = Widgets::MakeSlider(picker, name, 0, 1);
    auto& rect = *slider.GetComponent<CanvasRect>();
    rect.SetAnchors({0, height}, {1, height});
    rect.SetPivot({0, 0.5f});
    rect.SetAnchoredPosition({92, 0});
    // The width is relative to the picker: 360 - 104 = 256, so the slider runs from 92 to 348 and
    // leaves room for the preview on the left.
    rect.SetSizeDelta({-104, 48});
    auto& track = *slider.transform.Find("Track")->GetComponent<Image>();
    track.sprite = std::move(band);
    track.type = Image::Type::Simple;
    track.color = Color::White;
    track.GetRect().SetSizeDelta({0, 20});
    slider.fill->gameObject.SetActive(false);
    return slider;
}

}  // namespace

ColorPicker& MakeColorPicker(GameObject& parent, std::string name) {
    CanvasRect& place = Widgets::Place(parent, std::move(name));
    place.SetSizeDelta({360, 96});
    Image& preview = MenuKit::Plate(place.gameObject, "Preview", Color::White, 16);
    preview.GetRect().Pin({0, 0.5f}, {0, 0}, {72, 72});
    preview.isTarget = false;
    Slider& hue =
        AddSlider(place.gameObject, "Hue", 0.74f, Band([](float part) { return Color::FromHsv(part, 0.85f, 1); }));
    // White with alpha 1 - part over the pure hue gives the look of that saturation at full
    // brightness: at 0.25 it is three quarters white and one quarter hue.
    Slider& saturation = AddSlider(place.gameObject, "Saturation", 0.26f,
                                   Band([](float part) { return Color::White.WithAlpha(1 - part); }));
    // The slider's band fades from white to transparent, so this colour shows through at its end.
    Image& full = Widgets::Panel(saturation.gameObject, "Color", Color::White, 10);
    full.isTarget = false;
    full.GetRect().SetAnchors({0, 0.5f}, {1, 0.5f});
    full.GetRect().SetSizeDelta({0, 20});
    // Siblings are drawn in order, so as the first one it lies behind the band.
    full.transform.SetAsFirstSibling();
    return place.gameObject.AddComponent<ColorPicker>([&](ColorPicker& picker) {
        picker.preview = preview;
        picker.full = full;
        picker.hue = hue;
        picker.saturation = saturation;
    });
}

}  // namespace game
