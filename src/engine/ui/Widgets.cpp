#include "engine/ui/Widgets.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/anim/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/InputFieldAutoScroll.h"

namespace engine {

namespace Widgets {

namespace {

// Makes a white disc or, with a hole, a ring. It is large enough to look smooth on big screens.
SpriteRef MakeDisc(int diameter, float hole = 0) {
    auto texture = std::make_shared<Texture>(diameter, diameter, Color(1, 1, 1, 0));
    const float radius = float(diameter) / 2 - 1;
    for (int y = 0; y < diameter; ++y) {
        for (int x = 0; x < diameter; ++x) {
            const float distance = std::hypot(float(x) + 0.5f - diameter / 2.0f, float(y) + 0.5f - diameter / 2.0f);
            const float inside = std::clamp(radius - distance + 0.5f, 0.0f, 1.0f);
            const float outsideHole = hole > 0 ? std::clamp(distance - hole + 0.5f, 0.0f, 1.0f) : 1;
            texture->SetPixel(x, y, {1, 1, 1, inside * outsideHole});
        }
    }
    texture->name = "Disc";
    return MakeSprite(texture);
}

GameObject& Make(GameObject& parent, std::string name) {
    return CreateCanvasObject(std::move(name), &parent.GetTransform());
}

Image& Shape(GameObject& object, Color color, float radius) {
    auto& image = object.AddComponent<Image>();
    image.sprite = RoundedSprite(radius);
    image.type = Image::Type::Sliced;
    image.color = color;
    return image;
}

}  // namespace

SpriteRef DiscSprite() {
    static const SpriteRef disc = MakeDisc(128);
    return disc;
}

// Makes a sprite that is stretched from its middle, so that its round corners stay the same.
static SpriteRef Slice(const Sprite& disc, float radius) {
    auto sprite = std::make_shared<Sprite>(disc);
    const float half = float(sprite->texture->Width()) / 2 - 1;
    sprite->border = {half, half, half, half};
    sprite->pixelsPerUnit = 100 * half / radius;
    return sprite;
}

SpriteRef RoundedSprite(float radius) {
    static std::map<float, SpriteRef> sprites;
    SpriteRef& sprite = sprites[radius];
    if (!sprite) sprite = Slice(*DiscSprite(), radius);
    return sprite;
}

SpriteRef FrameSprite() {
    static const SpriteRef frame = Slice(*MakeDisc(128, 49), 23);
    return frame;
}

CanvasRect& Place(GameObject& parent, std::string name) {
    return *Make(parent, std::move(name)).GetComponent<CanvasRect>();
}

Image& Panel(GameObject& parent, std::string name, Color color, float radius) {
    return Shape(Make(parent, std::move(name)), color, radius);
}

Image& Picture(GameObject& parent, std::string name, SpriteRef sprite) {
    auto& image = Make(parent, std::move(name)).AddComponent<Image>();
    image.sprite = std::move(sprite);
    image.preserveAspect = true;
    image.isTarget = false;
    return image;
}

Text& Label(GameObject& parent, std::string name, std::string_view text, float size, Vector2 alignment) {
    auto& label = Make(parent, std::move(name)).AddComponent<Text>();
    label.isTarget = false;
    label.SetStyle({.size = size, .alignment = alignment, .color = Color::White});
    label.SetText(text);
    return label;
}

Button& MakeButton(GameObject& parent, std::string name, std::string_view text, Color color) {
    auto& object = Make(parent, std::move(name));
    object.GetComponent<CanvasRect>()->SetSizeDelta({200, 64});
    Shape(object, color, Corner);
    auto& label = Label(object, "Label", text);
    label.GetRect().Stretch(Step, 0, Step, 0);
    label.smallestSize = 12;
    // Light buttons have dark letters.
    if (color.r * 0.3f + color.g * 0.6f + color.b * 0.1f > 0.6f) label.color = OnAccent;
    return object.AddComponent<Button>();
}

Button& MakeIconButton(GameObject& parent, std::string name, SpriteRef icon, Color color) {
    auto& object = Make(parent, std::move(name));
    object.GetComponent<CanvasRect>()->SetSizeDelta({64, 64});
    Shape(object, color, Corner);
    Picture(object, "Icon", std::move(icon)).GetRect().Stretch(Step, Step, Step, Step);
    return object.AddComponent<Button>();
}

Toggle& MakeToggle(GameObject& parent, std::string name, std::string_view text) {
    auto& object = Make(parent, std::move(name));
    object.GetComponent<CanvasRect>()->SetSizeDelta({280, 64});
    object.AddComponent<Image>().color = Color::Clear;  // the whole row can be touched
    auto& box = Panel(object, "Box", ControlColor, Step);
    box.GetRect().Pin({0, 0.5f}, {Step, 0}, {40, 40});
    box.isTarget = false;
    auto& mark = Panel(box.gameObject, "Checkmark", Accent, 4);
    mark.GetRect().Stretch(Step, Step, Step, Step);
    mark.isTarget = false;
    Label(object, "Label", text, 24, {0, 0.5f}).GetRect().Stretch(64, 0, 0, 0);
    auto& toggle = object.AddComponent<Toggle>([&](Toggle& made) {
        made.checkmark = mark;
        made.graphic = box;
    });
    return toggle;
}

static Slider& MakeTrack(GameObject& parent, std::string name, float height, Color color) {
    auto& object = Make(parent, std::move(name));
    object.GetComponent<CanvasRect>()->SetSizeDelta({320, height});
    auto& track = Panel(object, "Track", ControlColor, Step);
    track.isTarget = false;
    auto& fill = Panel(track.gameObject, "Fill", color, Step);
    fill.GetRect().Stretch();
    fill.isTarget = false;
    return object.AddComponent<Slider>([&](Slider& slider) {
        slider.fill = fill.GetRect();
        slider.graphic = fill;
    });
}

Slider& MakeSlider(GameObject& parent, std::string name, float min, float max) {
    Slider& slider = MakeTrack(parent, std::move(name), 64, Accent);
    slider.gameObject.AddComponent<Image>().color = Color::Clear;
    auto& track = slider.transform.Find("Track")->gameObject;
    track.GetComponent<CanvasRect>()->SetAnchors({0, 0.5f}, {1, 0.5f});
    track.GetComponent<CanvasRect>()->SetSizeDelta({0, 16});
    auto& handle = Picture(track, "Handle", DiscSprite());
    handle.GetRect().SetSizeDelta({36, 36});
    handle.isTarget = true;  // at both ends half of it is outside of the slider
    slider.handle = handle.GetRect();
    slider.SetRange(min, max);
    return slider;
}

Slider& MakeBar(GameObject& parent, std::string name, Color color) {
    Slider& bar = MakeTrack(parent, std::move(name), 24, color);
    bar.transform.Find("Track")->GetComponent<CanvasRect>()->Stretch();
    bar.disabledColor = Color::White;
    bar.SetInteractable(false);
    return bar;
}

InputField& MakeInputField(GameObject& parent, std::string name, std::string_view placeholder) {
    auto& object = Make(parent, std::move(name));
    object.GetComponent<CanvasRect>()->SetSizeDelta({320, 64});
    Shape(object, ControlColor, Corner);
    auto& view = Place(object, "View");
    view.Stretch(16, 0, 16, 0);
    view.gameObject.AddComponent<Mask>();
    auto& hint = Label(view.gameObject, "Placeholder", placeholder, 24, {0, 0.5f});
    hint.color = {1, 1, 1, 0.5f};
    auto& text = Label(view.gameObject, "Text", "", 24, {0, 0.5f});
    object.AddComponent<InputFieldAutoScroll>();
    for (Text* each : {&hint, &text}) {
        each->GetRect().Stretch();
        TextStyle style = each->Style();
        style.wraps = style.markup = false;
        each->SetStyle(style);
    }
    return object.AddComponent<InputField>([&](InputField& field) {
        field.label = text;
        field.placeholder = hint;
    });
}

DropDown& MakeDropDown(GameObject& parent, std::string name) {
    auto& object = Make(parent, std::move(name));
    object.GetComponent<CanvasRect>()->SetSizeDelta({280, 64});
    Shape(object, ControlColor, Corner);
    auto& label = Label(object, "Label", "", 24, {0, 0.5f});
    label.GetRect().Stretch(16, 0, 48, 0);
    label.smallestSize = 14;
    Label(object, "Arrow", "\u25BE", 28).GetRect().Pin({1, 0.5f}, {-8, 0}, {32, 40});
    return object.AddComponent<DropDown>([&](DropDown& made) { made.label = label; });
}

ScrollView& MakeScrollView(GameObject& parent, std::string name) {
    auto& object = Make(parent, std::move(name));
    object.AddComponent<Image>().color = Color::Clear;
    object.AddComponent<Mask>();
    auto& content = Place(object, "Content");
    content.SetAnchors({0, 1}, {1, 1});
    content.SetPivot({0, 1});
    content.SetSizeDelta({0, 0});
    auto& column = content.gameObject.AddComponent<VerticalLayout>();
    column.spacing = Step;
    column.controlsWidth = column.expandsWidth = true;
    content.gameObject.AddComponent<SizeFitter>();
    return object.AddComponent<ScrollView>([&](ScrollView& view) { view.content = content; });
}

}  // namespace Widgets

// --- DropDown ---

void DropDown::SetOptions(std::vector<std::string> newOptions) {
    if (newOptions.size() != options.size()) Close();
    options = std::move(newOptions);
    if (list) {
        const auto rows =
            list->GetComponentInChildren<ScrollView>(true)->content->GetComponentsInChildren<Button>(true);
        for (size_t i = 0; i < rows.size(); ++i)
            rows[i]->transform.Find("Label")->GetComponent<Text>()->SetText(options[i]);
    }
    value = std::clamp(value, 0, std::max(0, int(options.size()) - 1));
    if (label) label->SetText(options.empty() ? "" : options[value]);
}

void DropDown::SetValue(int index) { Set(index, false); }
void DropDown::SetSilently(int index) { Set(index, true); }

void DropDown::Set(int index, bool silently) {
    if (index < 0 || index >= int(options.size()) || index == value) return;
    value = index;
    if (label) label->SetText(options[value]);
    if (!silently) OnValueChanged(value);
}

void DropDown::OnPointerClick(Pointer&) {
    if (!IsInteractable()) return;
    if (IsOpen())
        Close();
    else
        Open();
}

void DropDown::OnDisable() {
    Selectable::OnDisable();
    Close();
}

// The list lies above everything else on the canvas. A tap beside it closes it.
void DropDown::Open() {
    Canvas* canvas = GetComponent<CanvasRect>()->GetCanvas();
    if (!canvas || list) return;
    auto& cover = Widgets::Place(canvas->gameObject, "List");
    cover.Stretch();
    list = cover.gameObject;
    auto& outside = Widgets::Place(cover.gameObject, "ListCloseButton");
    outside.Stretch();
    outside.gameObject.AddComponent<Image>().color = Color::Clear;
    auto& close = outside.gameObject.AddComponent<Button>();
    close.pressedScale = 1;
    close.OnClick.Add(*this, &DropDown::Close);

    constexpr float row = 56;
    const Rect own = GetComponent<CanvasRect>()->LocalRect();
    const Vector3 corner = cover.transform.InverseTransformPoint(transform.TransformPoint({own.x, own.y, 0}));
    const Vector2 screen = cover.Size();
    const float below = corner.y + screen.y / 2 - 2 * Widgets::Step;
    const float above = screen.y - below - own.height - 4 * Widgets::Step;
    const float wanted = row * float(options.size()) + 2 * Widgets::Step;
    const bool opensUp = below < wanted && above > below;
    const float height = std::min(wanted, opensUp ? above : below);

    auto& panel = Widgets::Panel(cover.gameObject, "Panel", Widgets::PanelColor.WithAlpha(0.97f));
    panel.GetRect().SetPivot({0, opensUp ? 0.0f : 1.0f});
    panel.GetRect().SetSizeDelta({own.width, height});
    panel.GetRect().SetAnchoredPosition(
        {corner.x, opensUp ? corner.y + own.height + Widgets::Step : corner.y - Widgets::Step});
    auto& view = Widgets::MakeScrollView(panel.gameObject, "Options");
    view.GetComponent<CanvasRect>()->Stretch(Widgets::Step, Widgets::Step, Widgets::Step, Widgets::Step);
    view.content->GetComponent<VerticalLayout>()->spacing = 0;
    for (int i = 0; i < int(options.size()); ++i) {
        auto& option = Widgets::MakeButton(view.content->gameObject, options[i], options[i],
                                           i == value ? Widgets::Accent : Color(1, 1, 1, 0));
        option.transform.Find("Label")->GetComponent<Text>()->color = i == value ? Widgets::OnAccent : Color::White;
        option.GetComponent<CanvasRect>()->SetSizeDelta({own.width, row});
        option.OnClick.Add(*this, [this, i] {
            Close();
            SetValue(i);
        });
    }
}

void DropDown::Close() {
    if (list) Destroy(*list);
    list = nullptr;
}

// --- Tweens ---

namespace Tweens {

TweenSetup Fade(CanvasGroup& group, float to, float seconds) {
    return Value(group, &CanvasGroup::alpha, to, seconds).RealTime();
}
TweenSetup Fade(Graphic& graphic, float to, float seconds) {
    return Value(
               graphic, [](Graphic& shown) { return shown.color.a; },
               [](Graphic& shown, float alpha) { shown.color.a = alpha; }, to, seconds)
        .RealTime();
}
TweenSetup Tint(Graphic& graphic, Color to, float seconds) {
    return Value(graphic, &Graphic::color, to, seconds).RealTime();
}
TweenSetup Fill(Image& image, float to, float seconds) {
    return Value(image, &Image::fillAmount, to, seconds).RealTime();
}
TweenSetup Slide(CanvasRect& rect, Vector2 to, float seconds) {
    return Value(rect, &CanvasRect::AnchoredPosition, &CanvasRect::SetAnchoredPosition, to, seconds).RealTime();
}
TweenSetup Resize(CanvasRect& rect, Vector2 to, float seconds) {
    return Value(rect, &CanvasRect::SizeDelta, &CanvasRect::SetSizeDelta, to, seconds).RealTime();
}

}  // namespace Tweens

}  // namespace engine
