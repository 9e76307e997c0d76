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

// What a callback learns: the action, why it is called, and the value at that moment.
struct ActionContext {
    InputAction* action = nullptr;
    ActionPhase phase = ActionPhase::Waiting;
    Vector2 value;
    int device = 0;  // id of the device whose control moved, see InputDevices::FindDevice

    float Axis() const { return value.x; }
};

// Where a control is: "<Gamepad>/leftStick/x", "<XRController>{LeftHand}/grip". "<Pointer>" is a mouse or a finger.
struct ControlPath {
    std::string device, usage, control;

    ControlPath() = default;
    explicit ControlPath(std::string_view text);  // throws std::runtime_error when it is no path
    bool IsOn(const InputDevice& device) const;
};

// What happens to a control's value on its way: near rest it counts as rest, then it is scaled.
struct ControlShaping {
    float restBelow = 0, fullAbove = 1;
    Vector2 scale = Vector2::One;

    Vector2 Apply(Vector2 value) const;
};

// A way to reach an action: one control, or several that make up an axis or a vector.
struct InputBinding {
    enum class Kind { Single, Axis, Vector };  // the parts: negative, positive; up, down, left, right
    struct Part {
        ControlPath path;
        ControlShaping shaping;
    };

    std::string name;
    Kind kind = Kind::Single;
    std::vector<Part> parts;
    std::vector<std::string> groups;  // of the control schemes it belongs to; without any it belongs to all
    ControlShaping shaping;
};

// Something that the player can do, whichever control he uses for it.
//  Button: started and performed when it goes down, canceled when it comes up.
//  Value: started and performed when it leaves rest, performed at every change, canceled when it is back at rest.
//    Of several controls the one that is farthest from rest counts.
//  PassThrough: performed at every change of any of its controls.
// Callbacks come at the start of the frame, before the frame hooks of the components.
class InputAction {
public:
    enum class Type { Value, Button, PassThrough };

    std::string name, id;
    Type type = Type::Value;
    std::string control;             // the kind it expects: "Axis", "Vector2", "Button"
    bool initialStateCheck = false;  // a control that is held already when the action is switched on counts
    ControlShaping shaping;
    std::vector<InputBinding> bindings;

    Event<ActionContext> OnStarted, OnPerformed, OnCanceled;

    ActionPhase Phase() const { return phase; }
    Vector2 Vector() const { return value; }
    float Axis() const { return value.x; }
    bool IsPressed() const { return phase == ActionPhase::Started || phase == ActionPhase::Performed; }
    bool Triggered() const;  // performed in this frame

    bool Enabled() const { return phase != ActionPhase::Disabled; }
    void Enable();
    void Disable();  // cancels what is under way

private:
    friend class InputActions;
    void Update(Vector2 newValue, int device);
    void Notify(ActionPhase newPhase, int device);

    ActionPhase phase = ActionPhase::Disabled;
    Vector2 value;
    int64_t performedFrame = -1;
    bool unchecked = false;  // just enabled, with an initial state to look at
};

// Actions that are switched on and off together.
class InputActionMap {
public:
    std::string name, id;
    std::vector<std::unique_ptr<InputAction>> actions;

    InputAction* FindAction(std::string_view nameOrId) const;
    bool Enabled() const;  // any of its actions is
    void Enable();
    void Disable();
};

struct ControlScheme {
    std::string name;
    std::string group;
    std::vector<std::string> devices;  // devices that it needs, such as "Gamepad"
};

// A set of action maps, read from JSON text (assets/input/README.md describes the form). All actions are off at
// first. It listens to the devices of the world in which it was made for as long as it is kept.
class InputActions {
public:
    // Throws std::runtime_error that says what is wrong with the text.
    static std::shared_ptr<InputActions> FromJson(std::string_view text);

    std::string name;
    std::vector<std::unique_ptr<InputActionMap>> maps;
    std::vector<ControlScheme> schemes;
    std::string bindingMask;   // only bindings of this group count; empty: all
    std::vector<int> devices;  // ids of the only ones that count; empty: all

    InputActionMap* FindMap(std::string_view nameOrId) const;
    InputAction* FindAction(std::string_view nameOrId) const;  // also "Map/Action"
    void Enable();
    void Disable();

private:
    friend class InputDevices;
    using Devices = std::vector<std::unique_ptr<InputDevice>>;

    // Some controls of a device have new values.
    void ControlsChanged(const Devices& all, const InputDevice& device, const std::vector<std::string_view>& controls);
    void CheckInitialStates(const Devices& all);
    bool Counts(const InputBinding& binding) const;
    bool Counts(const InputDevice& device) const;
    Vector2 Read(const InputBinding& binding, const Devices& all) const;
    Vector2 Read(const InputAction& action, const Devices& all) const;
};

}  // namespace engine
