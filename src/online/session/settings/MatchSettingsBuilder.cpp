// Builds the player's settings for rooms: how he looks round, what is drawn, and his keys. He opens them from the
// general settings.

#include <span>

#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "core/WindowOverGame.h"
#include "engine/base/World.h"
#include "engine/platform/Platform.h"
#include "engine/render/Palette.h"
#include "menu/MenuKit.h"
#include "menu/SettingsPanel.h"
#include "online/session/hud/bl_ConfirmationWindow.h"
#include "online/session/keys/bl_InputUI.h"
#include "online/session/settings/bl_RuntimeSettings.h"
#include "online/session/settings/bl_SingleSettingsBinding.h"
#include "online/session/settings/bl_SingleSettingsSlider.h"

namespace game::TarnwickOnline {

using namespace Widgets;
using namespace MenuKit;

namespace {

// --- One setting ---

struct Setting {
    // The key names the setting in the player's profile, and the names of the row and its control
    // are formed from it.
    const char *key, *title, *icon, *color;
    float smallest = 0, largest = 0;  // range of a number; both 0: the setting is on or off
};

// A range decides the kind of control: "FOV" runs from 50 to 90 and gets a slider, while "MouseH
// Invert" has no range and gets a button that switches between off and on.
constexpr Setting looking[] = {{"FOV", "Field of view", "binoculars", "blue", 50, 90},
                               {"Weapon FOV", "Weapon field of view", "aim", "orange", 40, 75},
                               {"MouseH Invert", "On foot, invert left and right", "reload", "purple"},
                               {"MouseV Invert", "On foot, invert up and down", "reload", "teal"}};
constexpr Setting drawing[] = {{"Bloom", "Bright things shine", "eye", "yellow"},
                               {"SSAO", "Shadows in corners", "cloud", "grey"},
                               {"MotionBlur", "Fast things blur", "run", "blue"},
                               {"CrAberration", "Coloured edges", "drop", "red"}};

void AddSlider(GameObject& row, const Setting& setting) {
    Slider& slider = MakeSlider(row, std::string(setting.key) + "Setting", setting.smallest, setting.largest);
    // The slider ends 88 from the right edge. The number beside it takes 72 of that, which leaves
    // a gap of 16.
    RectOf(slider).Pin({1, 0.5f}, {-88, 0}, {300, 64});
    Text& value = Label(row, "Value", "", 24);
    value.GetRect().Pin({1, 0.5f}, {0, 0}, {72, 40});
    row.AddComponent<bl_SingleSettingsSlider>([&](bl_SingleSettingsSlider& made) {
        made.SettingKeyName = setting.key;
        made.slider = slider;
        made.valueText = value;
        // The number takes the place of {0}, followed by a degree sign, as both settings with a
        // range are angles.
        made.valueFormat = "{0}\u00B0";
    });
}

void AddSteps(GameObject& row, const Setting& setting) {
    Button& button = BigButton(row, std::string(setting.key) + "Setting", "Off");
    RectOf(button).Pin({1, 0.5f}, {0, 0}, {140, 60});
    auto& steps = row.AddComponent<bl_SingleSettingsBinding>([&](bl_SingleSettingsBinding& made) {
        made.SettingKeyName = setting.key;
        // The order matters: for a setting that is true or false, bl_SingleSettingsBinding takes
        // the second option as true.
        made.optionsNames = {"Off", "On"};
        made.optionText = button.transform.Find("Label")->GetComponent<Text>();
    });
    // One step forward is enough to switch both ways, since after the last option comes the first:
    // from 0 to 1, and from 1 back to 0.
    button.OnClick.Add(steps, [&steps] { steps.ChangeOption(1); });
}

// Puts the rows below each other from the top of the tab. y falls by the height of a row and a gap
// of 16 each time, so the order in the table is the order on the screen.
void AddSettings(GameObject& tab, std::span<const Setting> settings) {
    float y = 0;
    for (const Setting& setting : settings) {
        GameObject& row = Row(tab, std::string(setting.key) + "Row", setting.title, Glyph(setting.icon),
                              *PaletteColor(setting.color));
        row.GetComponent<CanvasRect>()->Pin(Top, {0, y}, {800, RowHeight});
        (setting.largest > 0 ? AddSlider : AddSteps)(row, setting);
        y -= RowHeight + 16;
    }
}

// --- The keys ---

GameObject& MakeKeyRow(GameObject& tab) {
    // Builds the pattern for one row of the key list: a description and two buttons, for the
    // primary and the alternative key. AddKeys hands it to bl_InputUI as the prefab of its rows.
    CanvasRect& row = Place(tab, "KeyRow");
    row.SetSizeDelta({800, 60});
    Text& title = Label(row.gameObject, "Description", "", 24, {0, 0.5f});
    title.GetRect().Pin({0, 0.5f}, {12, 0}, {360, 56});
    const auto addKey = [&](const char* name, float x) -> Button& {
        Button& button = BigButton(row.gameObject, name, "None");
        RectOf(button).Pin({1, 0.5f}, {x, 0}, {196, 54});
        return button;
    };
    // Each button is 196 wide. The right one ends 8 from the edge and so begins at -204; the left
    // one ends at -212, which leaves 8 between them.
    Button &primary = addKey("PrimaryKey", -212), &alternative = addKey("AlternativeKey", -8);
    row.gameObject.AddComponent<bl_InputBindingUI>([&](bl_InputBindingUI& made) {
        made.Description = title;
        made.PrimaryButton = primary;
        made.AlternativeButton = alternative;
        made.PrimaryText = primary.transform.Find("Label")->GetComponent<Text>();
        made.AlternativeText = alternative.transform.Find("Label")->GetComponent<Text>();
    });
    // The pattern itself stays hidden, as it is no real row.
    row.gameObject.SetActive(false);
    return row.gameObject;
}

void AddKeys(GameObject& tab, GameObject& screen) {
    ScrollView& list = MakeScrollView(tab, "Keys");
    // Leaves 84 free at the bottom for the two buttons, which are 68 high, and a gap of 16.
    RectOf(list).Stretch(0, 84, 0, 0);
    // The shade belongs to the screen and not to the tab, so it covers the whole window while a
    // key is awaited.
    GameObject& shade = Cover(screen, "KeyWaiting").gameObject;
    Title(shade, "Text", "Press a key. Esc leaves it as it is.", 36).GetRect().SetSizeDelta({900, 60});
    shade.SetActive(false);
    const auto add = [&](const char* name, const char* text, float x, Color color) -> Button& {
        Button& button = BigButton(tab, name, text, nullptr, color);
        RectOf(button).Pin(Bottom, {x, 0}, {220, 68});
        return button;
    };
    Button &apply = add("KeysApplyButton", "Keep", -120, Accent), &revert = add("KeysRevertButton", "Undo", 120, Key);
    for (Button* button : {&apply, &revert}) button->gameObject.SetActive(false);  // no key has changed yet
    auto& keys = tab.AddComponent<bl_InputUI>([&](bl_InputUI& made) {
        made.rows.Prefab = MakeKeyRow(tab);
        // The rows go into the content of the scroll view, so that a long list can be scrolled.
        made.rows.Panel = list.content->transform;
        made.confirmation = bl_ConfirmationWindow::Add(screen);
        made.applyButton = apply.gameObject;
        made.revertButton = revert.gameObject;
        made.waiting = shade;
    });
    apply.OnClick.Add(keys, &bl_InputUI::Apply);
    revert.OnClick.Add(keys, &bl_InputUI::Revert);
}

// --- The window ---

void BuildMatchSettings(Scene& scene) {
    // The window is reached by a button among the "Doors" of the general settings. Outside a room,
    // or without that place, it returns before anything is created, so no half of it is left in
    // the scene.
    auto* settings = FindComponent<SettingsPanel>(scene);
    Transform* buttons = settings ? settings->transform.FindChildByName("Doors") : nullptr;
    if (!PlayLayer::IsInRoom(scene) || !buttons) return;
    GameObject& screen = CreateCanvas("MatchSettings", 26).gameObject;
    GameObject& plate = Window(screen, "MatchSettingsWindow", "", {900, 660}).gameObject;
    // The parent of the plate carries the components and is what gets switched on and off, so the
    // plate and all tabs appear and vanish together.
    GameObject& content = *plate.Parent();
    content.AddComponent<WindowOverGame>();
    auto& window = content.AddComponent<bl_RuntimeSettings>();
    // Each change is saved at once, which is why the window has a button to close but none to
    // save.
    window.autoSaveSettings = true;
    window.titleText = plate.GetTransform().Find("Title")->GetComponent<Text>();
    const auto addTab = [&](const char* name, const char* title) -> GameObject& {
        // Taken before the tab is added to the list, so it is the tab's own place there, as
        // ChangeWindow expects.
        const int index = int(window.windows.size());
        CanvasRect& tab = Place(plate, name);
        tab.Stretch(50, 28, 50, 176);
        Button& button = BigButton(plate, std::string(name) + "Button", title);
        // The second tab button stands in the middle: indices 0, 1 and 2 give -268, 0 and 268. At
        // a width of 256 that leaves 12 between them.
        RectOf(button).Pin(Top, {(float(index) - 1) * 268, -92}, {256, 64});
        // The index is copied, as it is gone when addTab returns, long before the click.
        button.OnClick.Add(window, [&window, index] { window.ChangeWindow(index); });
        window.windows.push_back({tab.gameObject, button, title});
        return tab.gameObject;
    };
    // The first tab added gets index 0, which is the defaultWindow that bl_RuntimeSettings opens
    // at its start.
    AddSettings(addTab("LookSettings", "View"), looking);
    AddSettings(addTab("PictureSettings", "Picture"), drawing);
    // Keys can be set only on a computer; other devices get two tabs.
    if (Platform().device.kind == DeviceKind::Computer) AddKeys(addTab("KeySettings", "Keys"), screen);
    Button& close = IconButton(plate, "MatchSettingsCloseButton", Glyph("close"));
    RectOf(close).Pin(UpperRight, {20, 20}, {68, 68});
    close.OnClick.Add(window, [&content] { content.SetActive(false); });
    // Stays hidden until the button below is clicked.
    content.SetActive(false);

    Button& open = MakeButton(buttons->gameObject, "MatchSettingsButton", "View, picture, keys");
    RectOf(open).SetSizeDelta({260, 64});
    // The general settings are hidden first, so that the two windows do not lie over each other.
    open.OnClick.Add(window, [&content, panel = Ref<SettingsPanel>(settings)] {
        panel->Hide();
        content.SetActive(true);
    });
}

// BuildMatchSettings is called by nobody in this file; it is handed to PlayLayer here, when the
// program sets up its globals.
const PlayLayer matchSettings(541, "MatchSettings", BuildMatchSettings);

}  // namespace

}  // namespace game::TarnwickOnline
