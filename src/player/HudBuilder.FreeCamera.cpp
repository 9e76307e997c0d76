// The free camera: its button, and the controls that are shown only while it is on.

#include "player/HudBuilder.h"

#include "engine/net/RealtimeClient.h"
#include "engine/net/Room.h"
#include "player/FreeCamModeButton.h"
#include "player/SlowMoButton.h"
#include "player/SwitchUiVisibilityButton.h"

namespace game::HudBuilder {

using namespace Widgets;

namespace {

GameObject& AddSlowMotion(GameObject& screen) {
    Button& button = AddCorner(screen, "SlowMoButton", "clock", "N", upperRight, {-320, -20});
    Image& ring = Picture(button.gameObject, "Timer", DiscSprite());
    ring.GetRect().Stretch(4, 4, 4, 4);
    ring.color = Accent.WithAlpha(0.5f);
    ring.type = Image::Type::Filled;
    ring.fill = Image::Fill::Radial;
    ring.fillAmount = 0;
    ring.isTarget = false;
    ring.transform.SetAsFirstSibling();
    auto& slow = button.gameObject.AddComponent<SlowMoButton>();
    slow.timer = ring;
    button.OnClick.Add(slow, &SlowMoButton::Click);
    button.gameObject.SetActive(false);
    return button.gameObject;
}

// Shows slow motion in a room only while the player is alone there. It ends when another player joins.
class ShowWhileAlone : public Component {
public:
    Ref<GameObject> button;

    void Update() override {
        const Room* room = Realtime().CurrentRoom();
        const bool alone = room && room->Players().size() == 1;
        if (button && button->ActiveSelf() != alone) button->SetActive(alone);
    }
};

// Lies beside the play screen instead of on it, so that it stays visible when the play screen is hidden.
SwitchUiVisibilityButton& AddVisibilitySwitch(Hud& hud) {
    Button& button = AddCorner(hud.main.gameObject, "HudVisibilityButton", "eye", "M", upperRight, {-248, -20});
    auto& toggle = button.gameObject.AddComponent<SwitchUiVisibilityButton>();
    toggle.mainCanvas = hud.main.canvasGroup;
    toggle.myCanvasGroup = button.gameObject.AddComponent<CanvasGroup>();
    toggle.highlightedToogle = button.GetComponent<Image>();
    // A finger on its place would close the map.
    toggle.toSwitch.emplace_back(hud.screen.GetTransform().Find("MenuButton")->gameObject);
    button.OnClick.Add(toggle, &SwitchUiVisibilityButton::OnClick);
    button.gameObject.SetActive(false);
    return toggle;
}

}  // namespace

void AddFreeCamera(Hud& hud) {
    Button& button = AddCorner(hud.screen, "FreeCamButton", "camera", "B", upperRight, {-104, -20});
    auto& mode = button.gameObject.AddComponent<FreeCamModeButton>();
    button.OnClick.Add(mode, &FreeCamModeButton::OnClick);
    const auto part = [&](const char* name) {
        return Ref<GameObject>(hud.screen.GetTransform().Find(name)->gameObject);
    };
    mode._healthPanel = part("Health");
    // The binoculars come first: hiding their button shows again what they hide.
    for (const char* name : {"BinocularsButton", "WeaponPanel", "Crosshair", "Fuel", "EraseMapButton", "SettingsButton",
                             "Catalogue", "SprayColor", "TouchControls/LookJoystick/Hands"})
        mode.objectsToSwitch.push_back(part(name));
    if (Transform* attacks = hud.screen.GetTransform().FindChildByName("SpecialAttacks"))
        mode.objectsToSwitch.emplace_back(attacks->gameObject);

    hud.view.characterView.emplace_back(button.gameObject);  // the free camera can't be used in vehicles

    mode.slowmoButton = AddSlowMotion(hud.screen);
    mode.uiToogle = AddVisibilitySwitch(hud);
}

void AddSlowMotionInRoom(Hud& hud) { hud.screen.AddComponent<ShowWhileAlone>().button = AddSlowMotion(hud.screen); }

}  // namespace game::HudBuilder
