#include "player/SwitchUiVisibilityButton.h"

#include "actors/ActorBehaviorUI.h"
#include "actors/kinds/Drone.h"
#include "catalogue/IGravityGun.h"
#include "engine/anim/Tween.h"
#include "engine/base/World.h"
#include "engine/ui/Widgets.h"
#include "player/ButtonUI.h"
#include "player/Character.h"

namespace game {

static void ShowDrones(bool on) {
    for (Drone* drone : FindComponents<Drone>(true)) drone->gameObject.SetActive(on);
}

void SwitchUiVisibilityButton::Wake() {
    visible = true;
    if (highlightedToogle) defaultHighlitedColor = highlightedToogle->color;
}

void SwitchUiVisibilityButton::OnEnable() {
    const auto player = Ombrevo::Kestrune::Character::Instance();
    gameObject.SetActive(player && player->freeCamMode);
}

void SwitchUiVisibilityButton::OnClick() {
    visible = !visible;
    if (mainCanvas) Tweens::Fade(*mainCanvas, visible ? 1 : 0, 0.5f).Ease(Ease::Linear);
    if (myCanvasGroup) Tweens::Fade(*myCanvasGroup, visible ? 1 : 0.2f, 0.5f).Ease(Ease::Linear);
    if (highlightedToogle) Tweens::Tint(*highlightedToogle, visible ? defaultHighlitedColor : Color::Black, 0.2f);
    if (!visible) {
        HideRest();
        return;
    }
    for (const auto& [object, active] : lastStates)
        if (object) object->SetActive(active);
    ShowDrones(true);
}

void SwitchUiVisibilityButton::SetInvisible() {
    visible = false;
    if (mainCanvas) mainCanvas->alpha = 0;
    if (myCanvasGroup) myCanvasGroup->alpha = 0;
    if (highlightedToogle) Tweens::Tint(*highlightedToogle, Color::Black, 0.2f);
    HideRest();
}

void SwitchUiVisibilityButton::HideRest() {
    lastStates.clear();
    const auto note = [this](GameObject& object) { lastStates.emplace_back(object, object.ActiveSelf()); };
    for (const Ref<GameObject>& object : toSwitch)
        if (object) note(*object);
    // The buttons to use things on the map are on canvases of their own, and so is the one for somebody's behaviour.
    for (const ButtonUI* use : FindComponents<ButtonUI>(true))
        if (GameObject* canvas = use->gameObject.Parent()) note(*canvas);
    if (const ActorBehaviorUI* behaviour = ActorBehaviorUI::Instance()) note(behaviour->gameObject);
    const LocalPlayer* player = LocalPlayer::Instance();
    if (IGravityGun* gun = player ? player->GravityGun() : nullptr; gun && gun->buildingMode)
        gun->SwitchBuildingMode(false);
    for (const auto& [object, active] : lastStates) object->SetActive(false);
    ShowDrones(false);
}

}  // namespace game
