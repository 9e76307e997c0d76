#include "vehicles/control/Menu.h"

#include "engine/base/Scenes.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/platform/Platform.h"
#include "vehicles/control/UserInput.h"

namespace game::Trundor {

static const char* KeyOf(bool first) { return first ? "GamePadP1" : "GamePadP2"; }

void Menu::Wake() {
    if (CanHideMainMenu && MainParent) MainParent->SetActive(false);
    for (const ButtonScene& entry : ButtonScenes)
        if (entry.Btn) entry.Btn->OnClick.Add(*this, [scene = entry.Scene] { GetScenes().Load(scene); });
    if (HelpUIParent && Platform().device.kind != DeviceKind::Computer) HelpUIParent->SetActive(false);
}

void Menu::Start() {
    std::vector<std::string> options{"None"};
    for (const InputDevice* pad : Input().Gamepads()) options.push_back(pad->name);
    const auto fill = [&](const Ref<DropDown>& list, bool first) {
        if (!list) return;
        list->SetOptions(options);
        list->OnValueChanged.Add(*this, [this, first](int index) { SelectGamepad(first, index); });
        const int stored = Preferences().GetInt(KeyOf(first), 0);
        list->SetValue(stored > 0 && stored < int(options.size()) ? stored : 0);
    };
    fill(GamepadPlayer1, true);
    fill(GamepadPlayer2, false);
}

// Players don't share a gamepad: who chooses it takes it from the other.
void Menu::SelectGamepad(bool first, int index) {
    Preferences().SetInt(KeyOf(first), index);
    const auto pads = Input().Gamepads();
    const auto& own = first ? GamepadPlayer1 : GamepadPlayer2;
    const auto& other = first ? GamepadPlayer2 : GamepadPlayer1;
    const auto& device = first ? UserInput::DevicePlayer1 : UserInput::DevicePlayer2;
    device = 0;
    if (index <= 0) return;
    if (index > int(pads.size())) {  // the gamepad was unplugged meanwhile
        own->SetValue(0);
        return;
    }
    device = pads[index - 1]->id;
    if (other && other->Value() == index) other->SetValue(0);
}

void Menu::OnDisable() {
    if (HelpUIParent) HelpUIParent->SetActive(false);
}

void Menu::Update() {
    const auto toggle = [](const Ref<GameObject>& panel) { panel->SetActive(!panel->ActiveSelf()); };
    if (HelpUIParent && Input().Pressed(Key::F1)) return toggle(HelpUIParent);
    if (CanHideMainMenu && MainParent && Input().Pressed(Key::Escape)) toggle(MainParent);
}

}  // namespace game::Trundor
