#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/math/Vector.h"

namespace engine {

class InputAction;
struct InputDevice;

enum class ActionPhase { Disabled, Waiting, Started, Performed, Canceled };

// Passed to callbacks: the action, the reason for the call, and the value at that moment.
struct ActionContext {
    InputAction* action = nullptr;
    ActionPhase phase = ActionPhase::Waiting;
    Vector2 value;
    int device = 0;  // id of the device whose control moved, see InputDevices::FindDevice

    float Axis() const { return value.x; }
};

// The path of a control: "<Gamepad>/leftStick/x", "<XRController>{LeftHand}/grip". "<Pointer>" is a mouse or a finger.
struct ControlPath {
    std::string device, usage, control;

    ControlPath() = default;
    explicit ControlPath(std::string_view text);  // throws std::runtime_error if `text` is no path
    bool IsOn(const InputDevice& device) const;
};

// How a control's value is changed before it is used: small values count as 0, then it is scaled.
struct ControlShaping {
    float restBelow = 0, fullAbove = 1;
    Vector2 scale = Vector2::One;

    Vector2 Apply(Vector2 value) const;
};

// One way to trigger an action: a single control, or several that make up an axis or a vector.
struct InputBinding {
    enum class Kind { Single, Axis, Vector };  // order of the parts: negative, positive; or up, down, left, right
    struct Part {
        ControlPath path;
        ControlShaping shaping;
    };

    std::string name;
    Kind kind = Kind::Single;
    std::vector<Part> parts;
    std::vector<std::string> groups;  // control schemes it belongs to; empty: all
    ControlShaping shaping;
};

// Something that the player can do, whatever control is used for it. By its type it is:
// Button: started and performed when it goes down, canceled when it comes up.
// Value: started and performed when it leaves rest, performed at every change, canceled when it is back at rest. Of
// several controls, the one farthest from rest counts.
// PassThrough: performed at every change of any of its controls.
//
// Callbacks are called at the start of the frame, before the components are updated.
class InputAction {
public:
    enum class Type { Value, Button, PassThrough };

    std::string name, id;
    Type type = Type::Value;
    std::string control;  // the kind of control it expects: "Axis", "Vector2", "Button"
    // If a control is already held when the action is enabled, the action starts at once.
    bool initialStateCheck = false;
    ControlShaping shaping;
    std::vector<InputBinding> bindings;

    Event<ActionContext> OnStarted, OnPerformed, OnCanceled;

    ActionPhase Phase() const { return phase; }
    Vector2 Vector() const { return value; }
    float Axis() const { return value.x; }
    bool IsPressed() const { return phase == ActionPhase::Started || phase == ActionPhase::Performed; }
    bool Triggered() const;  // whether it was performed in this frame

    bool Enabled() const { return phase != ActionPhase::Disabled; }
    void Enable();
    void Disable();  // cancels the action if it has started

private:
    friend class InputActions;
    void Update(Vector2 newValue, int device);
    void Notify(ActionPhase newPhase, int device);

    ActionPhase phase = ActionPhase::Disabled;
    Vector2 value;
    int64_t performedFrame = -1;
    bool unchecked = false;  // just enabled, and initialStateCheck has yet to be done
};

// Actions that are switched on and off together.
class InputActionMap {
public:
    std::string name, id;
    std::vector<std::unique_ptr<InputAction>> actions;

    InputAction* FindAction(std::string_view nameOrId) const;
    bool Enabled() const;  // whether any of its actions is enabled
    void Enable();
    void Disable();
};

struct ControlScheme {
    std::string name;
    std::string group;
    std::vector<std::string> devices;  // devices that it needs, such as "Gamepad"
};

// A set of action maps, read from JSON text (assets/input/README.md describes the format). All actions are disabled at
// first. As long as it exists, it reacts to the devices of the world in which it was made.
class InputActions {
public:
    // Throws std::runtime_error, which says what is wrong with the text.
    static std::shared_ptr<InputActions> FromJson(std::string_view text);

    std::string name;
    std::vector<std::unique_ptr<InputActionMap>> maps;
    std::vector<ControlScheme> schemes;
    std::string bindingMask;   // if set, only bindings of this group have an effect
    std::vector<int> devices;  // if not empty, only devices with these ids have an effect

    InputActionMap* FindMap(std::string_view nameOrId) const;
    InputAction* FindAction(std::string_view nameOrId) const;  // also "Map/Action"
    void Enable();
    void Disable();

private:
    friend class InputDevices;
    using Devices = std::vector<std::unique_ptr<InputDevice>>;

    // Called when some controls of a device have new values.
    void ControlsChanged(const Devices& all, const InputDevice& device, const std::vector<std::string_view>& controls);
    void CheckInitialStates(const Devices& all);
    bool Counts(const InputBinding& binding) const;
    bool Counts(const InputDevice& device) const;
    Vector2 Read(const InputBinding& binding, const Devices& all) const;
    Vector2 Read(const InputAction& action, const Devices& all) const;
};

}  // namespace engine
