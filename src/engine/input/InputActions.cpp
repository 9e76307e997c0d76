#include "engine/input/InputActions.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/base/Clock.h"
#include "engine/input/Input.h"

namespace engine {

// --- Controls ---

ControlPath::ControlPath(std::string_view text) {
    if (text.empty()) return;  // an empty binding, which the player may fill
    const size_t end = text.find('>'), slash = text.find('/');
    if (text[0] != '<' || end == text.npos || slash == text.npos || slash < end || slash + 1 == text.size())
        throw std::runtime_error("\"" + std::string(text) + "\" is no path of a control");
    device = text.substr(1, end - 1);
    control = text.substr(slash + 1);
    if (slash - end > 3 && text[end + 1] == '{') usage = text.substr(end + 2, slash - end - 3);
}

bool ControlPath::IsOn(const InputDevice& on) const {
    const bool isPointer = on.kind == "Mouse" || on.kind == "Touchscreen";
    return !control.empty() && (device == on.kind || (device == "Pointer" && isPointer)) &&
           (usage.empty() || usage == on.usage);
}

Vector2 ControlShaping::Apply(Vector2 value) const {
    if (restBelow > 0) {
        const float length = value.Length();
        if (length <= restBelow) return {};
        value *= std::min(1.0f, (length - restBelow) / (fullAbove - restBelow)) / length;
    }
    return value * scale;
}

// --- Actions ---

bool InputAction::Triggered() const { return performedFrame == Time().Frame(); }

void InputAction::Enable() {
    if (Enabled()) return;
    phase = ActionPhase::Waiting;
    unchecked = initialStateCheck;
}

void InputAction::Disable() {
    const bool underWay = IsPressed();
    value = {};
    if (underWay) Notify(ActionPhase::Canceled, 0);
    phase = ActionPhase::Disabled;
}

void InputAction::Notify(ActionPhase newPhase, int device) {
    phase = newPhase;
    const ActionContext context{this, phase, value, device};
    if (phase == ActionPhase::Performed) performedFrame = Time().Frame();
    (phase == ActionPhase::Started     ? OnStarted
     : phase == ActionPhase::Performed ? OnPerformed
                                       : OnCanceled)
        .Raise(context);
}

void InputAction::Update(Vector2 newValue, int device) {
    const bool same = newValue.x == value.x && newValue.y == value.y;
    const bool wasActive = IsPressed();
    const bool active =
        type == Type::Button ? CountsAsPressed(newValue.Length(), wasActive) : newValue.x != 0 || newValue.y != 0;
    if (type == Type::PassThrough) {
        value = newValue;
        Notify(ActionPhase::Performed, device);
        if (Enabled() && !active) phase = ActionPhase::Waiting;
    } else if (active) {
        value = newValue;
        if (!wasActive) Notify(ActionPhase::Started, device);
        // The callbacks of OnStarted may have disabled the action.
        if (Enabled() && (!wasActive || (type == Type::Value && !same))) Notify(ActionPhase::Performed, device);
    } else if (wasActive) {
        value = {};
        Notify(ActionPhase::Canceled, device);
        if (Enabled()) phase = ActionPhase::Waiting;
    }
}

InputAction* InputActionMap::FindAction(std::string_view nameOrId) const {
    for (auto& action : actions)
        if (action->name == nameOrId || (!action->id.empty() && action->id == nameOrId)) return action.get();
    return nullptr;
}

bool InputActionMap::Enabled() const {
    return std::any_of(actions.begin(), actions.end(), [](auto& action) { return action->Enabled(); });
}

void InputActionMap::Enable() {
    for (auto& action : actions) action->Enable();
}

void InputActionMap::Disable() {
    for (auto& action : actions) action->Disable();
}

// --- The whole set ---

InputActionMap* InputActions::FindMap(std::string_view nameOrId) const {
    for (auto& map : maps)
        if (map->name == nameOrId || (!map->id.empty() && map->id == nameOrId)) return map.get();
    return nullptr;
}

InputAction* InputActions::FindAction(std::string_view nameOrId) const {
    if (const size_t slash = nameOrId.find('/'); slash != nameOrId.npos) {
        InputActionMap* map = FindMap(nameOrId.substr(0, slash));
        return map ? map->FindAction(nameOrId.substr(slash + 1)) : nullptr;
    }
    for (auto& map : maps)
        if (InputAction* action = map->FindAction(nameOrId)) return action;
    return nullptr;
}

void InputActions::Enable() {
    for (auto& map : maps) map->Enable();
}

void InputActions::Disable() {
    for (auto& map : maps) map->Disable();
}

bool InputActions::Counts(const InputBinding& binding) const {
    return bindingMask.empty() || binding.groups.empty() ||
           std::find(binding.groups.begin(), binding.groups.end(), bindingMask) != binding.groups.end();
}

bool InputActions::Counts(const InputDevice& device) const {
    return devices.empty() || std::find(devices.begin(), devices.end(), device.id) != devices.end();
}

static Vector2 Farthest(Vector2 a, Vector2 b) { return b.SqrLength() > a.SqrLength() ? b : a; }

Vector2 InputActions::Read(const InputBinding& binding, const Devices& all) const {
    Vector2 parts[4];
    for (size_t i = 0; i < binding.parts.size(); ++i) {
        const auto& [path, shaping] = binding.parts[i];
        for (auto& device : all)
            if (path.IsOn(*device) && Counts(*device)) parts[i] = Farthest(parts[i], device->Read(path.control));
        parts[i] = shaping.Apply(parts[i]);
    }
    Vector2 value = parts[0];
    if (binding.kind == InputBinding::Kind::Axis) value = parts[1] - parts[0];
    if (binding.kind == InputBinding::Kind::Vector)
        value = Vector2::ClampLength({parts[3].x - parts[2].x, parts[0].x - parts[1].x}, 1);
    return binding.shaping.Apply(value);
}

Vector2 InputActions::Read(const InputAction& action, const Devices& all) const {
    Vector2 farthest;
    for (auto& binding : action.bindings)
        if (Counts(binding)) farthest = Farthest(farthest, Read(binding, all));
    return action.shaping.Apply(farthest);
}

void InputActions::ControlsChanged(const Devices& all, const InputDevice& device,
                                   const std::vector<std::string_view>& controls) {
    if (!Counts(device)) return;
    const int id = device.id;
    auto moved = [&](const InputBinding::Part& part) {
        return part.path.IsOn(device) && std::any_of(controls.begin(), controls.end(), [&](std::string_view control) {
                   const std::string& wanted = part.path.control;
                   return control.starts_with(wanted) &&
                          (control.size() == wanted.size() || control[wanted.size()] == '/');
               });
    };
    for (auto& map : maps) {
        for (auto& action : map->actions) {
            for (auto& binding : action->bindings) {
                if (!action->Enabled()) break;
                if (!Counts(binding) || std::none_of(binding.parts.begin(), binding.parts.end(), moved)) continue;
                if (action->type == InputAction::Type::PassThrough) {
                    action->Update(action->shaping.Apply(Read(binding, all)), id);
                } else {
                    action->Update(Read(*action, all), id);
                    break;
                }
            }
        }
    }
}

void InputActions::CheckInitialStates(const Devices& all) {
    for (auto& map : maps)
        for (auto& action : map->actions)
            if (std::exchange(action->unchecked, false) && action->Enabled())
                if (const Vector2 value = Read(*action, all); value.x != 0 || value.y != 0) action->Update(value, 0);
}

// --- Reading the text ---

using Json = nlohmann::ordered_json;

static ControlShaping ReadShaping(const Json& json) {
    ControlShaping shaping;
    if (auto scale = json.find("scale"); scale != json.end()) {
        if (scale->is_array())
            shaping.scale = {scale->at(0), scale->at(1)};
        else
            shaping.scale = Vector2::One * scale->get<float>();
    }
    if (auto zone = json.find("deadZone"); zone != json.end()) {
        shaping.restBelow = zone->at(0);
        shaping.fullAbove = zone->at(1);
        if (!(shaping.restBelow < shaping.fullAbove)) throw std::runtime_error("a dead zone must end above its start");
    }
    return shaping;
}

static InputBinding::Part ReadPart(const Json& json) {
    if (json.is_string()) return {ControlPath(json.get<std::string>()), {}};
    return {ControlPath(json.at("path").get<std::string>()), ReadShaping(json)};
}

static InputBinding ReadBinding(const Json& json) {
    InputBinding binding;
    if (json.is_string() || json.contains("path")) {
        binding.parts = {ReadPart(json)};
        return binding;
    }
    const bool isAxis = json.contains("negative");
    binding.kind = isAxis ? InputBinding::Kind::Axis : InputBinding::Kind::Vector;
    binding.name = json.value("name", "");
    binding.shaping = ReadShaping(json);
    using Names = std::vector<const char*>;
    for (const char* part : isAxis ? Names{"negative", "positive"} : Names{"up", "down", "left", "right"})
        binding.parts.push_back(ReadPart(json.at(part)));
    return binding;
}

static std::vector<std::string> SplitGroups(const std::string& text) {
    std::vector<std::string> groups;
    for (size_t start = 0; start < text.size();) {
        const size_t end = std::min(text.find(';', start), text.size());
        groups.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return groups;
}

static std::unique_ptr<InputAction> ReadAction(const std::string& name, const Json& json) {
    auto action = std::make_unique<InputAction>();
    action->name = name;
    action->id = json.value("id", "");
    const std::string type = json.value("type", "Value");
    if (type == "Button")
        action->type = InputAction::Type::Button;
    else if (type == "PassThrough")
        action->type = InputAction::Type::PassThrough;
    else if (type != "Value")
        throw std::runtime_error("\"" + type + "\" is no type of an action");
    action->control = json.value("control", type == "Button" ? "Button" : "Axis");
    action->initialStateCheck = json.value("initialStateCheck", false);
    action->shaping = ReadShaping(json);
    const Json byGroups = json.value("bindings", Json::object());
    for (auto& [groups, bindings] : byGroups.items()) {
        for (const Json& binding : bindings) {
            action->bindings.push_back(ReadBinding(binding));
            action->bindings.back().groups = SplitGroups(groups);
        }
    }
    return action;
}

std::shared_ptr<InputActions> InputActions::FromJson(std::string_view text) {
    auto actions = std::make_shared<InputActions>();
    try {
        const Json json = Json::parse(text);
        actions->name = json.value("name", "");
        for (auto& scheme : json.value("schemes", Json::array()))
            actions->schemes.push_back({scheme.at("name"), scheme.value("group", scheme.at("name").get<std::string>()),
                                        scheme.value("devices", std::vector<std::string>())});
        for (auto& [name, map] : json.at("maps").items()) {
            auto made = std::make_unique<InputActionMap>();
            made->name = name;
            made->id = map.value("id", "");
            for (auto& [actionName, action] : map.at("actions").items())
                made->actions.push_back(ReadAction(actionName, action));
            actions->maps.push_back(std::move(made));
        }
    } catch (const Json::exception& error) {
        throw std::runtime_error(std::string("the text of the input actions is wrong: ") + error.what());
    }
    Input().listeners.push_back(actions);
    return actions;
}

}  // namespace engine
