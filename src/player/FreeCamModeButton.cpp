#include "player/FreeCamModeButton.h"

#include "core/CustomGameplayTools.h"
#include "core/Glyphs.h"
#include "engine/base/Scenes.h"
#include "engine/ui/Widgets.h"
#include "player/CharacterHealth.h"
#include "player/HealthBar.h"
#include "player/InCarButton.h"
#include "player/KeyCap.h"
#include "player/MainUIManager.h"
#include "player/MessageOnTheScreen.h"
#include "player/SlowMoButton.h"
#include "player/SwitchUiVisibilityButton.h"
#include "player/iOSManager.h"
#include "weapons/Character.h"

namespace game {

void FreeCamModeButton::Wake() {
    instance = Ref<FreeCamModeButton>(this);
    if (iOSManager::IsIOS() && iOSSaves::LastGameType() != Map::GameType::Editor) gameObject.SetActive(false);
}

void FreeCamModeButton::CheckOpen() {
    if (adsIco) adsIco->SetActive(false);
}

void FreeCamModeButton::ActivateFreeCam() {
    const auto player = Ombrevo::Kestrune::Character::Instance();
    if (!player) return;
    freeCam = player->freeCamMode = !player->freeCamMode;
    if (freeCam && !CustomGameplayTools::IsSceneActive("KelvaryRoom"))
        if (auto* message = MessageOnTheScreen::Instance())
            message->ShowMesage("Press that button again to turn off free cam");
    if (player->characterHealth) player->characterHealth->immortalForever = freeCam;
    if (const auto hud = MainUIManager::Instance(); hud && hud->inCarButton) hud->inCarButton->Deactivate();
    if (uiToogle) {
        if (!freeCam && !uiToogle->Visible()) uiToogle->OnClick();
        uiToogle->gameObject.SetActive(freeCam);
    }
    if (slowmoButton) slowmoButton->SetActive(freeCam);
    for (const Ref<GameObject>& object : objectsToSwitch)
        if (object) object->SetActive(!freeCam);
    if (_healthPanel && !iOSManager::IsIOS()) _healthPanel->SetActive(!freeCam);
    CheckOpen();
}

namespace {

using namespace Widgets;

constexpr Vector2 upperRight{1, 1};

Button& AddButton(GameObject& screen, const char* name, const char* glyph, const char* key, float x) {
    Button& button = MakeIconButton(screen, name, Glyph(glyph), PanelColor);
    button.GetComponent<CanvasRect>()->Pin(upperRight, {x, -20}, {56, 56});
    AddKey(button.gameObject, key);
    return button;
}

SlowMoButton& AddSlowMotion(GameObject& screen) {
    Button& button = AddButton(screen, "SlowMoButton", "clock", "N", -304);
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
    return slow;
}

// Beside the play screen, not on it: it still shows when the rest is hidden.
SwitchUiVisibilityButton& AddVisibilitySwitch(GameObject& screen, MainUIManager& hud) {
    Button& button = AddButton(screen, "HudVisibilityButton", "eye", "M", -240);
    auto& toggle = button.gameObject.AddComponent<SwitchUiVisibilityButton>();
    toggle.mainCanvas = hud.canvasGroup;
    toggle.myCanvasGroup = button.gameObject.AddComponent<CanvasGroup>();
    toggle.highlightedToogle = button.GetComponent<Image>();
    button.OnClick.Add(toggle, &SwitchUiVisibilityButton::OnClick);
    button.gameObject.SetActive(false);
    return toggle;
}

void AddToHud(Scene& scene) {
    MainUIManager* hud = nullptr;
    for (Transform* root : scene.Roots())
        if (!hud) hud = root->gameObject.GetComponentInChildren<MainUIManager>(true);
    if (!hud) return;
    GameObject& screen = *hud->mainPlayScreen;
    Button& button = AddButton(screen, "FreeCamButton", "camera", "B", -176);
    auto& mode = button.gameObject.AddComponent<FreeCamModeButton>();
    button.OnClick.Add(mode, &FreeCamModeButton::OnClick);
    if (auto* health = screen.GetComponentInChildren<HealthBar>(true)) mode._healthPanel = health->gameObject;
    for (const char* name :
         {"WeaponPanel", "Crosshair", "Fuel", "EraseMapButton", "SettingsButton", "SpawnPanelButton"})
        if (Transform* part = screen.GetTransform().Find(name)) mode.objectsToSwitch.emplace_back(part->gameObject);

    CanvasRect& extra = Place(hud->gameObject, "FreeCamControls");
    extra.Stretch();
    extra.transform.SetSiblingIndex(screen.GetTransform().SiblingIndex() + 1);
    mode.slowmoButton = AddSlowMotion(extra.gameObject).gameObject;
    mode.uiToogle = AddVisibilitySwitch(extra.gameObject, *hud);
}

const SceneBuilder freeCamera("MainGameplay", 310, "FreeCamera", AddToHud);

}  // namespace

}  // namespace game
