#include "engine/ui/PadCursor.h"

#include <algorithm>
#include <cmath>

#include "engine/base/World.h"
#include "engine/input/Presses.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasBrush.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Widgets.h"

namespace engine {

constexpr int padTouch = 300;  // id of the gamepad's touch; no other finger has it

Vector2 PadCursor::ReadDirection() const {
    for (const InputDevice* pad : Input().Gamepads()) {
        for (const char* control : {"dpad", "leftStick"}) {
            const Vector2 push = Presses::Current().PushedOn(*pad).Read(control);
            // The last direction counts until the stick is let go in it, even if it is pushed farther to another side.
            if (CountsAsPressed(push.x * direction.x + push.y * direction.y, true)) return direction;
            const bool sideways = std::abs(push.x) > std::abs(push.y);
            const float most = sideways ? push.x : push.y;
            if (!CountsAsPressed(std::abs(most), holdsOn)) continue;
            return (sideways ? Vector2::Right : Vector2::Up) * std::copysign(1.0f, most);
        }
    }
    return {};
}

static Rect OnScreen(const Component& control) {
    Vector3 corners[4];
    control.GetComponent<CanvasRect>()->GetWorldCorners(corners);
    return {corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
}

static bool IsVisible(const GameObject& control) {
    float alpha = 1;
    for (const GameObject* object = &control; object; object = object->Parent())
        if (const auto* group = object->GetComponent<CanvasGroup>(); group && group->Enabled()) alpha *= group->alpha;
    return alpha > 0.1f;
}

// Leaves out controls that cover half the screen: invisible buttons that close a window when the player taps beside it.
std::vector<Selectable*> PadCursor::FindControls() {
    const Vector2 screen = Input().ScreenSize();
    std::vector<Selectable*> controls;
    for (Selectable* control : FindComponents<Selectable>()) {
        const auto* rect = control->GetComponent<CanvasRect>();
        const Canvas* canvas = rect && control->IsInteractable() ? rect->GetCanvas() : nullptr;
        if (!canvas || canvas->inWorld || !IsVisible(control->gameObject)) continue;
        const Rect area = OnScreen(*control);
        if (area.width * area.height < 0.5f * screen.x * screen.y) controls.push_back(control);
    }
    return controls;
}

// Returns the largest control, as that is mostly what a window is about; of several equal ones the upper left one.
Selectable* PadCursor::FindFirst() {
    std::vector<Selectable*> controls = FindControls();
    const auto rank = [](const Selectable* control) {
        const Rect area = OnScreen(*control);
        return std::tuple(-std::lround(area.width * area.height / 100), -std::lround(area.y + area.height),
                          std::lround(area.x));
    };
    std::sort(controls.begin(), controls.end(), [&](auto* one, auto* other) { return rank(one) < rank(other); });
    const auto first = std::find_if(controls.begin(), controls.end(), [](auto* control) {
        return FindTapPoint(*control->template GetComponent<CanvasRect>());
    });
    return first == controls.end() ? nullptr : *first;
}

void PadCursor::Choose(GameObject& control) {
    if (!control.GetComponent<Selectable>() || !control.GetComponent<CanvasRect>()) return;
    chosen = control;
    seenAt = Time().RealNow();
}

// Called when the gamepad begins to choose controls.
void PadCursor::Begin() {
    holdsOn = true;
    used |= Input().UsesPad();
    const std::vector<std::string> first = Presses::Current().FirstChoices();
    if (first.empty()) seenAt = Time().RealNow();  // wait a little, as there may be nothing to play for a moment only
    for (const std::string& name : first)
        for (const CanvasRect* control : Canvases().ControlsNamed(name))
            if (FindTapPoint(*control)) return Choose(control->gameObject);
}

void PadCursor::Update() {
    const bool moved = std::exchange(moves, Input().PadChoosesControls());
    if (moves && !moved) Begin();
    if (!moves && moved) chosen = nullptr;
    const Vector2 push = ReadDirection();
    holdsOn &= push != Vector2::Zero;
    const Vector2 last = std::exchange(direction, holdsOn ? Vector2::Zero : push);
    const bool presses = Input().WentDown(Key::PadA), goesBack = Input().WentDown(Key::PadB);
    used |= direction != Vector2::Zero || presses || goesBack;
    if (Input().WentDown(Key::MouseLeft)) used = false;
    const bool works = used && moves;
    const bool wasVisible = visible;
    const auto place = works && chosen ? FindTapPoint(*chosen->GetComponent<CanvasRect>()) : std::nullopt;
    visible = place.has_value();
    // In a slow frame, A may have been let go and pressed again.
    if (isDown && (!visible || presses || !Input().IsDown(Key::PadA))) Lift();
    if (!works) return;
    if (goesBack) Input().GoBack();
    const double now = Time().RealNow();
    if (!place) {
        constexpr double patience = 0.3;  // seconds to wait for controls that fade in
        if (now - seenAt < patience) return;
        seenAt = now;
        const Selectable* first = FindFirst();
        chosen = first ? &first->gameObject : nullptr;
        holdsOn = true;
        return;
    }
    seenAt = now;
    // After a click with the mouse, the first press only shows again what is chosen. On a slider, a press would move it
    // to the touched point.
    if (presses && wasVisible && !chosen->GetComponent<Slider>()) {
        Input().TouchDown(padTouch, *place);
        isDown = true;
    }
    const bool isNew = direction != last;
    if (direction == Vector2::Zero || isDown || (!isNew && now < moveAt)) return;
    moveAt = now + (isNew ? 0.4 : 0.1);
    // A direction that is held until a slider is at its end doesn't move the choice on. Pushed anew, it does.
    movesControl = chosen->GetComponent<Selectable>()->Push(direction) || (movesControl && !isNew);
    if (!movesControl) Move();
}

void PadCursor::Lift() {
    if (std::exchange(isDown, false)) Input().TouchUp(padTouch);
}

// Chooses the nearest control in the direction; of several that are equally near, to the pixel, the left or upper one.
// Lists scroll to show a control that is chosen in them.
void PadCursor::Move() {
    const Rect from = OnScreen(*chosen->GetComponent<CanvasRect>());
    auto* list = chosen->GetComponentInParent<ScrollView>();
    const auto along = [this](Vector2 way) { return way.x * direction.x + way.y * direction.y; };
    const auto across = [this](Vector2 way) { return std::abs(way.x * direction.y) + std::abs(way.y * direction.x); };
    std::vector<std::tuple<long, long, long, Selectable*>> found;
    for (Selectable* control : FindControls()) {
        if (&control->gameObject == chosen) continue;
        const Rect to = OnScreen(*control);
        const Vector2 way = to.Center() - from.Center();
        const Vector2 gap{std::max(0.0f, std::abs(way.x) - (from.width + to.width) / 2),
                          std::max(0.0f, std::abs(way.y) - (from.height + to.height) / 2)};
        if (along(way) < 2 || across(gap) > 2 * along(way)) continue;
        // Keeps the sum from lying just between two whole numbers: places are whole or half pixels.
        constexpr float aside = 0.01f;
        const float distance = std::abs(along(gap)) + 2 * across(gap) + 0.2f * across(way) + 0.05f * along(way) + aside;
        found.emplace_back(std::lround(distance), std::lround(to.x), -std::lround(to.y + to.height), control);
    }
    std::sort(found.begin(), found.end());
    for (const auto& [distance, left, top, control] : found) {
        auto& rect = *control->GetComponent<CanvasRect>();
        auto* view = control->GetComponentInParent<ScrollView>();
        if (view != list && !FindTapPoint(rect)) continue;
        const Vector2 before = view ? view->Position() : Vector2();
        if (view) view->Show(rect);
        if (FindTapPoint(rect)) {
            Choose(control->gameObject);
            return;
        }
        if (view) view->SetPosition(before);
    }
    if (!list) return;
    // There is nothing to choose in that direction, but the list may have more to show, such as a map that is still
    // locked.
    list->SetPosition(list->Position() + direction);
    list->Show(*chosen->GetComponent<CanvasRect>());
}

void PadCursor::Paint(CanvasBrush& brush) const {
    if (!visible || !chosen) return;
    const auto& rect = *chosen->GetComponent<CanvasRect>();
    brush.place = chosen->GetTransform().LocalToWorld();
    const Rect area = rect.LocalRect();
    const float swing = 1 + std::sin(float(std::fmod(Time().RealNow(), 1.0)) * 2 * Pi);
    for (const auto& [margin, color] : {std::pair(9 + swing, Color(0, 0, 0, 0.35f)), {7 + swing, Color::White}}) {
        const Rect frame{area.x - margin, area.y - margin, area.width + 2 * margin, area.height + 2 * margin};
        Image::PaintSliced(brush, frame, *Widgets::FrameSprite(), color);
    }
}

}  // namespace engine
