#include "core/Glyphs.h"
#include "core/WindowOverGame.h"
#include "engine/render/Graphics.h"
#include "engine/render/Palette.h"
#include "menu/MenuKit.h"
#include "menu/ScreenSettings.h"
#include "online/session/settings/bl_SingleSettingsBinding.h"

namespace game::ScreenSettings {

using namespace Widgets;
using namespace MenuKit;
using TarnwickOnline::bl_SingleSettingsBinding;

void Build(GameObject& buttons) {
    GameObject& screen = CreateCanvas("Screen", 26).gameObject;
    GameObject& plate = MenuKit::Window(screen, "ScreenWindow", "Screen", {800, 490}).gameObject;
    GameObject& content = *plate.Parent();
    content.AddComponent<WindowOverGame>();
    float y = -104;
    const auto addRow = [&](const char* name, const char* setting, const char* title, const char* icon,
                            const char* color, std::vector<std::string> options) {
        GameObject& row = Row(plate, std::string(name) + "Row", title, Glyph(icon), *PaletteColor(color));
        row.GetComponent<CanvasRect>()->Pin(Top, {0, y}, {720, RowHeight});
        y -= RowHeight + 16;
        Button& button = BigButton(row, std::string(name) + "Button", "");
        RectOf(button).Pin({1, 0.5f}, {0, 0}, {280, 64});
        auto& steps = row.AddComponent<bl_SingleSettingsBinding>([&](bl_SingleSettingsBinding& made) {
            made.SettingKeyName = setting;
            made.optionsNames = std::move(options);
            made.optionText = button.transform.Find("Label")->GetComponent<Text>();
        });
        button.OnClick.Add(steps, [&steps] {
            steps.ChangeOption(1);
            steps.SaveValue();
            Apply();
        });
    };
    addRow("DisplayMode", "Display Mode", "Display mode", "eye", "blue", {"In a window", "Full screen"});
    addRow("Resolution", "Resolution", "Resolution", "grow", "purple", Resolutions());
    addRow("Quality", "Quality", "Quality", "brush", "orange", Graphics().QualityNames());
    addRow("FrameRate", "Frame Rate", "Frame rate", "clock", "green", {"Same as screen", "30", "60", "120", "144"});
    Button& close = IconButton(plate, "ScreenCloseButton", Glyph("close"));
    RectOf(close).Pin(UpperRight, {20, 20}, {68, 68});
    close.OnClick.Add(close, [&content] { content.SetActive(false); });
    content.SetActive(false);

    Button& open = MakeButton(buttons, "ScreenButton", "Screen");
    RectOf(open).SetSizeDelta({140, 64});
    open.OnClick.Add(open, [&content] {
        content.SetActive(true);
        // Loads the settings anew, since some of them can also be changed while driving (see DisplaySwitches).
        for (auto* setting : content.GetComponentsInChildren<bl_SingleSettingsBinding>()) setting->Load();
    });
}

}  // namespace game::ScreenSettings
