#include "engine/input/KeyFingers.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/input/OwnKeys.h"
#include "engine/input/Presses.h"

namespace engine {

// Ids of the touches that keys make; no finger on a screen gets them.
constexpr int firstStickTouch = 101, firstKeyTouch = 110, firstPadTouch = 200;

static Key ReadKey(const std::string& name) {
    const Key key = KeyFromName(name);
    if (key == Key::None) throw std::runtime_error("there is no key \"" + name + "\"");
    return key;
}

KeyFingers::KeyFingers(std::string_view text) {
    using Json = nlohmann::ordered_json;
    try {
        const Json json = Json::parse(text);
        look = json.value("look", Names());
        capture = json.value("capture", Names());
        if (json.contains("free")) freeKey = ReadKey(json["free"]);
        const Json keys = json.value("keys", Json::object());
        for (auto& [name, controls] : keys.items()) {
            constexpr std::string_view shift = "Shift+";
            const bool withShift = name.starts_with(shift);
            fingers.push_back(
                {ReadKey(withShift ? name.substr(shift.size()) : name), withShift, controls.get<Names>()});
            ReadBars(fingers.back().controls, bars);
        }
        const Json pad = json.value("pad", Json::object());
        padLook = pad.value("look", "");
        const Json free = pad.value("free", Json::object());
        for (auto& [button, controls] : free.items()) {
            padFree = button;
            firstChoices = controls.get<Names>();
        }
        for (const char* place : {"buttons", "windows"}) {
            const Json buttons = pad.value(place, Json::object());
            for (auto& [control, controls] : buttons.items()) {
                padFingers.push_back({control, controls.get<Names>(), place == std::string_view("buttons")});
                ReadBars(padFingers.back().controls, padBars);
            }
        }
        for (auto& stick : json.value("sticks", Json::array())) {
            const auto names = stick.at("keys").get<std::array<std::string, 4>>();
            Stick made;
            std::transform(names.begin(), names.end(), made.keys.begin(), ReadKey);
            made.controls = stick.at("controls").get<Names>();
            sticks.push_back(std::move(made));
        }
    } catch (const Json::exception& error) {
        throw std::runtime_error(std::string("the text of the keys is wrong: ") + error.what());
    }
}

void KeyFingers::ReadBars(const Names& controls, Bars& bars) {
    std::string bar;
    for (const std::string& control : controls)
        if (control.starts_with('!'))
            bar = control.substr(1);
        else if (!bar.empty())
            bars[control] = bar;
}

static std::optional<Vector2> FindFirst(InputDevices& devices, const std::vector<std::string>& controls) {
    if (!devices.findControl) return {};
    for (auto& control : controls) {
        const bool ends = control.starts_with('!');
        if (auto place = devices.findControl(ends ? control.substr(1) : control)) return ends ? std::nullopt : place;
    }
    return {};
}

static bool IsMouse(Key key) { return key >= Key::MouseLeft && key <= Key::MouseMiddle; }
static bool HoldsShift(const InputDevices& devices) {
    return devices.IsDown(Key::LeftShift) || devices.IsDown(Key::RightShift);
}

// Returns the position of this stick, on the gamepad where it is farthest from rest.
static Vector2 ReadStick(const InputDevices& devices, const std::string& stick) {
    Vector2 farthest;
    for (const InputDevice* pad : devices.Gamepads())
        if (const Vector2 value = pad->Read(stick); value.Length() > farthest.Length()) farthest = value;
    return farthest;
}

static bool IsPushed(const InputDevices& devices, const std::string& button, bool before) {
    for (const InputDevice* pad : devices.Gamepads())
        if (CountsAsPressed(Presses::Current().PushedOn(*pad).Read(button).x, before)) return true;
    return false;
}

void KeyFingers::Update(InputDevices& devices) {
    UpdateCapture(devices);
    lookWasLifted = false;
    const bool keysMoved = MoveKeys(devices);
    if (MovePad(devices) || keysMoved) {
        // The cameras of vehicles follow the finger that went down last. So the one for looking round is lifted and
        // begins a new drag.
        LiftLook(devices);
    }
    DragLook(devices);
}

std::string KeyFingers::PadControlFor(std::string_view control) const {
    const auto found = std::ranges::find_if(
        padFingers, [&](const PadFinger& finger) { return std::ranges::count(finger.controls, control) > 0; });
    return found == padFingers.end() ? "" : found->control;
}

bool KeyFingers::Answers(const InputDevices& devices, const Finger& finger, Key key) {
    return std::ranges::count(OwnKeys::InPlaceOf(finger.key), key) > 0 && (!finger.withShift || HoldsShift(devices));
}

bool KeyFingers::Takes(InputDevices& devices, Key key) const {
    return std::ranges::any_of(fingers, [&](const Finger& finger) {
        return Answers(devices, finger, key) && FindFirst(devices, finger.controls);
    });
}

bool KeyFingers::TakesPad(InputDevices& devices, std::string_view control) const {
    if (control == padFree) return true;
    return std::ranges::any_of(padFingers, [&](const PadFinger& finger) {
        return finger.control == control && finger.whilePlaying == playing && FindFirst(devices, finger.controls);
    });
}

bool KeyFingers::IsKeyElsewhere(const InputDevices& devices, std::string_view control) const {
    const Bars& known = devices.UsesPad() ? padBars : bars;
    const auto bar = known.find(control);
    return bar != known.end() && devices.findControl && devices.findControl(bar->second);
}

void KeyFingers::UpdateCapture(InputDevices& devices) {
    seesGame = FindFirst(devices, capture).has_value();
    const bool canFree = seesGame && !devices.IsTyping();
    const bool padHolds = IsPushed(devices, padFree, padFreeWasHeld),
               padFrees = !std::exchange(padFreeWasHeld, padHolds) && padHolds;
    const bool before = freed;
    if (!seesGame || devices.WentDown(Key::PadB))
        freed = false;
    else if (canFree && OwnKeys::Any(freeKey, &InputDevices::WentDown))
        freed = !freed;
    else if (canFree)
        freed |= padFrees;
    switches = freed != before;
    playing = canFree && !freed;
    // A click beside a text field ends typing. The pointer is only captured when the button is up again.
    const bool clicks = !devices.CursorLocked() && devices.IsDown(Key::MouseLeft);
    const bool captured = playing && !clicks;
    if (devices.CursorLocked() != captured) devices.LockCursor(captured);
}

bool KeyFingers::MoveKeys(InputDevices& devices) {
    bool changed = false;
    const auto move = [&](Finger& finger, Key key, bool down) {
        const auto place = down ? FindFirst(devices, finger.controls) : std::nullopt;
        if (finger.heldBy != (down ? Key::None : key) || (down && !place)) return;
        if (!std::exchange(changed, true)) LiftLook(devices);
        const int touch = firstKeyTouch + int(&finger - fingers.data());
        down ? devices.TouchDown(touch, *place) : devices.TouchUp(touch);
        finger.heldBy = down ? key : Key::None;
    };
    // One slow frame may hold several presses, even two of the same key. They touch in the order of the presses.
    for (const auto& [key, down] : devices.KeyChanges())
        for (Finger& finger : fingers)
            if (!down || (Answers(devices, finger, key) && (!IsMouse(finger.key) || devices.CursorLocked())))
                move(finger, key, down);
    if (switches && playing && devices.WentDown(Key::PadB))
        for (Finger& finger : fingers)
            // If Escape would only touch one of the first choices, there is no window to close, so B doesn't press it.
            if (finger.key == Key::Escape && FindFirst(devices, finger.controls) != FindFirst(devices, firstChoices))
                for (const bool down : {true, false}) move(finger, Key::PadB, down);
    for (size_t i = 0; i < sticks.size(); ++i) {
        Stick& stick = sticks[i];
        const int touch = firstStickTouch + int(i);
        auto held = [&](int key) { return float(devices.Held(stick.keys[key])); };
        Vector2 direction = Vector2(held(3) - held(2), held(0) - held(1)).Normalized();
        if (direction == Vector2::Zero) direction = ReadStick(devices, "leftStick").Normalized();
        if (direction == Vector2::Zero) {
            if (stick.isDown) devices.TouchUp(touch);
            stick.isDown = false;
            continue;
        }
        if (!stick.isDown) {
            const auto place = FindFirst(devices, stick.controls);
            if (!place) continue;
            stick.middle = *place;
            devices.TouchDown(touch, stick.middle);
            stick.isDown = true;
        }
        // This is farther than any on-screen stick reaches, so the stick is pushed all the way.
        devices.TouchMove(touch, stick.middle + direction * devices.ScreenSize().y);
    }
    return changed;
}

bool KeyFingers::MovePad(InputDevices& devices) {
    bool changed = false;
    for (size_t i = 0; i < padFingers.size(); ++i) {
        PadFinger& finger = padFingers[i];
        const int touch = firstPadTouch + int(i);
        const bool held = IsPushed(devices, finger.control, finger.wasHeld),
                   begins = held && !finger.wasHeld && finger.whilePlaying == playing && !switches;
        finger.wasHeld = held;
        const auto place = begins ? FindFirst(devices, finger.controls) : std::nullopt;
        if (!place && !(finger.isDown && !held)) continue;
        LiftLook(devices);
        place ? devices.TouchDown(touch, *place) : devices.TouchUp(touch);
        finger.isDown = bool(place);
        changed = true;
    }
    return changed;
}

void KeyFingers::LiftLook(InputDevices& devices) {
    if (!lookIsDown) return;
    devices.TouchUp(lookTouch);
    lookIsDown = false;
    lookWasLifted = true;
}

void KeyFingers::DragLook(InputDevices& devices) {
    if (!devices.CursorLocked()) {
        LiftLook(devices);
        waiting = {};
        return;
    }
    const double now = Time().RealNow();
    // A stick that is pushed all the way turns the view as fast as a mouse that moves by so many pixels a second.
    constexpr float padSpeed = 720;
    const Vector2 pad = padLook.empty() ? Vector2::Zero : ReadStick(devices, padLook);
    const Vector2 motion = devices.MouseDelta() + pad * pad.Length() * padSpeed * Time().RealDelta();
    if (motion != Vector2::Zero) movedAt = now;
    waiting += motion;
    // After a rest a new drag begins, as a control that has appeared meanwhile only reacts to a new one.
    constexpr double rest = 0.15;
    if (now - movedAt > rest) LiftLook(devices);
    if (lookWasLifted || waiting == Vector2::Zero) return;
    if (!lookIsDown) {
        lookPosition = FindFirst(devices, look).value_or(devices.ScreenSize() * Vector2(0.75f, 0.5f));
        devices.TouchDown(lookTouch, lookPosition);
        lookIsDown = true;
    }
    lookPosition += std::exchange(waiting, {});
    devices.TouchMove(lookTouch, lookPosition);
}

}  // namespace engine
