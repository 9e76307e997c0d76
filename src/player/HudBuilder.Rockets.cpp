// Buttons for the rockets that the tool gun sticks onto things: one starts them all, one opens the settings of the
// rocket that the player points at.
#include "player/HudBuilder.h"
#include "core/Glyphs.h"
#include "core/WindowOverGame.h"
#include "menu/MenuKit.h"
#include "player/KeyCap.h"
#include "weapons/StickyRocketsManager.h"

namespace game::HudBuilder {

using namespace Widgets;

namespace {

// Adds a button between the turn arrows of the gravity gun and the buttons of the events.
Button& AddRocketButton(GameObject& parent, const char* name, const char* glyph, const char* key, float x) {
    auto& button = MakeIconButton(parent, name, Glyph(glyph), Accent);
    button.transform.Find("Icon")->GetComponent<Image>()->color = OnAccent;
    At(button, lowerRight, {x, 453}, 76);
    AddKey(button.gameObject, key);
    button.gameObject.SetActive(false);
    return button;
}

struct Row {
    const char* name;
    float min, max;
};

// The canvas lies above all others of the play screen.
GameObject& AddRocketPanel() {
    constexpr Row rows[] = {
        {"power", 0, 300}, {"startDelay", 0, 10}, {"workingTime", 1, 30}, {"verticalPower", 0, 200}};
    Image& plate = MenuKit::Window(CreateCanvas("Rockets", 26).gameObject, "RocketSettings", "Rocket", {560, 470});
    GameObject& window = plate.transform.Parent()->gameObject;
    window.SetActive(false);
    auto& settings = window.AddComponent<StickyRocketSettingsPanel>();
    window.AddComponent<WindowOverGame>();
    float y = -104;
    for (const Row& row : rows) {
        Text& label = Label(plate.gameObject, std::string(row.name) + "Label", "");
        label.GetRect().Pin({0.5f, 1}, {0, y}, {480, 30});
        Slider& slider = MakeSlider(plate.gameObject, row.name, row.min, row.max);
        slider.SetWholeNumbers(true);
        slider.GetComponent<CanvasRect>()->Pin({0.5f, 1}, {0, y - 32}, {480, 40});
        settings.sliders.push_back({row.name, Ref<Slider>(slider), Ref<Text>(label)});
        y -= 86;
    }
    Button& close = MenuKit::IconButton(plate.gameObject, "RocketCloseButton", Glyph("close"));
    close.GetComponent<CanvasRect>()->Pin({1, 1}, {-16, -16}, {64, 64});
    close.OnClick.Add([panel = Ref<GameObject>(window)] { panel->SetActive(false); });
    return window;
}

}  // namespace

void AddRockets(Hud& hud) {
    auto& manager = hud.screen.AddComponent<StickyRocketsManager>();
    Button& start = AddRocketButton(hud.screen, "StartRocketsButton", "rocket", "U", -450);
    start.OnClick.Add(manager, &StickyRocketsManager::StartRockets);
    manager.StartRocketsButton = start.gameObject;
    Button& set = AddRocketButton(hud.screen, "RocketSettingsButton", "settings", "I", -366);
    manager.settingsButton = set.gameObject;
    set.OnClick.Add([panel = Ref<GameObject>(AddRocketPanel())] { panel->SetActive(true); });
}

}  // namespace game::HudBuilder
