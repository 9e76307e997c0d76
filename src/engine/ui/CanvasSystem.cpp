#include "engine/ui/CanvasSystem.h"

#include <algorithm>

#include "engine/base/Scenes.h"
#include "engine/input/Input.h"
#include "engine/render/Graphics.h"
#include "engine/ui/CanvasBrush.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/ScrollView.h"

namespace engine {

namespace {

// Part of the screen's height that a pressed pointer may move before it drags, as a finger never rests on one pixel.
constexpr float dragDistance = 1.0f / 90;

// Returns the nearest listener, on the object or above it.
template <class Listener> Listener* Nearest(GameObject* object) {
    return object ? object->GetComponentInParent<Listener>() : nullptr;
}
template <class Listener> GameObject* NearestObject(GameObject* object) {
    for (; object; object = object->Parent())
        if (object->GetComponent<Listener>()) return object;
    return nullptr;
}
// Calls all listeners on one object. An exception in one of them doesn't keep the others from being called.
template <class Listener, class Notice> void Tell(GameObject* object, Notice notice) {
    if (!object) return;
    for (Listener* listener : object->GetComponents<Listener>()) {
        try {
            notice(*listener);
        } catch (...) {
            Log::Exception(object->name + ", touched by a pointer", std::current_exception());
        }
    }
}

// Calls `visit` with each object that a pointer could touch at this point, the uppermost first, until it returns true.
template <class Visit> bool VisitAt(GameObject& object, Vector2 point, const Visit& visit) {
    if (!object.ActiveInHierarchy() || object.IsDestroying()) return false;
    if (auto* group = object.GetComponent<CanvasGroup>(); group && group->Enabled() && !group->blocksPointers)
        return false;
    const auto* rect = object.GetComponent<CanvasRect>();
    const auto* mask = rect ? object.GetComponent<Mask>() : nullptr;
    if (mask && mask->Enabled() && !rect->ContainsScreenPoint(point)) return false;
    const auto& children = object.GetTransform().Children();
    for (size_t i = children.size(); i-- > 0;)
        if (VisitAt(children[i]->gameObject, point, visit)) return true;
    if (!rect) return false;
    for (Component* component : object.Components())
        if (auto* graphic = component->Type().Cast<Graphic>(*component);
            graphic && graphic->isTarget && graphic->Enabled())
            return rect->ContainsScreenPoint(point) && visit(object);
    return false;
}

// Returns the control that a pointer over this object would press.
GameObject* ControlOf(GameObject* over) {
    GameObject* control = NearestObject<HandlesPress>(over);
    return control ? control : NearestObject<HandlesClick>(over);
}

void CollectNamed(GameObject& object, std::string_view name, std::vector<CanvasRect*>& found) {
    if (!object.ActiveInHierarchy()) return;
    if (object.name == name)
        if (auto* rect = object.GetComponent<CanvasRect>()) found.push_back(rect);
    for (Transform* child : object.GetTransform().Children()) CollectNamed(child->gameObject, name, found);
}

}  // namespace

CanvasSystem& Canvases() { return World::Current().Module<CanvasSystem>(); }

CanvasSystem::CanvasSystem() {
    Graphics();  // makes sure that the painter is cleared in each frame before anything is painted
    Input().findControl = [](const std::string& name) { return FindTapPoint(name); };
}

std::vector<Canvas*> CanvasSystem::Canvases() const {
    std::vector<Canvas*> shown;
    for (auto& each : canvases) {
        Canvas* canvas = each.Get();
        // A canvas below another one is painted as a part of it.
        if (canvas && canvas->IsActiveAndEnabled() && canvas->GetComponent<CanvasRect>()->GetCanvas() == canvas)
            shown.push_back(canvas);
    }
    std::stable_sort(shown.begin(), shown.end(), [](auto* a, auto* b) {
        return a->inWorld != b->inWorld ? a->inWorld : a->sortingOrder < b->sortingOrder;
    });
    return shown;
}

std::vector<GameObject*> CanvasSystem::ObjectsAt(Vector2 screenPoint) const {
    std::vector<GameObject*> found;
    const auto shown = Canvases();
    for (size_t i = shown.size(); i-- > 0;) {
        shown[i]->Rebuild();
        VisitAt(shown[i]->gameObject, screenPoint, [&](GameObject& object) {
            found.push_back(&object);
            return false;
        });
    }
    return found;
}

GameObject* CanvasSystem::TopmostAt(Vector2 screenPoint) const {
    GameObject* topmost = nullptr;
    const auto shown = Canvases();
    for (size_t i = shown.size(); i-- > 0 && !topmost;) {
        shown[i]->Rebuild();
        VisitAt(shown[i]->gameObject, screenPoint, [&](GameObject& object) {
            topmost = &object;
            return true;
        });
    }
    return topmost;
}

std::vector<CanvasRect*> CanvasSystem::ControlsNamed(std::string_view name) const {
    std::vector<CanvasRect*> found;
    for (Canvas* canvas : Canvases()) CollectNamed(canvas->gameObject, name, found);
    std::sort(found.begin(), found.end(), [](auto* a, auto* b) { return a->Id() < b->Id(); });
    return found;
}

const Pointer* CanvasSystem::FindPointer(int id) const {
    auto found = pointers.find(id);
    return found == pointers.end() ? nullptr : &found->second;
}

bool CanvasSystem::IsPressed(const GameObject& control) const {
    return std::ranges::any_of(pointers,
                               [&](const auto& each) { return each.second.isDown && each.second.pressed == &control; });
}

bool CanvasSystem::IsHeld(const GameObject& control) const {
    return std::ranges::any_of(pointers,
                               [&](const auto& each) { return each.second.isDown && each.second.dragged == &control; });
}

void CanvasSystem::Select(GameObject* control) {
    if (control) pad.Choose(*control);
    GameObject* before = selected.Get();
    if (control == before) return;
    selected = control;
    Tell<HandlesSelect>(before, [](HandlesSelect& listener) { listener.OnDeselect(); });
    Tell<HandlesSelect>(control, [](HandlesSelect& listener) { listener.OnSelect(); });
}

// --- Pointers ---

// Returns the real time of the last frame. Presses of this frame may be as old, and the frame may have been long.
static double LastFrame() { return Time().RealNow() - Time().RealDelta(); }

// A player who fires or jumps as a window opens by itself goes on until he has seen it. None of these presses is meant
// for the window, until he pauses, or for two seconds if he doesn't.
bool CanvasSystem::GoesOnPlaying() const {
    constexpr double pause = 0.5, longest = 2;
    return LastFrame() < std::min(playedAt + pause, sawGameAt + longest);
}

void CanvasSystem::ReadInput() {
    InputDevices& input = Input();
    const auto isTap = [](const PointerEvent& event) {
        return event.pointer >= 0 && event.pointer < FirstByName &&
               (event.kind == PointerEvent::Kind::Down || event.kind == PointerEvent::Kind::Up);
    };
    const bool presses = input.IsDown(Key::MouseLeft) || input.IsDown(Key::PadA) || input.IsDown(Key::PadB) ||
                         std::ranges::any_of(input.PointerEvents(), isTap);
    // A scene that loads will take the place of the game, such as the menu when the room is gone.
    const bool seesGame = !input.IsGameCovered() && !GetScenes().IsLoading();
    if (seesGame) sawGameAt = Time().RealNow();
    if (seesGame || (presses && GoesOnPlaying())) playedAt = Time().RealNow();
    // The pointer comes back where the player last clicked, and a window that opens by itself may have a button there.
    // In the middle it has none.
    const bool comesFree = std::exchange(wasCaptured, input.CursorLocked()) && !wasCaptured;
    if (comesFree && input.IsGameCovered() && GoesOnPlaying()) input.PutMouse(input.ScreenSize() / 2);
    for (const PointerEvent& event : input.PointerEvents()) Process(event);
    pad.Update();
}

void CanvasSystem::Process(const PointerEvent& event) {
    Pointer& pointer = pointers[event.pointer];
    pointer.id = event.pointer;
    Move(pointer, event.position);
    switch (event.kind) {
        case PointerEvent::Kind::Move: break;
        case PointerEvent::Kind::Down: Press(pointer); break;
        case PointerEvent::Kind::Up: Lift(pointer, false); break;
        case PointerEvent::Kind::Cancel: Lift(pointer, true); break;
        case PointerEvent::Kind::Scroll:
            pointer.scroll = event.scroll;
            Tell<HandlesScroll>(NearestObject<HandlesScroll>(pointer.over.Get()),
                                [&](HandlesScroll& listener) { listener.OnScroll(pointer); });
            break;
    }
    // A finger that was lifted no longer points anywhere; the mouse still does.
    if (event.pointer != PointerEvent::Mouse && !pointer.isDown) {
        Hover(pointer, nullptr);
        pointers.erase(event.pointer);
    }
}

void CanvasSystem::Move(Pointer& pointer, Vector2 position) {
    pointer.delta = position - pointer.position;
    pointer.position = position;
    Hover(pointer, TopmostAt(position));
    if (!pointer.isDown || !pointer.dragged || pointer.delta == Vector2::Zero) return;
    if (!pointer.isDragging) {
        // A control that was pressed itself, such as a slider, is dragged by the smallest motion. A list that is
        // dragged by one of its buttons only moves after dragDistance, so that the button can still be clicked.
        const bool own = pointer.dragged == pointer.pressed;
        const float least = dragDistance * Input().ScreenSize().y;
        if (!own && Vector2::Distance(position, pointer.pressPosition) < least) return;
        pointer.isDragging = true;
        Tell<HandlesDrag>(pointer.dragged.Get(), [&](HandlesDrag& listener) { listener.OnBeginDrag(pointer); });
    }
    Tell<HandlesDrag>(pointer.dragged.Get(), [&](HandlesDrag& listener) { listener.OnDrag(pointer); });
}

void CanvasSystem::Hover(Pointer& pointer, GameObject* object) {
    if (pointer.over == object) return;
    GameObject* before = pointer.over.Get();
    pointer.over = object;
    // Objects that contain both the old and the new one are not told, as the pointer stays inside of them.
    auto isBelow = [](GameObject* inner, GameObject* outer) {
        return inner && inner->GetTransform().IsChildOf(outer->GetTransform());
    };
    for (GameObject* left = before; left; left = left->Parent())
        if (!isBelow(object, left))
            Tell<HandlesHover>(left, [&](HandlesHover& listener) { listener.OnPointerExit(pointer); });
    for (GameObject* entered = object; entered; entered = entered->Parent())
        if (!isBelow(before, entered))
            Tell<HandlesHover>(entered, [&](HandlesHover& listener) { listener.OnPointerEnter(pointer); });
}

// A player who clicks twice means what he saw at first, not what the first click has put in its place. So a press that
// soon follows a click nearby only counts if the clicked control is still there, or another one of the same name, such
// as the next row of a list.
bool CanvasSystem::IsMeant(const Pointer& pointer, GameObject* control) const {
    if (pointer.id >= FirstByName) return true;
    constexpr double soon = 0.35;  // seconds
    const float nearby = Input().ScreenSize().y / 20;
    const auto& [time, place, clicked] = lastClick;
    if (LastFrame() >= time + soon) return true;
    const auto isSame = [&](const GameObject* other) { return other && other->name == clicked; };
    return Vector2::Distance(pointer.position, place) > nearby || isSame(control) ||
           isSame(ControlOf(TopmostAt(place)));
}

void CanvasSystem::Press(Pointer& pointer) {
    GameObject* over = pointer.over.Get();
    GameObject* control = ControlOf(over);
    // A finger on a fast list stops it or drags it on, whatever lies there.
    if (auto* list = Nearest<ScrollView>(over); list && list->IsRushing() && pointer.id < FirstByName) {
        over = &list->gameObject;
        control = nullptr;
    }
    const bool worksWhileHeld = control && !NearestObject<HandlesClick>(control);  // a joystick, for example
    if (Input().IsGameCovered() && GoesOnPlaying() && pointer.id != FirstByName && !worksWhileHeld) return;
    const bool isMeant = IsMeant(pointer, control);
    pointer.isDown = true;
    pointer.isDragging = false;
    pointer.pressPosition = pointer.position;
    pointer.pressed = isMeant || worksWhileHeld ? control : nullptr;
    pointer.dragged = NearestObject<HandlesDrag>(over);
    if (isMeant) Select(NearestObject<HandlesSelect>(over));
    Tell<HandlesPress>(pointer.pressed.Get(), [&](HandlesPress& listener) { listener.OnPointerDown(pointer); });
}

void CanvasSystem::Lift(Pointer& pointer, bool canceled) {
    if (!pointer.isDown) return;
    pointer.isDown = false;
    GameObject* pressed = pointer.pressed.Get();
    Tell<HandlesPress>(pressed, [&](HandlesPress& listener) { listener.OnPointerUp(pointer); });
    const bool stayed = pressed && ControlOf(pointer.over.Get()) == pressed;
    const bool draggedOther = pointer.isDragging && pointer.dragged != pressed;
    if (stayed && !draggedOther && !canceled) {
        // The end of a short click is told a frame later: see InputDevices::RunPending.
        if (pointer.id < FirstByName) lastClick = {LastFrame(), pointer.position, pressed->name};
        GameObject* clicked = NearestObject<HandlesClick>(pressed);
        if (clicked) playedAt = -1;  // a window that this opens answers at once
        Tell<HandlesClick>(clicked, [&](HandlesClick& listener) { listener.OnPointerClick(pointer); });
    }
    if (pointer.isDragging) {
        pointer.isDragging = false;
        Tell<HandlesDrag>(pointer.dragged.Get(), [&](HandlesDrag& listener) { listener.OnEndDrag(pointer); });
    }
    pointer.pressed = pointer.dragged = nullptr;
}

// --- Painting ---

void CanvasSystem::Layout() {
    std::erase_if(canvases, [](auto& canvas) { return !canvas; });
    const bool isSeen = Graphics().IsSeen();
    for (Canvas* canvas : Canvases()) {
        canvas->Rebuild();
        if (canvas->inWorld || !isSeen) continue;
        CanvasBrush brush(ScreenPainter());
        canvas->Paint(brush);
    }
    if (!isSeen) return;
    CanvasBrush brush(ScreenPainter());
    pad.Paint(brush);
}

}  // namespace engine
