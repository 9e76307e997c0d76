#include "menu/MenuKit.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "core/Glyphs.h"
#include "engine/anim/Animator.h"
#include "engine/anim/Tween.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/Palette.h"
#include "menu/MainPanelManager.h"
#include "player/PanelOpenButton.h"

namespace game::MenuKit {

using namespace Widgets;

namespace {

constexpr int half = 63;  // radius of the corners in the picture of a plate, in pixels
constexpr int lip = 19;

// Returns which part of a pixel, from 0 to 1, lies inside a disc.
float Cover(float x, float y, float centerX, float centerY, float radius) {
    return std::clamp(radius - std::hypot(x - centerX, y - centerY) + 0.5f, 0.0f, 1.0f);
}

// Draws two discs, the lower one darker, and fills the space between them.
TextureRef DrawPlate() {
    constexpr int width = 2 * half + 2, height = width + lip;
    auto texture = std::make_shared<Texture>(width, height, Color(1, 1, 1, 0));
    constexpr float middle = width / 2.0f;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const float px = float(x) + 0.5f, py = float(y) + 0.5f;
            const float face = Cover(px, py, middle, middle + lip, half);
            const float edge = Cover(px, py, middle, std::clamp(py, middle, middle + lip), half);
            // A lighter rim at the top, as if light came from above.
            const float rim = face - Cover(px, py, middle, middle + lip - 5, half);
            const float light = 0.68f + (0.26f + 0.06f * std::clamp(rim, 0.0f, 1.0f)) * face;
            texture->SetPixel(x, y, {light, light, light, edge});
        }
    }
    texture->name = "Plate";
    return texture;
}

bool IsLight(Color color) { return color.r * 0.3f + color.g * 0.6f + color.b * 0.1f > 0.6f; }

// Slides the knob of a switch to the side of its value.
class SwitchKnob : public Component {
public:
    Ref<Toggle> toggle;
    float room = 0;  // distance that the knob can move, in canvas units

    void OnEnable() override { Move(1); }
    void LateUpdate() override { Move(Time().RealDelta() * 8); }

private:
    void Move(float part) {
        auto& rect = *GetComponent<CanvasRect>();
        const Vector2 place = rect.AnchoredPosition();
        const float x = Math::MoveTowards(place.x, toggle->IsOn() ? room / 2 : -room / 2, room * part);
        if (x != place.x) rect.SetAnchoredPosition({x, place.y});
    }
};

class Turning : public Component {
public:
    void Update() override {
        transform.SetLocalRotation(Quaternion::Euler(0, 0, -180 * float(std::fmod(Time().RealNow(), 2.0))));
    }
};

class SoftAppearance : public Component {
public:
    float delay = 0;

    void OnEnable() override {
        CanvasGroup& group = *GetComponent<CanvasGroup>();
        Tweens::Kill(group);
        group.alpha = 0;
        Tweens::Fade(group, 1, 0.25f).Delay(delay);
    }
};

void GiveThickness(GameObject& object, float radius) { object.GetComponent<Image>()->sprite = PlateSprite(radius); }

}  // namespace

SpriteRef PlateSprite(float radius) {
    static const TextureRef drawn = DrawPlate();
    static std::map<float, SpriteRef> sprites;
    SpriteRef& sprite = sprites[radius];
    if (!sprite) {
        sprite = MakeSprite(drawn);
        sprite->border = {half, half + lip, half, half};
        sprite->pixelsPerUnit = 100 * half / radius;
    }
    return sprite;
}

SpriteRef RoundedPicture(const Texture& picture, float radius) {
    auto rounded = std::make_shared<Texture>(picture);
    const auto width = float(picture.Width()), height = float(picture.Height());
    for (int y = 0; y < picture.Height(); ++y) {
        for (int x = 0; x < picture.Width(); ++x) {
            const float px = float(x) + 0.5f, py = float(y) + 0.5f;
            const float cover =
                Cover(px, py, std::clamp(px, radius, width - radius), std::clamp(py, radius, height - radius), radius);
            if (cover < 1) rounded->SetPixel(x, y, picture.GetPixel(x, y).WithAlpha(cover));
        }
    }
    rounded->Changed();
    return MakeSprite(rounded);
}

Image& Cover(GameObject& parent, std::string name, Color color) {
    CanvasRect& place = Place(parent, std::move(name));
    place.Stretch();
    auto& cover = place.gameObject.AddComponent<Image>();
    cover.color = color;
    return cover;
}

Image& GivePlate(GameObject& object, Color color, float radius) {
    auto& plate = object.AddComponent<Image>();
    plate.sprite = PlateSprite(radius);
    plate.type = Image::Type::Sliced;
    plate.color = color;
    return plate;
}

Image& Plate(GameObject& parent, std::string name, Color color, float radius) {
    Image& plate = Panel(parent, std::move(name), color, radius);
    GiveThickness(plate.gameObject, radius);
    return plate;
}

Text& Title(GameObject& parent, std::string name, std::string_view text, float size) {
    Text& title = Label(parent, std::move(name), text, size);
    title.outline = size / 14;
    title.outlineColor = OnAccent.WithAlpha(0.85f);
    return title;
}

Button& BigButton(GameObject& parent, std::string name, std::string_view text, SpriteRef icon, Color color) {
    Button& button = MakeButton(parent, std::move(name), text, color);
    GiveThickness(button.gameObject, Corner);
    button.GetComponent<CanvasRect>()->SetSizeDelta({320, 80});
    auto* label = button.transform.Find("Label")->GetComponent<Text>();
    label->GetRect().Stretch(icon ? 76 : 16, Lip, 16, 0);
    label->SetFontSize(30);
    if (!icon) return button;
    label->SetAlignment({0, 0.5f});
    Image& sign = Picture(button.gameObject, "Icon", std::move(icon));
    sign.GetRect().Pin({0, 0.5f}, {22, Lip / 2}, {40, 40});
    if (IsLight(color)) sign.color = OnAccent;
    return button;
}

Button& IconButton(GameObject& parent, std::string name, SpriteRef icon, Color color) {
    Button& button = MakeIconButton(parent, std::move(name), std::move(icon), color);
    GiveThickness(button.gameObject, Corner);
    button.GetComponent<CanvasRect>()->SetSizeDelta({72, 72});
    auto* sign = button.transform.Find("Icon")->GetComponent<Image>();
    sign->GetRect().SetAnchors({0.24f, 0.24f}, {0.76f, 0.76f});
    sign->GetRect().SetSizeDelta({});
    sign->GetRect().SetAnchoredPosition({0, Lip / 2});
    if (IsLight(color)) sign->color = OnAccent;
    return button;
}

// --- Rows ---

GameObject& Row(GameObject& parent, std::string name, std::string_view title, SpriteRef icon, Color color) {
    CanvasRect& row = Place(parent, std::move(name));
    row.SetSizeDelta({640, RowHeight});
    Image& ground = Plate(row.gameObject, "Ground", color, 16);
    ground.isTarget = false;
    ground.GetRect().Pin({0, 0.5f}, {0, 0}, {56, 56});
    Picture(ground.gameObject, "Icon", std::move(icon)).GetRect().Stretch(12, 14, 12, 10);
    Text& label = Label(row.gameObject, "Title", title, 26, {0, 0.5f});
    label.GetRect().SetAnchors({0, 0}, {0.45f, 1});
    label.GetRect().SetPivot({0, 0.5f});
    label.GetRect().SetAnchoredPosition({76, 0});
    label.GetRect().SetSizeDelta({-76, 0});
    label.smallestSize = 16;
    return row.gameObject;
}

static void PlaceInRow(Component& control) {
    auto* rect = control.GetComponent<CanvasRect>();
    rect->SetAnchors({0.48f, 0.5f}, {1, 0.5f});
    rect->SetPivot({0.5f, 0.5f});
    rect->SetAnchoredPosition({-12, 0});
    rect->SetSizeDelta({-24, 64});
}

Slider& SliderRow(GameObject& parent, std::string name, std::string_view title, SpriteRef icon, Color color) {
    GameObject& row = Row(parent, name + "Row", title, std::move(icon), color);
    Slider& slider = MakeSlider(row, std::move(name), 0, 1);
    PlaceInRow(slider);
    return slider;
}

Toggle& MakeSwitch(GameObject& parent, std::string name) {
    // Larger than the visible switch, to be easy to hit with a thumb.
    Image& area = Panel(parent, std::move(name), Color::Clear, 1);
    area.GetRect().SetSizeDelta({96, 64});
    Image& track = Panel(area.gameObject, "Track", Color(0, 0, 0, 0.35f), 24);
    track.GetRect().SetSizeDelta({96, 48});
    track.isTarget = false;
    Image& on = Panel(track.gameObject, "On", Accent, 24);
    on.GetRect().Stretch();
    on.isTarget = false;
    Image& knob = Picture(track.gameObject, "Knob", DiscSprite());
    knob.GetRect().SetSizeDelta({38, 38});
    Toggle& toggle = area.gameObject.AddComponent<Toggle>([&](Toggle& made) {
        made.checkmark = on;
        made.graphic = track;
    });
    knob.gameObject.AddComponent<SwitchKnob>([&](SwitchKnob& mover) {
        mover.toggle = toggle;
        mover.room = 48;
    });
    return toggle;
}

Toggle& SwitchRow(GameObject& parent, std::string name, std::string_view title, SpriteRef icon, Color color) {
    GameObject& row = Row(parent, name + "Row", title, std::move(icon), color);
    Toggle& toggle = MakeSwitch(row, std::move(name));
    auto* rect = toggle.GetComponent<CanvasRect>();
    rect->SetAnchors({0.48f, 0.5f}, {0.48f, 0.5f});
    rect->SetPivot({0, 0.5f});
    rect->SetAnchoredPosition({});
    return toggle;
}

// --- Windows and badges ---

Image& Window(GameObject& parent, std::string name, std::string_view title, Vector2 size) {
    Image& shade = Cover(parent, std::move(name));
    Image& plate = Plate(shade.gameObject, "Window", Board, 28);
    plate.GetRect().SetSizeDelta(size);
    Title(plate.gameObject, "Title", title).GetRect().Pin({0.5f, 1}, {0, -24}, {size.x - 2 * Gap, 60});
    return plate;
}

GameObject& MenuPanel(MainPanelManager& panels, const char* name, const char* title) {
    Image& panel = Cover(*panels.gameObject.Parent(), name);
    panel.gameObject.SetActive(false);
    panel.gameObject.AddComponent<CanvasGroup>();
    panel.gameObject.AddComponent<Animator>([](Animator& animator) { animator.SetController(PanelAnimation()); });
    Button& back = IconButton(panel.gameObject, "BackButton", Glyph("back"));
    back.GetComponent<CanvasRect>()->Pin({0, 1}, {32, -24}, {72, 72});
    back.gameObject.AddComponent<PanelOpenButton>().namePanel = "Home";
    Text& text = Title(panel.gameObject, "Title", title);
    text.SetAlignment({0, 0.5f});
    text.GetRect().Pin({0, 1}, {128, -24}, {800, 72});
    panels.panels.push_back({name, panel.gameObject, {}, {}});
    return panel.gameObject;
}

CanvasRect& Logo(GameObject& parent, float height) {
    constexpr std::string_view letters = "KELVARY";
    constexpr const char* colors[] = {"red", "orange", "yellow", "green", "teal", "blue", "purple"};
    constexpr float turns[] = {-5, 3, -2, 4, -4, 2, 5}, rises[] = {0, 0.08f, -0.03f, 0.06f, 0, 0.09f, -0.02f};
    const float step = height * 0.94f;
    CanvasRect& logo = Place(parent, "Logo");
    logo.SetSizeDelta({step * float(letters.size()), height});
    for (size_t i = 0; i < letters.size(); ++i) {
        Image& block = Plate(logo.gameObject, std::string(1, letters[i]), *PaletteColor(colors[i]), height * 0.22f);
        block.isTarget = false;
        block.GetRect().SetSizeDelta({height * 0.92f, height});
        block.GetRect().SetAnchoredPosition({step * (float(i) - 3), rises[i] * height});
        block.transform.SetLocalRotation(Quaternion::Euler(0, 0, turns[i]));
        Title(block.gameObject, "Letter", letters.substr(i, 1), height * 0.74f)
            .GetRect()
            .Stretch(0, height * 0.08f, 0, 0);
    }
    return logo;
}

GameObject& Ground(GameObject& parent) {
    Image& ground = Cover(parent, "Ground", Color(0.161f, 0.412f, 0.722f));
    const auto addDisc = [&](Vector2 corner, Vector2 place, float size, float light) {
        Image& disc = Picture(ground.gameObject, "Disc", DiscSprite());
        disc.color = Color::White.WithAlpha(light);
        disc.GetRect().SetAnchors(corner, corner);
        disc.GetRect().SetAnchoredPosition(place);
        disc.GetRect().SetSizeDelta({size, size});
    };
    addDisc({0, 0}, {60, -40}, 620, 0.07f);
    addDisc({0, 0}, {420, -160}, 460, 0.06f);
    addDisc({1, 1}, {-40, 60}, 680, 0.06f);
    addDisc({1, 1}, {-460, 150}, 420, 0.05f);
    addDisc({1, 0}, {40, 10}, 300, 0.05f);
    return ground.gameObject;
}

CanvasRect& Spinner(GameObject& parent, std::string name, float size) {
    Image& ring = Picture(parent, std::move(name), Glyph("reload"));
    ring.color = Accent;
    ring.GetRect().SetSizeDelta({size, size});
    ring.gameObject.AddComponent<Turning>();
    return ring.GetRect();
}

void AppearSoftly(GameObject& object, float delay) {
    if (!object.GetComponent<CanvasGroup>()) object.AddComponent<CanvasGroup>();
    object.AddComponent<SoftAppearance>([&](SoftAppearance& appearance) { appearance.delay = delay; });
}

MarkNew& Badge(GameObject& button) {
    Image& plate = Plate(button, "NewBadge", Danger, 14);
    plate.isTarget = false;
    plate.GetRect().SetAnchors({1, 1}, {1, 1});
    plate.GetRect().SetAnchoredPosition({-20, -4});
    plate.GetRect().SetSizeDelta({68, 36});
    Label(plate.gameObject, "Text", "NEW", 18).GetRect().Stretch(0, 4, 0, 0);
    plate.gameObject.SetActive(false);
    // MarkNew is on the button, not on the plate, because it must stay active while the plate is hidden.
    return button.AddComponent<MarkNew>([&](MarkNew& mark) { mark.markImg = plate; });
}

}  // namespace game::MenuKit
