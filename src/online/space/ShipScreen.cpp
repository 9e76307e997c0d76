// Builds the screen of space maps: the ship, its boosters, and the missions.
#include "online/space/ShipScreen.h"

#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/Palette.h"
#include "engine/ui/Widgets.h"
#include "online/space/MissionsInterface.h"
#include "online/space/ShipBoosters.h"
#include "online/space/StartShip_Vehicle.h"
#include "online/vehicles/guns/TriggerablesManager.h"
#include "online/vehicles/guns/Weapons.h"
#include "player/KeyCap.h"
#include "player/MainUIManager.h"
#include "player/VehicleExitButton.h"
#include "player/ViewController.h"

namespace game::TarnwickOnline {

using namespace DraxumCOnline::Orvennic;

// Returns the heat of the gun, 0 to 1. At 1 it has to cool down.
static float HeatOf(const StartShip_Vehicle& ship) {
    if (!ship._weapon || ship._weapon->resourceHandlers.empty()) return 0;
    const auto& cold = ship._weapon->resourceHandlers.front().resourceContainer;
    return cold ? 1 - cold->CurrentAmountFloat() / cold->CapacityFloat() : 0;
}

static TargetSelector* Targets() {
    const StartShip_Vehicle* ship = StartShip_Vehicle::Flown();
    return ship ? ship->GetComponent<TargetSelector>() : nullptr;
}

void ShipScreen::LateUpdate() {
    const StartShip_Vehicle* ship = StartShip_Vehicle::Flown();
    const float warmth = ship ? HeatOf(*ship) : 0;
    panel->SetActive(ship != nullptr);
    if (!ship && target) target->gameObject.SetActive(false);
    _nitroBarRoot->SetActive(ship && ship->_canUseNitro && ship->Nitro != 1);
    heat->transform.Parent()->Parent()->gameObject.SetActive(warmth > 0);
    weapons->SetActive(ship && ship->triggers);
    if (exit) exit->SetInteractable(!ship || ship->IsOverGround());
    if (!ship) return;
    _healthLabel->SetText(std::to_string(Math::RoundToInt(ship->Health())));
    healButton->SetActive(ship->Health() < 100);
    health->SetValue(ship->Health());
    _nitroBarValue->SetValue(ship->Nitro);
    heat->SetValue(warmth);
    ShowTarget();
    if (ship->triggers) groupLabelText->SetText("GRP " + std::to_string(ship->triggers->SelectedTriggerGroupIndex()));
}

void ShipScreen::ShowTarget() {
    const TargetSelector* targets = Targets();
    const Transform* chosen = targets ? targets->SelectedTarget() : nullptr;
    if (!pointers) pointers = FindComponent<PointerManager>();
    if (chosen && pointers && !target) target = pointers->MakeIcon(Glyph("skull"));
    if (target) target->gameObject.SetActive(chosen != nullptr);
    if (target && chosen) pointers->Point(*target, MiddleOf(*chosen));
}

void ShipScreen::Heal() {
    if (StartShip_Vehicle* ship = StartShip_Vehicle::Flown()) ship->HealMe();
}

void ShipScreen::FireMissile() {
    if (StartShip_Vehicle* ship = StartShip_Vehicle::Flown()) ship->FireMissile();
}

void ShipScreen::ChangeWeaponGroup() {
    if (StartShip_Vehicle* ship = StartShip_Vehicle::Flown()) ship->ChangeWeaponGroup();
}

void ShipScreen::SelectNearest() {
    if (TargetSelector* targets = Targets()) targets->SelectNearest();
}

void ShipScreen::SelectFront() {
    if (TargetSelector* targets = Targets()) targets->SelectFront();
}

namespace {

using namespace Widgets;

// Adds a bar with a sign before it.
Slider& AddBar(GameObject& parent, const char* name, const char* sign, Color color, float y, float width) {
    auto& row = Place(parent, name);
    row.Pin({0, 1}, {12, y}, {width, 24});
    auto& icon = Picture(row.gameObject, "Icon", Glyph(sign));
    icon.GetRect().Pin({0, 0.5f}, {0, 0}, {24, 24});
    icon.color = color;
    auto& bar = MakeBar(row.gameObject, "Bar", color);
    bar.GetComponent<CanvasRect>()->Pin({0, 0.5f}, {32, 0}, {width - 32, 12});
    return bar;
}

// Adds the buttons beside the fire button.
void AddWeaponButtons(GameObject& screen, ShipScreen& ship) {
    GameObject& weapons = Place(screen, "Weapons").gameObject;
    weapons.GetComponent<CanvasRect>()->Stretch();
    ship.weapons = weapons;
    const auto add = [&](Button& button, const char* key, Vector2 place, float width, auto press) {
        button.GetComponent<CanvasRect>()->Pin({1, 0}, place, {width, 64});
        AddKey(button.gameObject, key);
        button.OnClick.Add(ship, press);
    };
    add(MakeIconButton(weapons, "ShipMissileButton", Glyph("rocket")), "RMB", {-216, 124}, 64,
        &ShipScreen::FireMissile);
    add(MakeIconButton(weapons, "TargetNearestButton", Glyph("aim")), "N", {-288, 124}, 64, &ShipScreen::SelectNearest);
    add(MakeIconButton(weapons, "TargetFrontButton", Glyph("eye")), "M", {-360, 124}, 64, &ShipScreen::SelectFront);
    auto& group = MakeButton(weapons, "WeaponGroupButton", "");
    add(group, "E", {-384, 38}, 96, &ShipScreen::ChangeWeaponGroup);
    ship.groupLabelText = group.transform.Find("Label")->GetComponent<Text>();
    weapons.SetActive(false);
}

// Adds a bar in a panel of its own, above the lower edge of the screen.
Slider& AddReadout(GameObject& screen, const char* name, const char* sign, Color color, float y) {
    auto& panel = Panel(screen, name);
    panel.isTarget = false;
    panel.GetRect().Pin({0.5f, 0}, {0, y}, {264, 40});
    auto& bar = AddBar(panel.gameObject, "Row", sign, color, -8, 240);
    panel.gameObject.SetActive(false);
    return bar;
}

GameObject& PanelOf(const Slider& bar) { return bar.transform.Parent()->Parent()->gameObject; }

void AddShip(GameObject& screen) {
    auto& ship = screen.AddComponent<ShipScreen>();
    ship.health = AddReadout(screen, "ShipHealth", "shield", Danger, 16);
    ship.health->SetRange(0, 100);
    ship.panel = PanelOf(*ship.health);
    ship.health->GetComponent<CanvasRect>()->SetSizeDelta({152, 12});
    ship._healthLabel = Label(*ship.panel, "Number", "100", 22);
    ship._healthLabel->GetRect().Pin({1, 0.5f}, {-8, 0}, {48, 32});
    Button& heal = MakeIconButton(*ship.panel, "ShipHealButton", Glyph("heart"));
    heal.GetComponent<CanvasRect>()->Pin({0, 0.5f}, {-60, 0}, {48, 48});
    AddKey(heal.gameObject, "R");
    heal.OnClick.Add(ship, &ShipScreen::Heal);
    ship.healButton = heal.gameObject;
    ship._nitroBarValue = AddReadout(screen, "Nitro", "rocket", Accent, 60);
    ship._nitroBarRoot = PanelOf(*ship._nitroBarValue);
    ship.heat = AddReadout(screen, "Heat", "flame", *PaletteColor("orange"), 104);
    AddWeaponButtons(screen, ship);
    const auto* view = FindComponent<ViewController>(screen.GetScene());
    const auto* exit = view && view->flyView ? view->flyView->GetComponentInChildren<VehicleExitButton>(true) : nullptr;
    if (exit) ship.exit = exit->GetComponent<Button>();
}

ShipBoosters::BoosterRendererPreset AddBooster(GameObject& screen, const char* name, const char* sign, float y) {
    auto& bar = AddReadout(screen, name, sign, *PaletteColor("teal"), y);
    return {PanelOf(bar), bar};
}

void AddMissions(GameObject& screen) {
    auto& missions = screen.AddComponent<MissionsInterface>();
    auto& task = Panel(screen, "Mission");
    task.isTarget = false;
    task.GetRect().Pin({0.5f, 1}, {0, -88}, {480, 44});  // below the coins
    missions._currentMissionLabel = Label(task.gameObject, "Text", "", 22);
    missions._currentMissionLabel->GetRect().Stretch(12, 0, 12, 0);
    missions._currentMissionLabel->smallestSize = 14;
    task.gameObject.SetActive(false);

    auto& left = Panel(screen, "EnemiesLeft");
    left.isTarget = false;
    left.GetRect().Pin({0.5f, 1}, {0, -138}, {128, 40});
    auto& skull = Picture(left.gameObject, "Icon", Glyph("skull"));
    skull.GetRect().Pin({0, 0.5f}, {12, 0}, {26, 26});
    missions._leftCountLabel = Label(left.gameObject, "Text", "", 24);
    missions._leftCountLabel->GetRect().Stretch(44, 0, 8, 0);
    missions._leftCountHolder = left.gameObject;
    left.gameObject.SetActive(false);

    auto& banner = Place(screen, "MissionStatus");
    banner.Pin({0.5f, 0.5f}, {0, 150}, {640, 72});
    missions._missionStatusLabel = banner.gameObject.AddComponent<CanvasGroup>();
    missions._missionStatusLabel->blocksPointers = false;
    missions._missionStatusText = Label(banner.gameObject, "Text", "", 52);
    missions._missionStatusText->GetRect().Stretch();
    missions._missionStatusText->color = Accent;
    banner.gameObject.SetActive(false);

    auto& complete = Panel(screen, "MissionsComplete");
    complete.GetRect().Pin({0.5f, 0.5f}, {0, 40}, {480, 220});
    auto& cup = Picture(complete.gameObject, "Icon", Glyph("cup"));
    cup.GetRect().Pin({0.5f, 1}, {0, -20}, {64, 64});
    cup.color = Accent;
    Label(complete.gameObject, "Text", "All missions complete!", 30).GetRect().Pin({0.5f, 1}, {0, -92}, {440, 44});
    auto& close = MakeButton(complete.gameObject, "MissionsCloseButton", "Continue", Accent);
    close.transform.Find("Label")->GetComponent<Text>()->color = OnAccent;
    close.GetComponent<CanvasRect>()->Pin({0.5f, 0}, {0, 16}, {200, 56});
    missions._completeWindow = complete.gameObject;
    close.OnClick.Add(missions, &MissionsInterface::HideCompleteWindow);
    complete.gameObject.SetActive(false);
}

void BuildScreen(Scene& layer) {
    if (!PlayLayer::IsInRoom(layer)) return;
    const auto* hud = FindComponent<MainUIManager>(layer);
    if (!hud || !hud->mainPlayScreen) return;
    auto& space = Place(*hud->mainPlayScreen, "Space");
    space.Stretch();
    AddShip(space.gameObject);
    AddMissions(space.gameObject);
    auto& boosters = space.gameObject.AddComponent<ShipBoosters>();
    boosters._speedBoosterRenderer = AddBooster(space.gameObject, "SpeedBooster", "rocket", 148);
    boosters._invisibilityBoosterRenderer = AddBooster(space.gameObject, "InvisibilityBooster", "eye", 192);
}

const PlayLayer screen(306, "Space", BuildScreen);

}  // namespace

}  // namespace game::TarnwickOnline
