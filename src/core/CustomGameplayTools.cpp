/*
 * Runs methods by name, directly or across a room, and converts the values involved to and from
 * text. Offline, InvokeActionForAllGameTypes calls the component at once. In a room it sends the
 * call through the network view, either straight to the view's own object or, for objects further
 * down, as a method name and texts to a relay method. CallWithTexts does the reverse: it reads the
 * texts as the parameter kinds of the named method and calls it. ToText and ReadArgument therefore
 * have to agree on how each kind is written.
 */
#include "core/CustomGameplayTools.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/Lower.h"
#include "engine/base/Log.h"
#include "engine/base/Scenes.h"
#include "engine/base/TypeName.h"
#include "engine/math/Color.h"
#include "engine/net/Player.h"
#include "engine/net/RealtimeClient.h"

namespace game {

namespace {

// Without a precision, to_chars writes the fewest digits that read back as the same float,
// whatever the locale. 32 characters are enough for any float.
std::string ShortestText(float number) {
    char text[32];
    return std::string(text, std::to_chars(text, text + sizeof text, number).ptr);
}

// Reads numbers that are separated by commas. Returns an empty list if there is anything else or not exactly `count` of
// them.
std::vector<float> ReadNumbers(std::string_view text, size_t count) {
    // Brackets and spaces go first, so "(1.50, 0.00, -2.25)" is parsed as "1.50,0.00,-2.25".
    std::string plain;
    for (char c : text)
        if (c != '(' && c != ')' && !std::isspace(uint8_t(c))) plain += c;
    std::vector<float> numbers;
    const char* at = plain.data();
    const char* const end = at + plain.size();
    for (;;) {
        float number;
        const auto [next, error] = std::from_chars(at, end, number);
        // Leaving the loop here discards the numbers read so far. A trailing comma ends up here
        // too, because nothing is left to parse after it.
        if (error != std::errc() || !std::isfinite(number) || (next != end && *next != ',')) break;
        numbers.push_back(number);
        if (next == end) return numbers.size() == count ? numbers : std::vector<float>();
        at = next + 1;
    }
    return {};
}

std::invalid_argument WrongForm(std::string_view kind, std::string_view text) {
    return std::invalid_argument("Invalid " + std::string(kind) + " format: " + std::string(text));
}

// The limit applies to the sum of the absolute coordinates: (600000, 500000, 0) adds up to 1100000
// and is refused, although each coordinate is below the limit.
constexpr float farthest = 1e6f;  // metres from the origin that a vector may lie at, along all three axes together

template <class T> Value ReadNumber(const std::string& text) {
    T number = 0;
    const char* const end = text.data() + text.size();
    const auto [next, error] = std::from_chars(text.data(), end, number);
    // The number must use up the whole text, so "12a" gives an empty value, as does "1.5" for a
    // whole number.
    return error == std::errc() && next == end ? Value(number) : Value();
}

// Turns a text into the kind of value that the parameter takes. Returns an empty value if the text doesn't fit.
Value ReadArgument(const std::string& text, ParameterKind parameter) {
    switch (parameter) {
        // Only the two spellings that ToText writes are accepted; "true" gives an empty value.
        case ParameterKind::Truth: return text == "True" || text == "False" ? Value(text == "True") : Value();
        case ParameterKind::Whole: return ReadNumber<int64_t>(text);
        case ParameterKind::Number: return ReadNumber<float>(text);
        case ParameterKind::Vector: {
            const auto n = ReadNumbers(text, 3);
            const bool isNear = !n.empty() && std::abs(n[0]) + std::abs(n[1]) + std::abs(n[2]) < farthest;
            return isNear ? Value(Vector3(n[0], n[1], n[2])) : Value();
        }
        case ParameterKind::Rotation: {
            const auto n = ReadNumbers(text, 4);
            return n.empty() ? Value() : Value(Quaternion(n[0], n[1], n[2], n[3]));
        }
        case ParameterKind::Text: break;
    }
    // A text parameter takes the characters unchanged, even if they look like a number.
    return text;
}

// Whether the view's object has a component that passes calls on to the objects below it.
bool PassesOn(const NetworkView& view) {
    return std::ranges::any_of(view.gameObject.Components(),
                               [](const Component* part) { return part->Type().methods.Has("SendRpcToChild"); });
}

// The path from a view down to one of its objects. Two objects below one view may have methods of the same name.
std::string PlaceBelow(const NetworkView& view, const Transform& place) {
    // Climbs to the view and adds the sibling numbers on the way back: the second child of the
    // view's first child gets "0/1/". The place must lie below the view, since the climb ends
    // nowhere else.
    if (&place == &view.transform) return {};
    return PlaceBelow(view, *place.Parent()) + std::to_string(place.SiblingIndex()) + '/';
}

}  // namespace

bool CustomGameplayTools::IsSceneActive(std::string_view sceneName) { return GetScenes().Find(sceneName) != nullptr; }

std::string CustomGameplayTools::GetActiveSceneName() {
    for (Scene* scene : GetScenes().Loaded())
        if (scene->Name() != "MainGameplay" && scene->Name() != "MainGameplay_Online") return scene->Name();
    return {};
}

void CustomGameplayTools::InvokeActionForAllGameTypes(std::string_view methodName, Component* component,
                                                      const ValueList& args, const Target& target) {
    if (!component) return;
    // Offline the target plays no part, and the arguments keep their own types instead of becoming
    // texts.
    if (GameStatus::GameType() == GameStatusType::Offline) {
        if (!component->Type().methods.Has(methodName))
            Log::Warning(component->Type().name + " lists no method " + std::string(methodName) +
                         " to be called by name");
        component->CallWith(methodName, args);
        return;
    }
    NetworkView* view = ViewOf(component->gameObject);
    if (!view) return;
    // The direct way needs the component to sit on the view's own object and no relay to be there.
    // With a relay, calls to that object travel as texts as well.
    if (&view->gameObject == &component->gameObject && !PassesOn(*view)) {
        view->CallWith(methodName, target, args);
        return;
    }
    // All calls travel under the same two method names. So the key under which the room keeps only the latest call has
    // to name the object and the method.
    const Target receivers = target.IsLatestOnly()
                                 ? target.LatestOnly(PlaceBelow(*view, component->transform) + std::string(methodName))
                                 : target;
    if (args.empty()) {
        view->Call("SendRpcToChildWithoutParams", receivers, std::string(methodName));
        return;
    }
    std::vector<std::string> texts;
    // ToText throws for a kind that it can't write, which happens before anything is sent.
    for (const Value& arg : args) texts.push_back(ToText(arg));
    view->Call("SendRpcToChild", receivers, std::string(methodName), texts);
}

NetworkView* CustomGameplayTools::FindView(int viewId) {
    NetworkView* view = Realtime().FindView(viewId);
    if (!view) Log::Warning("There is no network view with id " + std::to_string(viewId));
    return view;
}

void CustomGameplayTools::WarnOfMissing(const std::type_info& type, int viewId) {
    Log::Warning("Component: " + ShortTypeName(type) + ", on object with viewID " + std::to_string(viewId) +
                 " is not found.");
}

void CustomGameplayTools::ChangeOwnerToLocalPlayer(NetworkView& view) {
    // Ownership is only requested if another player number holds the view.
    if (view.Owner() != Realtime().Me().Number()) view.TakeOwnership();
}

void CustomGameplayTools::SetPlayerCustomProperties(Player& player, const Value& key, Value value) {
    player.Set(key, std::move(value));
}

std::string CustomGameplayTools::ColorToString(Color color) {
    if (color == Color::Red) return "red";
    if (color == Color::Green) return "green";
    if (color == Color::White) return "white";
    return {};
}

Color CustomGameplayTools::StringToColor(std::string_view name) {
    // Upper and lower case count as equal. Colours don't all survive a round trip: one that
    // ColorToString writes as an empty text comes back as black.
    const std::string lower = Lower(name);
    if (lower == "red") return Color::Red;
    if (lower == "green") return Color::Green;
    if (lower == "white") return Color::White;
    return Color::Black;
}

Vector3 CustomGameplayTools::StringToVector3(std::string_view text) {
    // The distance limit of ReadArgument doesn't apply here, and a text that doesn't fit throws
    // instead of giving an empty value.
    const auto n = ReadNumbers(text, 3);
    if (n.empty()) throw WrongForm("Vector3", text);
    return {n[0], n[1], n[2]};
}

Quaternion CustomGameplayTools::StringToQuaternion(std::string_view text) {
    const auto n = ReadNumbers(text, 4);
    if (n.empty()) throw WrongForm("Quaternion", text);
    return {n[0], n[1], n[2], n[3]};
}

// The stored type decides the form. Truth values, texts and floating-point numbers are matched
// first, so the conversion to a whole number never gets to see them.
std::string CustomGameplayTools::ToText(const Value& argument) {
    if (auto* truth = argument.If<bool>()) return *truth ? "True" : "False";
    if (auto* text = argument.If<std::string>()) return *text;
    if (auto* number = argument.If<float>()) return ShortestText(*number);
    // Narrowed to float, the precision in which ReadArgument reads numbers: 16777217.0 is sent as
    // 16777216.
    if (auto* number = argument.If<double>()) return ShortestText(float(*number));
    if (auto whole = argument.To<int64_t>()) return std::to_string(*whole);
    if (auto* v = argument.If<Vector3>()) {
        char text[160];
        // Vectors are rounded to hundredths, so 1.234 arrives as 1.23, while rotations below keep
        // all digits of their floats. Three of the largest floats, with signs and separators,
        // still fit into the buffer.
        std::snprintf(text, sizeof text, "(%.2f, %.2f, %.2f)", v->x, v->y, v->z);
        return text;
    }
    if (auto* q = argument.If<Quaternion>())
        return "(" + ShortestText(q->x) + ", " + ShortestText(q->y) + ", " + ShortestText(q->z) + ", " +
               ShortestText(q->w) + ")";
    throw std::invalid_argument("a value of this kind cannot be relayed");
}

CallResult CustomGameplayTools::CallWithTexts(Component& component, const std::string& methodName,
                                              const std::vector<std::string>& texts, const CallInfo& info) {
    const MethodTable& methods = component.Type().methods;
    // Calls from this device, or with sender 0, use Call; those of other players go through
    // CallFromPeer.
    const bool fromHere = info.sender == 0 || info.sender == Realtime().Me().Number();
    std::string problem = "Error casting parameters of " + methodName;
    // Several methods may share the name. The texts are read anew for each one, since "5" can be a
    // whole number, a float or a text depending on the parameter.
    for (const Method& method : methods.All()) {
        if (method.name != methodName) continue;
        if (method.parameters.size() != texts.size()) {
            problem = Format("Parameter count mismatch in {0}: expected {1}, got {2}", methodName,
                             method.parameters.size(), texts.size());
            continue;
        }
        ValueList args;
        // A text that doesn't fit still takes its place as an empty value, so the later arguments
        // keep their positions.
        for (size_t i = 0; i < texts.size(); ++i) args.push_back(ReadArgument(texts[i], method.parameters[i]));
        const CallResult result = fromHere ? methods.Call(component, methodName, args, info)
                                           : methods.CallFromPeer(component, methodName, args, info);
        if (result == CallResult::NotAllowed)
            Log::Warning(component.Type().name + "::" + methodName + " was not called for player " +
                         std::to_string(info.sender) + ": he may not");
        // Only wrong arguments let the next method of this name have a try. Any other result, a
        // refusal included, ends the search, so at most one of them runs.
        if (result != CallResult::WrongArguments) return result;
    }
    // Reached when no method took the arguments. The text is that of the last count mismatch, or
    // the casting message if there was none.
    Log::Error(problem);
    return CallResult::WrongArguments;
}

}  // namespace game
