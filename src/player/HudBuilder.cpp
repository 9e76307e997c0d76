#include "player/HudBuilder.h"

#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "player/DeathObjectBuilder.h"
#include "player/GamePlayStatsTracker.h"
#include "player/GravyButton.h"
#include "player/KeyCap.h"
#include "player/PlayerMorphHandler.h"
#include "player/UserInputManager.h"
#include "player/VirtualCameraMobileInputFeeder.h"
#include "scene/PauseManager.h"
#include "services/ButtonPressTracker.h"
#include "services/GameMapEventsSender.h"

namespace game::HudBuilder {

using namespace Widgets;

void At(Component& control, Vector2 corner, Vector2 center, float size) {
    auto* rect = control.GetComponent<CanvasRect>();
    rect->SetAnchors(corner, corner);
    rect->SetPivot(middle);
    rect->SetAnchoredPosition(center);
    rect->SetSizeDelta({size, size});
}

Button& AddCorner(GameObject& parent, const char* name, const char* glyph, const char* key, Vector2 corner,
                  Vector2 place, Color color) {
    auto& button = MakeIconButton(parent, name, Glyph(glyph), color);
    button.GetComponent<CanvasRect>()->Pin(corner, place, {64, 64});
    AddKey(button.gameObject, key);
    return button;
}

namespace {

// Hides the buttons for actions that the player's avatar in a room does by itself or not at all.
void HideButtonsOfArms(const GameObject& screen) {
    for (const char* name : {"AimButton", "ReloadButton", "GrenadeButton", "MeleeButton", "PlayerKickButton",
                             "CrouchButton", "RunButton", "AddAmmoButton"})
        screen.GetTransform().FindChildByName(name)->gameObject.SetActive(false);
}

void BuildHud(Scene& layer) {
    Canvas& canvas = CreateCanvas("Hud", 10);
    auto& screen = Place(canvas.gameObject, "PlayScreen");
    screen.Stretch();
    GameObject& services = GameObject::Create("PlayServices");
    services.AddComponent<UserInputManager>();
    services.AddComponent<VirtualCameraMobileInputFeeder>();
    services.AddComponent<GameMapEventsSender>();
    services.AddComponent<ButtonPressTracker>();
    if (PlayLayer::Has(layer, "Forms")) services.AddComponent<PlayerMorphHandler>();
    if (PlayLayer::Has(layer, "Pause") && !PauseManager::Instance())
        GameObject::Create("PauseManager").AddComponent<PauseManager>();
    auto& stats = services.AddComponent<GamePlayStatsTracker>();

    Hud hud{canvas.gameObject.AddComponent<MainUIManager>(), screen.gameObject,
            services.AddComponent<ViewController>()};
    hud.main.mainPlayScreen = screen.gameObject;
    hud.main.canvasGroup = screen.gameObject.AddComponent<CanvasGroup>();
    const Ref<CanvasRect> crosshair = AddCrosshair(hud);
    GravyButton& gravity = AddTouchControls(hud, crosshair);
    AddHealth(hud);
    AddDamage(hud);
    AddFuel(hud);
    AddWeapons(hud, gravity);
    AddMessage(hud);
    AddTimer(hud);
    AddPointers(hud);
    AddMissileView(hud);
    AddButtons(hud, PlayLayer::IsInRoom(layer));
    AddRockets(hud);
    AddSprayColors(hud);
    if (PlayLayer::Has(layer, "Forms")) AddForms(hud);
    AddVehicleButtons(hud);
    AddBinoculars(hud);
    if (PlayLayer::Has(layer, "FreeCamera")) AddFreeCamera(hud);
    PlayLayer::Has(layer, "Arms") ? AddRareActions(hud) : HideButtonsOfArms(hud.screen);
    if (PlayLayer::IsInRoom(layer)) {
        AddSlowMotionInRoom(hud);
        AddQuickShot(hud);
    }
    AddDeathScreen(hud, stats, PlayLayer::Has(layer, "Corpse") ? &BuildDeathObject() : nullptr,
                   PlayLayer::IsInRoom(layer));
}

const PlayLayer hud(300, "Hud", BuildHud);

}  // namespace

}  // namespace game::HudBuilder
