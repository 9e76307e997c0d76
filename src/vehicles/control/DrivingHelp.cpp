#include "vehicles/control/DrivingHelp.h"

#include "core/Glyphs.h"
#include "engine/input/Key.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Widgets.h"
#include "vehicles/control/DisplaySwitches.h"
#include "vehicles/control/Menu.h"

namespace game::Trundor {

using namespace Widgets;

namespace {

constexpr float width = 520, rowHeight = 32;

constexpr std::pair<const char*, const char*> keys[] = {{"W  S", "drive, brake and reverse"},
                                                        {"A  D", "steer"},
                                                        {"Space", "hand brake"},
                                                        {"F", "boost"},
                                                        {"Shift  Ctrl", "gears"},
                                                        {"L", "lights"},
                                                        {"Q  E  X", "indicators"},
                                                        {"C", "another view"},
                                                        {"R", "back on the wheels"},
                                                        {"T", "hitch a trailer"},
                                                        {"Num 2  Num 8", "lean back and forward"},
                                                        {"G", "get out"}};

template <class Switch> void AddSwitch(GameObject& panel, const char* name, float x, float y) {
    auto& button = MakeButton(panel, name, "");
    button.GetComponent<CanvasRect>()->Pin({0, 1}, {x, y}, {width / 2 - 36, 48});
    button.gameObject.AddComponent<Switch>(
        [&](Switch& made) { made.CurrentFpsText = Ref<Text>(button.GetComponentInChildren<Text>(true)); });
}

// Returns these names, separated by two spaces, as they are printed on the player's keyboard.
std::string Printed(std::string_view names) {
    std::string printed;
    for (size_t at = 0; at < names.size();) {
        const std::string_view name = names.substr(at, names.find("  ", at) - at);
        const Key key = KeyFromName(name);
        printed += (at > 0 ? "  " : "") + (key == Key::None ? std::string(name) : KeyLabel(key));
        at += name.size() + 2;
    }
    return printed;
}

}  // namespace

void AddDrivingHelp(GameObject& controls) {
    if (Platform().device.kind != DeviceKind::Computer) return;
    constexpr float listHeight = rowHeight * float(std::size(keys));
    auto& panel = Panel(CreateCanvas("DrivingHelp", 21).gameObject, "DrivingHelp");  // over the play screen
    panel.GetRect().Pin({0.5f, 0.5f}, {0, 20}, {width, listHeight + 184});
    float y = -24;
    for (const auto& [key, what] : keys) {
        auto& name = Label(panel.gameObject, "Key", Printed(key), 20, {0, 0.5f});
        name.color = Accent;
        name.GetRect().Pin({0, 1}, {32, y}, {150, rowHeight});
        Label(panel.gameObject, "What", what, 20, {0, 0.5f}).GetRect().Pin({0, 1}, {190, y}, {310, rowHeight});
        y -= rowHeight;
    }
    Label(panel.gameObject, "Gamepad", "Gamepad", 20, {0, 0.5f}).GetRect().Pin({0, 1}, {32, y - 16}, {150, 48});
    auto& pads = MakeDropDown(panel.gameObject, "GamepadPlayer1");
    pads.GetComponent<CanvasRect>()->Pin({0, 1}, {190, y - 16}, {298, 48});
    AddSwitch<QualitySwitch>(panel.gameObject, "QualitySwitch", 32, y - 80);
    AddSwitch<TargetFrameSwitch>(panel.gameObject, "TargetFrameSwitch", width / 2 + 4, y - 80);
    auto& close = MakeIconButton(panel.gameObject, "DrivingHelpCloseButton", Glyph("close"), ControlColor);
    close.GetComponent<CanvasRect>()->Pin({1, 1}, {16, 16}, {56, 56});
    close.OnClick.Add(close, [&panel] { panel.gameObject.SetActive(false); });
    panel.gameObject.SetActive(false);
    controls.AddComponent<Menu>([&](Menu& menu) {
        menu.HelpUIParent = panel.gameObject;
        menu.GamepadPlayer1 = pads;
    });
}

}  // namespace game::Trundor
