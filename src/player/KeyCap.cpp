#include "player/KeyCap.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/input/OwnKeys.h"
#include "engine/input/Presses.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Font.h"
#include "engine/ui/Widgets.h"

namespace game {

namespace {

class KeyCap : public Component {
public:
    std::string usual;
    Ref<Text> text;

    void Write() {
        forPad = Input().UsesPad();
        isElsewhere = Presses::Current().IsKeyElsewhere(gameObject.Parent()->name);
        const std::string name = PressedFor(gameObject.Parent()->name, usual);
        text->SetText(name);
        GetComponent<CanvasRect>()->SetSizeDelta({name.empty() ? 0 : 14 + float(Letters(name).size()) * 9, 24});
    }

    void OnEnable() override {
        OwnKeys::OnChosen->Add(*this, &KeyCap::Write);
        Write();
    }
    void OnDisable() override { OwnKeys::OnChosen->RemoveAll(*this); }
    void Update() override {
        if (forPad != Input().UsesPad() || isElsewhere != Presses::Current().IsKeyElsewhere(gameObject.Parent()->name))
            Write();
    }

private:
    bool forPad = false, isElsewhere = false;
};

// Gamepad controls and the names that are printed on the pad.
constexpr std::pair<std::string_view, const char*> padNames[] = {
    {"buttonSouth", "A"},          {"buttonEast", "B"},
    {"buttonWest", "X"},           {"buttonNorth", "Y"},
    {"leftShoulder", "LB"},        {"rightShoulder", "RB"},
    {"leftTrigger", "LT"},         {"rightTrigger", "RT"},
    {"leftStickPress", "LS"},      {"select", "Back"},
    {"rightStickPress", "RS"},     {"start", "Start"},
    {"dpad/up", "\u271A\u2191"},   {"dpad/down", "\u271A\u2193"},
    {"dpad/left", "\u271A\u2190"}, {"dpad/right", "\u271A\u2192"}};

}  // namespace

std::string PressedFor(std::string_view control, std::string_view key) {
    if (Presses::Current().IsKeyElsewhere(control)) return "";
    if (Input().UsesPad()) {
        const std::string button = Input().PadControlFor(control);
        const auto* name = std::ranges::find(padNames, button, &std::pair<std::string_view, const char*>::first);
        return name == std::end(padNames) ? "" : name->second;
    }
    const Key usual = KeyFromName(key);
    if (usual == Key::None) return std::string(key);
    const std::vector<Key> own = OwnKeys::InPlaceOf(usual);
    return own.empty() ? "" : KeyLabel(own.front());
}

void AddKey(GameObject& control, std::string_view key) {
    if (Platform().device.kind != DeviceKind::Computer) return;
    auto& cap = Widgets::Panel(control, "Key", {0, 0, 0, 0.45f}, 6);
    cap.isTarget = false;
    cap.GetRect().Pin({1, 0}, {6, -6}, {0, 24});
    cap.gameObject.AddComponent<KeyCap>([&](KeyCap& made) {
        made.usual = key;
        made.text = Widgets::Label(cap.gameObject, "Text", "", 16);
        made.text->GetRect().Stretch();
    });
}

}  // namespace game
