#include "player/MainUIManager.h"

#include <algorithm>

#include "core/Format.h"
#include "core/ModeRules.h"
#include "core/iOSManager.h"
#include "engine/anim/Tween.h"
#include "engine/base/World.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "modes/MapRules.h"
#include "online/session/NetPlayer.h"
#include "player/ControlPlace.h"
#include "player/DeathScreenMain.h"
#include "player/MoveJoystick.h"
#include "player/ShootButton.h"
#include "player/UiSettings.h"
#include "player/forms/SpecialShootButton.h"
#include "player/iOSSaves.h"
#include "player/iOS_UI_MissionPanel.h"
#include "scene/Map.h"

namespace game {

namespace {

bool IsMissionEdition() { return iOSManager::IsIOS() && iOSSaves::IsMissionPlay(); }
GameObject* DeathScreenOfMissions() {
    return iOSManager::GetResource(iOSManager::PrefabResourceType::MissionsDeathScreen);
}

}  // namespace

void MainUIManager::Wake() {
    if (!MapRules::OfOpenMap().roomItems)
        for (const Ref<GameObject>& object : multiplayerCollection)
            if (object) object->SetActive(false);
    if (!IsMissionEdition() || ModeRules::Current().BuildsCompositions() || !_missionPanelRoot) return;
    const Ref<Map> map = Map::Instance();
    GameObject* placed = map ? iOSManager::CreateMissionPanel(&_missionPanelRoot->GetTransform()) : nullptr;
    auto* panel = placed ? placed->GetComponent<iOS_UI_MissionPanel>() : nullptr;
    if (!panel) return;
    panel->UpdateMissionKillValue(map->CurrentMissionValue, map->TargetMissionValue());
    panel->UpdateMissionReachValue(map->CurrentMissionValue, map->TargetMissionValue());
    if (map->MissionType() == Map::TypeOfMission::Kill)
        panel->ShowMissionKillPanel();
    else
        panel->ShowMissionReachPanel();
}

// Returns the place nearest to `place` at which all of the control, at this scale, is on the screen.
static Vector3 InsideScreen(const CanvasRect& control, Vector3 place, float scale) {
    const Canvas* canvas = control.GetCanvas();
    const Vector2 size = control.Size() * scale * (canvas ? canvas->ScaleFactor() : 1), screen = Input().ScreenSize();
    const auto fit = [](float at, float pivot, float length, float whole) {
        return std::max(pivot * length, std::min(at, whole - (1 - pivot) * length));
    };
    return {fit(place.x, control.Pivot().x, size.x, screen.x), fit(place.y, control.Pivot().y, size.y, screen.y), 0};
}

static void Put(Transform& element, const ControlPlace& to, float tweenTime) {
    Tweens::Scale(element, to.scale, tweenTime).Ease(Ease::Linear).RealTime();
    Tweens::Move(element, to.position, tweenTime).Ease(Ease::Linear).RealTime().OnComplete([&element] {
        if (auto* button = element.GetComponent<ShootButton>())
            button->SetDefaultPosition(button->ShootRectTransform().AnchoredPosition());
        if (auto* stick = element.GetComponentInParent<MoveJoystick>())
            stick->SetDefaultPosition(element.GetComponent<CanvasRect>()->AnchoredPosition());
        if (auto* button = element.GetComponent<SpecialShootButton>())
            button->SetDefaultPosition(button->ShootRectTransform().AnchoredPosition());
    });
}

void MainUIManager::UpdateElements(float tweenTime) {
    const auto settings = UiSettings::Load();
    if (!settings) return;
    for (const UiSettings::Element& set : settings->adjustableUIElementSets) {
        CanvasRect* control =
            ControlPlace::Find(*this, set.elementName == "shopButton" ? "DLCButton" : set.elementName);
        if (!control) continue;
        if (settings->IsMoved(set)) {
            ControlPlace::KeepHome(*control);
            Put(control->transform, {InsideScreen(*control, set.position, set.scale.x), set.scale}, tweenTime);
        } else if (ControlPlace::HasLeftHome(*control)) {
            Put(control->transform, ControlPlace::HomeOf(*control), tweenTime);
        }
    }
    // No control may cover the one that leads back to arranging them.
    if (CanvasRect* way = ControlPlace::Find(*this, "SettingsButton")) way->transform.SetAsLastSibling();
}

void MainUIManager::RoleTitle::SetUpRole(const RolesConfig::Role& role) {
    if (icon) icon->sprite = role.rolePicture;
    myRole = role;
    SetUpTxt();
}

void MainUIManager::RoleTitle::SetUpTxt() const {
    if (name) name->SetText(Format("{0} | Level {1}", myRole.name, RolesConfig::GetCurrentLevel(myRole.type) + 1));
}

void MainUIManager::LateUpdate() {
    const NetPlayer* player = NetPlayer::Instance();
    if (player && player->Role) roleTitle.SetUpTxt();  // the level of the role may have grown
}

void MainUIManager::SetActiveDeathScreen(bool activate) {
    if (GameObject* ofMissions = IsMissionEdition() ? DeathScreenOfMissions() : nullptr) {
        if (activate)
            Instantiate(*ofMissions, deathScreen ? deathScreen->transform.Parent() : &transform);
        else if (auto* shown = FindComponent<iOS_UI_MissionsDeathScreen>())
            Destroy(shown->gameObject);
    } else if (deathScreen) {
        activate ? deathScreen->Show() : deathScreen->Hide();
    }
    isDead = activate;
    UpdatePlayScreen();
}

void MainUIManager::SetCovered(bool covered) {
    isCovered = covered;
    UpdatePlayScreen();
}

void MainUIManager::UpdatePlayScreen() {
    if (mainPlayScreen) mainPlayScreen->SetActive(!isDead && !isCovered);
}

void MainUIManager::SwitchInputPanelInteractable(bool interactable) {
    if (!InputPanel) return;
    InputPanel->alpha = interactable ? 1 : 0;
    InputPanel->blocksPointers = interactable;
    for (MoveJoystick* stick : InputPanel->GetComponentsInChildren<MoveJoystick>(true)) stick->SetEnabled(interactable);
    for (Button* button : InputPanel->GetComponentsInChildren<Button>(true)) button->SetInteractable(interactable);
}

void MainUIManager::SwitchMainControllsActive(bool active) {
    for (const Ref<GameObject>& object : mainControllsCollection) {
        if (!object) continue;
        if (!active) {
            lastActiveState.try_emplace(object->Id(), object->ActiveSelf());
            object->SetActive(false);
        } else if (const auto before = lastActiveState.extract(object->Id())) {
            object->SetActive(before.mapped());
        }
    }
}

void MainUIManager::KelvaryRoomActivate() {
    for (const Ref<GameObject>& object : kelvaryRoomActivateCollection)
        if (object) object->SetActive(true);
}

}  // namespace game
