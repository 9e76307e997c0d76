#include "engine/input/Input.h"

#include <algorithm>
#include <cmath>

#include "engine/input/InputActions.h"
#include "engine/input/KeyFingers.h"
#include "engine/input/Presses.h"

namespace engine {

// The device that has a key, and the name of the control there.
struct KeyControl {
    const char* device;
    std::string control;
};

static KeyControl ControlOf(Key key) {
    switch (key) {
        case Key::MouseLeft: return {"Mouse", "leftButton"};
        case Key::MouseRight: return {"Mouse", "rightButton"};
        case Key::MouseMiddle: return {"Mouse", "middleButton"};
        case Key::PadA: return {"Gamepad", "buttonSouth"};
        case Key::PadB: return {"Gamepad", "buttonEast"};
        case Key::PadX: return {"Gamepad", "buttonWest"};
        case Key::PadY: return {"Gamepad", "buttonNorth"};
        case Key::PadLeftShoulder: return {"Gamepad", "leftShoulder"};
        case Key::PadRightShoulder: return {"Gamepad", "rightShoulder"};
        case Key::PadBack: return {"Gamepad", "select"};
        case Key::PadStart: return {"Gamepad", "start"};
        case Key::PadLeftStick: return {"Gamepad", "leftStickPress"};
        case Key::PadRightStick: return {"Gamepad", "rightStickPress"};
        default: break;
    }
    std::string name(KeyName(key));
    name[0] = char(std::tolower(name[0]));
    return {"Keyboard", name};
}

static bool IsOnKeyboard(Key key) { return key < Key::MouseLeft; }
static bool IsOnPad(Key key) { return key >= Key::PadA; }
static bool IsPad(const InputDevice& device) { return device.kind == "Gamepad" && !device.name.empty(); }
static bool IsControl(Key key) { return key == Key::LeftCtrl || key == Key::RightCtrl; }

Vector2 InputDevice::Read(std::string_view control) const {
    auto value = [&](std::string_view name) {
        auto found = controls.find(name);
        return found == controls.end() ? 0 : found->second;
    };
    if (controls.contains(control)) return {value(control), 0};
    const std::string base(control);
    return {value(base + "/x"), value(base + "/y")};
}

InputDevices::InputDevices() = default;
InputDevices::~InputDevices() = default;

InputDevices& Input() { return World::Current().Module<InputDevices>(); }

// Key::None stands for numbers beyond the table, as a stored binding may hold any number.
const InputDevices::KeyState& InputDevices::State(Key key) const {
    return keys[size_t(key) < keys.size() ? size_t(key) : size_t(Key::None)];
}

bool InputDevices::Held(Key key) const { return State(key).held; }
bool InputDevices::Pressed(Key key) const { return State(key).pressed; }
bool InputDevices::Released(Key key) const { return State(key).released; }

Key InputDevices::FirstPressed() const {
    const auto first = std::ranges::find(keyChanges, true, &KeyChange::down);
    return first == keyChanges.end() ? Key::None : first->key;
}

const Touch* InputDevices::FindTouch(int id) const {
    auto found = std::find_if(touches.rbegin(), touches.rend(), [&](const Touch& touch) { return touch.id == id; });
    return found == touches.rend() ? nullptr : &*found;
}

float InputDevices::Axis(std::string_view name) const {
    auto keyAxis = [&](Key negative, Key otherNegative, Key positive, Key otherPositive) {
        return float(Held(positive) || Held(otherPositive)) - float(Held(negative) || Held(otherNegative));
    };
    auto either = [](float keys, float pad) { return keys != 0 ? keys : pad; };
    constexpr float unitsPerPixel = 0.05f, unitsPerNotch = 0.1f;
    if (name == "Horizontal")
        return either(keyAxis(Key::A, Key::LeftArrow, Key::D, Key::RightArrow), PadAxis("leftStick/x"));
    if (name == "Vertical")
        return either(keyAxis(Key::S, Key::DownArrow, Key::W, Key::UpArrow), PadAxis("leftStick/y"));
    if (name == "Mouse X") return mouseDelta.x * unitsPerPixel;
    if (name == "Mouse Y") return mouseDelta.y * unitsPerPixel;
    if (name == "Mouse ScrollWheel") return mouseScroll.y * unitsPerNotch;
    if (name == "RT") return PadAxis("rightTrigger");
    if (name == "LT") return PadAxis("leftTrigger");
    if (name == "DPH") return PadAxis("dpad/x");
    if (name == "DPV") return PadAxis("dpad/y");
    return 0;
}

float InputDevices::PadAxis(std::string_view control) const {
    float farthest = 0;
    for (auto& device : devices) {
        const float value = device->Read(control).x;
        if (device->kind == "Gamepad" && std::abs(value) > std::abs(farthest)) farthest = value;
    }
    return farthest;
}

// --- Devices ---

InputDevice* InputDevices::FindDevice(int id) {
    auto found = std::find_if(devices.begin(), devices.end(), [&](auto& device) { return device->id == id; });
    return found == devices.end() ? nullptr : found->get();
}

const InputDevice* InputDevices::FindDevice(int id) const { return const_cast<InputDevices*>(this)->FindDevice(id); }

std::vector<const InputDevice*> InputDevices::Gamepads() const {
    std::vector<const InputDevice*> pads;
    for (auto& device : devices)
        if (device->kind == "Gamepad" && !device->name.empty()) pads.push_back(device.get());
    return pads;
}

// Returns the device without a name of this kind: the keyboard, the mouse, or the one that on-screen controls write to.
InputDevice& InputDevices::Device(std::string_view kind, std::string_view usage) {
    for (auto& device : devices)
        if (device->kind == kind && device->usage == usage && device->name.empty()) return *device;
    devices.push_back(std::make_unique<InputDevice>());
    InputDevice& made = *devices.back();
    made.id = ++lastDevice;
    made.kind = kind;
    made.usage = usage;
    return made;
}

int InputDevices::PlugIn(std::string kind, std::string name) {
    devices.push_back(std::make_unique<InputDevice>());
    InputDevice& made = *devices.back();
    made.id = ++lastDevice;
    made.kind = std::move(kind);
    made.name = name.empty() ? made.kind : std::move(name);
    return made.id;
}

void InputDevices::Unplug(int id) {
    Later([this, id] {
        InputDevice* device = FindDevice(id);
        if (!device) return;
        const InputDevice& pushed = Presses::Current().PushedOn(*device);
        for (int key = int(Key::PadA); key < int(keys.size()); ++key)
            if (keys[key].down && pushed.Read(ControlOf(Key(key)).control).x != 0) SetKey(Key(key), false, id);
        std::vector<std::pair<std::string, float>> atRest;
        for (auto& [control, value] : device->controls) atRest.emplace_back(control, 0.0f);
        Write(*device, std::move(atRest));
        std::erase_if(devices, [&](auto& each) { return each->id == id; });
        usesPad &= !Gamepads().empty();
    });
}

void InputDevices::Write(InputDevice& device, std::vector<std::pair<std::string, float>> changes) {
    const InputDevice& pushed = IsPad(device) ? Presses::Current().PushedOn(device) : device;
    // Setting an axis also sets its two halves, and the other way round.
    static constexpr struct {
        std::string_view axis, negative, positive;
    } axes[] = {{"/x", "/left", "/right"}, {"/y", "/down", "/up"}};
    for (size_t i = 0, given = changes.size(); i < given; ++i) {
        const auto [name, value] = changes[i];
        const size_t slash = name.rfind('/');
        if (slash == std::string::npos) continue;
        const std::string base = name.substr(0, slash), last = name.substr(slash);
        for (auto& [axis, negative, positive] : axes) {
            auto with = [&](std::string_view part) { return base + std::string(part); };
            if (last == axis) {
                changes.emplace_back(with(negative), std::max(0.0f, -value));
                changes.emplace_back(with(positive), std::max(0.0f, value));
            } else if (last == negative) {
                changes.emplace_back(with(axis), pushed.Read(with(positive)).x - value);
            } else if (last == positive) {
                changes.emplace_back(with(axis), value - pushed.Read(with(negative)).x);
            }
        }
    }

    if (IsPad(device)) {
        const auto isFar = [](const auto& change) { return std::abs(change.second) > 0.5f; };
        usesPad |= std::ranges::any_of(changes, isFar);
        Presses::Current().Keep(device, changes, GameIgnoresPads());
    }

    std::vector<std::string_view> changed;
    for (auto& [name, value] : changes) {
        float& control = device.controls[name];
        if (control == value) continue;
        control = value;
        changed.push_back(name);
    }
    if (changed.empty()) return;
    std::erase_if(listeners, [](auto& listener) { return listener.expired(); });
    const auto snapshot = listeners;
    for (auto& listener : snapshot)
        if (auto actions = listener.lock()) actions->ControlsChanged(devices, device, changed);
}

void InputDevices::SetKey(Key key, bool down, int deviceId) {
    KeyState& state = const_cast<KeyState&>(State(key));
    if (key == Key::None) return;
    if (down && !IsOnPad(key)) usesPad = false;
    Presses& presses = Presses::Current();
    const bool begins = down && !state.down;
    state.wentDown |= begins;
    if (down != state.down) keyChanges.push_back({key, down});
    state.down = down;
    InputDevice* pad = FindDevice(deviceId);
    const std::string control = ControlOf(key).control;
    if (pad) Write(*pad, {{control, float(down)}});
    if (begins) {
        const bool isTaken = pad            ? presses.buttons.contains(std::pair(deviceId, control))
                             : IsOnPad(key) ? GameIgnoresPads()
                                            : IsOnKeyboard(key) && presses.Touches(key);
        isTaken ? void(presses.keys.insert(key)) : void(presses.keys.erase(key));
    }
    const bool isForGame = !presses.keys.contains(key) && (covers == 0 || !IsOnKeyboard(key));
    if (!down || isForGame) TellGame(key, down, deviceId);
}

void InputDevices::TellGame(Key key, bool down, int deviceId) {
    KeyState& state = const_cast<KeyState&>(State(key));
    if (state.held == down) return;
    state.held = down;
    (down ? state.pressed : state.released) = true;
    auto [kind, control] = ControlOf(key);
    InputDevice* device = FindDevice(deviceId);
    Write(device ? *device : Device(kind), {{control, float(down)}});
}

// --- What the devices do ---

// Returns the name of a control in a Change. `device`: the id of the gamepad that has it, or else 0.
static std::string Named(std::string_view control, int device) {
    return std::string(control) + " " + std::to_string(device);
}

void InputDevices::Press(Key key, int pad) {
    Later(Named(KeyName(key), pad), 1, [this, key, pad] {
        if (typing && IsOnKeyboard(key)) {
            if (IsControl(key)) const_cast<KeyState&>(State(key)).down = true;
            if (key != Key::None) typed.push_back({"", key, IsDown(Key::LeftCtrl) || IsDown(Key::RightCtrl)});
            return;
        }
        if (pad != 0 && !FindDevice(pad)) return;  // the gamepad was pulled out meanwhile
        SetKey(key, true, pad);
        if (key == Key::MouseLeft && !cursorLocked && !mouseIsDown) {
            mouseIsDown = true;
            pointerEvents.push_back({PointerEvent::Kind::Down, PointerEvent::Mouse, mousePosition});
        }
    });
}

void InputDevices::Release(Key key, int pad) {
    Later(Named(KeyName(key), pad), 0, [this, key, pad] {
        SetKey(key, false, pad);
        if (key == Key::MouseLeft && mouseIsDown) {
            mouseIsDown = false;
            pointerEvents.push_back({PointerEvent::Kind::Up, PointerEvent::Mouse, mousePosition});
        }
    });
}

void InputDevices::GoBack() {
    Press(Key::Escape);
    Release(Key::Escape);
    Later([this, before = usesPad] { usesPad = before; });
}

void InputDevices::MouseMoved(Vector2 by) {
    mouseDelta += by;
    if (cursorLocked) return;
    mousePosition += by;
    pointerEvents.push_back({PointerEvent::Kind::Move, PointerEvent::Mouse, mousePosition});
}

// The end of a click may wait for the next frame. The motion after it waits, too, so that the click ends in its place.
void InputDevices::MoveMouse(Vector2 by) {
    Later(Named(KeyName(Key::MouseLeft), 0), {}, [this, by] { MouseMoved(by); });
}

void InputDevices::MoveMouseTo(Vector2 position) {
    Later(Named(KeyName(Key::MouseLeft), 0), {}, [this, position] { MouseMoved(position - mousePosition); });
}

void InputDevices::Scroll(Vector2 notches) {
    Later([this, notches] {
        mouseScroll += notches;
        if (!cursorLocked)
            pointerEvents.push_back({PointerEvent::Kind::Scroll, PointerEvent::Mouse, mousePosition, notches});
    });
}

void InputDevices::TouchDown(int id, Vector2 position) {
    Later(Named("finger", id), 1, [this, id, position] {
        if (const Touch* touch = FindTouch(id); touch && touch->IsDown()) return;
        touches.push_back({id, Touch::Phase::Began, position, {}});
        pointerEvents.push_back({PointerEvent::Kind::Down, id, position});
    });
}

void InputDevices::TouchMove(int id, Vector2 position) {
    Later(Named("finger", id), {}, [this, id, position] {
        auto* touch = const_cast<Touch*>(FindTouch(id));
        if (!touch || !touch->IsDown() || touch->position == position) return;
        touch->delta += position - touch->position;
        touch->position = position;
        if (touch->phase == Touch::Phase::Stationary) touch->phase = Touch::Phase::Moved;
        pointerEvents.push_back({PointerEvent::Kind::Move, id, position});
    });
}

void InputDevices::TouchUp(int id, bool canceled) {
    Later(Named("finger", id), 0, [this, id, canceled] {
        auto* touch = const_cast<Touch*>(FindTouch(id));
        if (!touch || !touch->IsDown()) return;
        pointerEvents.push_back({canceled ? PointerEvent::Kind::Cancel : PointerEvent::Kind::Up, id, touch->position});
        touch->phase = canceled ? Touch::Phase::Canceled : Touch::Phase::Ended;
    });
}

void InputDevices::Tilt(Vector3 gravity) {
    Later([this, gravity] { acceleration = gravity; });
}

void InputDevices::Type(std::string_view text) {
    Later([this, text = std::string(text)] {
        if (typing) typed.push_back({text});
    });
}

void InputDevices::SetControl(std::string_view path, float value, int device) {
    std::optional<float> push = std::abs(value);
    if (path.find("Stick/") != path.npos) push.reset();  // a stick steers, so it counts where it is now
    Later(Named(path, device), push, [this, path = ControlPath(path), value, device] {
        InputDevice* target = FindDevice(device);
        if (device != 0 && !target) return;
        Write(target ? *target : Device(path.device, path.usage), {{path.control, value}});
    });
}

void InputDevices::SetTyping(bool on, bool letters) {
    typesLetters = letters;
    if (typing == on) return;
    typing = on;
    if (!on) return;
    Later([this] {
        for (int key = 0; key < int(keys.size()); ++key)
            if (keys[key].held && IsOnKeyboard(Key(key))) SetKey(Key(key), false);
    });
}

void InputDevices::CoverGame(bool on) {
    covers += on ? 1 : -1;
    Later([this] {
        for (int key = 0; key < int(keys.size()); ++key)
            if (keys[key].down && IsOnKeyboard(Key(key)))
                TellGame(Key(key), covers == 0 && !Presses::Current().keys.contains(Key(key)));
    });
}

void InputDevices::LockCursor(bool on) {
    cursorLocked = on;
    if (!on) return;
    Later([this] {
        if (!mouseIsDown) return;
        mouseIsDown = false;
        pointerEvents.push_back({PointerEvent::Kind::Cancel, PointerEvent::Mouse, mousePosition});
    });
}

void InputDevices::UseKeysAsFingers(std::string_view json) {
    keyFingers = std::make_unique<KeyFingers>(json);
    Presses::Current().fingers = keyFingers.get();
}

std::string InputDevices::PadControlFor(std::string_view control) const {
    return keyFingers ? keyFingers->PadControlFor(control) : "";
}

bool InputDevices::PadChoosesControls() const { return keyFingers && !keyFingers->IsPlaying(); }

bool InputDevices::IsGameCovered() const { return !keyFingers || !keyFingers->SeesGame(); }

bool InputDevices::GameIgnoresPads() const { return typing || covers > 0 || PadChoosesControls(); }

void InputDevices::RunPending() {
    constexpr int patience = 2;  // frames; nothing piles up if somebody presses more often than there are frames
    // Presses in menus and windows keep their order, as digits of a code do. In the game they don't wait for each
    // other.
    bool pressWaits = false;
    for (Change& change : std::exchange(pending, {})) {
        Push& push = pushes[change.control];
        const bool isPress = change.pushedTo.value_or(0) > 0;
        push.waits |= (push.rose && change.pushedTo && *change.pushedTo < push.now) || (isPress && pressWaits);
        // Keys that are typed into a text field must not be overtaken by the letters.
        if (push.waits && change.waited < patience && !typing) {
            pressWaits |= isPress && keyFingers && IsGameCovered();
            ++change.waited;
            pending.push_back(std::move(change));
            continue;
        }
        if (change.pushedTo) {
            push.rose |= *change.pushedTo > push.now;
            push.now = *change.pushedTo;
        }
        change.make();
    }
}

void InputDevices::ReadInput() {
    for (KeyState& key : keys) key.pressed = key.released = key.wentDown = false;
    keyChanges.clear();
    mouseDelta = mouseScroll = {};
    pointerEvents.clear();
    typed.clear();
    std::erase_if(touches, [](const Touch& touch) { return !touch.IsDown(); });
    for (Touch& touch : touches) {
        touch.phase = Touch::Phase::Stationary;
        touch.delta = {};
    }
    for (auto& [control, push] : pushes) push.rose = push.waits = false;

    RunPending();
    // The game ignores gamepads while a window is open or they choose controls. Sticks that are still held afterwards
    // have an effect again.
    const auto updatePads = [this] {
        if (const bool ignores = GameIgnoresPads(); std::exchange(Presses::Current().padsIgnored, ignores) != ignores)
            for (auto& device : devices)
                if (IsPad(*device)) {
                    const auto& pushed = Presses::Current().PushedOn(*device).controls;
                    Write(*device, {pushed.begin(), pushed.end()});
                }
    };
    updatePads();
    if (keyFingers) {
        // Changes that callbacks of actions have added wait for the next frame, those of the fingers happen in this
        // one.
        auto added = std::exchange(pending, {});
        keyFingers->Update(*this);
        RunPending();
        pending.insert(pending.begin(), added.begin(), added.end());
        updatePads();
    }

    const Vector2 drag = touches.empty() ? Vector2::Zero : touches.front().delta;
    Write(Device("Mouse"), {{"delta/x", mouseDelta.x},
                            {"delta/y", mouseDelta.y},
                            {"scroll/x", mouseScroll.x},
                            {"scroll/y", mouseScroll.y}});
    Write(Device("Touchscreen"), {{"delta/x", drag.x}, {"delta/y", drag.y}});
    const auto snapshot = listeners;
    for (auto& listener : snapshot)
        if (auto actions = listener.lock()) actions->CheckInitialStates(devices);
}

}  // namespace engine
