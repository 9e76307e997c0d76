#include "menu/SettingsBuilder.h"

#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "core/WindowOverGame.h"
#include "engine/base/World.h"
#include "engine/platform/Platform.h"
#include "engine/render/Palette.h"
#include "menu/MenuKit.h"
#include "menu/ScreenSettings.h"
#include "menu/SettingsColor.h"
#include "menu/SettingsPanel.h"
#include "player/FogSwitcherSettings.h"
#include "player/PanelWidgets.h"
#include "player/SceneVisibility.h"
#include "player/SlowmoToggler.h"
#include "world/AnomalySwitcher.h"

namespace game {

using namespace Widgets;
using namespace MenuKit;

namespace {

// Places rows below each other, from the top down.
class Column {
public:
    // Places the row of a control, or any other part of the plate.
    void Add(CanvasRect& row, float height = RowHeight) {
        row.Pin({0.5f, 1}, {0, y}, {796, height});
        y -= height + 16;
    }
    void AddRowOf(Component& control) { Add(*control.transform.Parent()->GetComponent<CanvasRect>()); }

private:
    float y = -32;
};

void AddBeamColor(GameObject& plate, GameObject& panel, Column& column) {
    GameObject& row = Row(plate, "LaserColorRow", "Colour of the beam", Glyph("drop"), *PaletteColor("pink"));
    column.Add(*row.GetComponent<CanvasRect>(), 108);
    ColorPicker& picker = MakeColorPicker(row, "LaserColor");
    picker.GetComponent<CanvasRect>()->Pin({1, 0.5f}, {-80, 0}, {334, 104});
    Button& reset = IconButton(row, "LaserColorResetButton", Glyph("reload"));
    reset.GetComponent<CanvasRect>()->Pin({1, 0.5f}, {0, 0}, {60, 60});
    auto& color = panel.AddComponent<SettingsColor>([&](SettingsColor& setting) { setting.colorPicker = picker; });
    reset.OnClick.Add(color, &SettingsColor::ResetButtonClick);
}

// A row may hold two switches. The second one begins at this part of the width.
constexpr float second = 0.64f;
void FillRow(Toggle& toggle, GameObject& row, float from) {
    auto* part = toggle.transform.Parent()->GetComponent<CanvasRect>();
    part->transform.SetParent(&row.GetTransform(), false);
    part->SetAnchors({from, 0}, {1, 1});
    part->SetAnchoredPosition({});
    part->SetSizeDelta({});
    if (from == 0) return;
    constexpr float middle = 0.6f;  // leaves the control more room, and the title less
    auto* title = part->transform.Find("Title")->GetComponent<CanvasRect>();
    title->SetAnchors({0, 0}, {middle, 1});
    auto* place = toggle.GetComponent<CanvasRect>();
    place->SetAnchors({middle, 0.5f}, {middle, 0.5f});
}

// Adds the switch for slow motion. It is hidden in rooms, where nobody may slow the game down for the others.
void AddSlowMotion(GameObject& row, GameObject& panel) {
    Toggle& slow = SwitchRow(row, "SlowSwitch", "Slow", Glyph("clock"), *PaletteColor("orange"));
    FillRow(slow, row, second);
    slow.transform.Parent()->gameObject.AddComponent<ShowIfGameTypeIs>();
    slow.OnValueChanged.Add(panel.AddComponent<SlowmoToggler>(), &SlowmoToggler::Slowmo);
}

void AddWeather(GameObject& plate, SettingsPanel& settings, Column& column) {
    CanvasRect& row = Place(plate, "Weather");
    column.Add(row);
    row.gameObject.AddComponent<HideIfSceneActive>()._sceneName =
        "KelvaryRoom";  // the light makes no difference on this map
    settings._weatherSettings = row.gameObject;
    const auto addPart = [&](const char* name, const char* title, const char* icon, const char* color, float from) {
        Toggle& toggle = SwitchRow(row.gameObject, name, title, Glyph(icon), *PaletteColor(color));
        FillRow(toggle, row.gameObject, from);
        return Ref<Toggle>(toggle);
    };
    const Ref<Toggle> night = addPart("NightSwitch", "Night", "moon", "teal", 0);
    settings._dayTimeSwitcher = night->transform.Parent()->gameObject.AddComponent<AnomalySwitcher>();
    settings._dayTimeSwitcher->toggle = night;
    const Ref<Toggle> fog = addPart("FogSwitch", "Fog", "cloud", "grey", second);
    settings._fogSwitcherSettings = fog->transform.Parent()->gameObject.AddComponent<FogSwitcherSettings>();
    settings._fogSwitcherSettings->toggle = fog;
}

// Adds the buttons below the plate: links to pages of the game's maker, and the buttons that other windows add.
void AddBottomButtons(GameObject& plate) {
    CanvasRect& buttons = Place(plate, "Doors");
    buttons.Pin(Bottom, {0, -76}, {1240, 64});
    auto& row = buttons.gameObject.AddComponent<HorizontalLayout>();
    row.spacing = 12;
    row.alignment = Middle;
    const auto addLink = [&](const char* name, const char* text, const char* setting) {
        const std::string page = Platform().Setting(setting);
        if (page.empty()) return;
        Button& button = MakeButton(buttons.gameObject, name, text);
        RectOf(button).SetSizeDelta({220, 64});
        button.gameObject.AddComponent<ButtonLink>().page = page;
    };
    addLink("PrivacyButton", "Privacy policy", "privacyAddress");
    addLink("TermsButton", "Terms of service", "termsAddress");
    if (Platform().device.kind == DeviceKind::Computer) ScreenSettings::Build(buttons.gameObject);
}

void BuildMapSettings(Scene&) {
    GameObject& canvas = CreateCanvas("MapSettings", 25).gameObject;
    Image& plate = Window(canvas, "Settings", "Settings", {860, 480});
    GameObject& content = *plate.gameObject.Parent();
    CanvasRect& rows = Place(plate.gameObject, "Rows");
    rows.Stretch(0, 0, 0, 72);
    BuildSettings(rows.gameObject, canvas, true);
    auto* settings = canvas.GetComponent<SettingsPanel>();
    settings->_content = content;
    settings->_hideOnStart = true;
    content.AddComponent<WindowOverGame>();
    Button& close = IconButton(plate.gameObject, "SettingsCloseButton", Glyph("close"));
    close.GetComponent<CanvasRect>()->Pin({1, 1}, {20, 20}, {68, 68});
    close.OnClick.Add(*settings, &SettingsPanel::Hide);
}

const PlayLayer mapSettings(120, "Settings", BuildMapSettings);

}  // namespace

void BuildSettings(GameObject& plate, GameObject& panel, bool inMap) {
    AddBottomButtons(plate);
    Column column;
    Slider& look = SliderRow(plate, "LookSensitivitySlider", "Look speed", Glyph("aim"), *PaletteColor("blue"));
    Slider& volume = SliderRow(plate, "VolumeSlider", "Volume", Glyph("sound"), *PaletteColor("green"));
    Toggle& vibration = SwitchRow(plate, "VibrationSwitch", "Vibration", Glyph("vibration"), *PaletteColor("purple"));
    column.AddRowOf(look);
    column.AddRowOf(volume);
    CanvasRect& switches = Place(plate, "Switches");
    column.Add(switches);
    FillRow(vibration, switches.gameObject, 0);
    vibration.transform.Parent()->Find("Title")->gameObject.AddComponent<PlatformTextChanger>()._iosChangeToText =
        "Haptics";
    volume.gameObject.AddComponent<VolumeManager>();
    auto& settings = panel.AddComponent<SettingsPanel>();
    settings._content = panel;
    settings._lookSensitivity = look;
    settings._mainVolume = volume;
    settings._vibration = vibration;
    if (inMap) {
        AddSlowMotion(switches.gameObject, panel);
        AddWeather(plate, settings, column);
    } else {
        AddBeamColor(plate, panel, column);
    }
}

}  // namespace game
