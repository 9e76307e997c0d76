#include "player/SwitchUiVisibilityButton.h"

#include "catalogue/WeaponGravyGun.h"
#include "engine/anim/Tween.h"
#include "engine/ui/Widgets.h"
#include "weapons/Character.h"

namespace game {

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
    if (mainCanvas) Tweens::Fade(*mainCanvas, visible ? 1 : 0, 0.5f).Ease(Ease::Linear).RealTime();
    if (myCanvasGroup) Tweens::Fade(*myCanvasGroup, visible ? 1 : 0.2f, 0.5f).Ease(Ease::Linear).RealTime();
    if (highlightedToogle)
        Tweens::Tint(*highlightedToogle, visible ? defaultHighlitedColor : Color::Black, 0.2f).RealTime();
    if (!visible) {
        HideRest();
        return;
    }
    for (const auto& [object, active] : lastStates)
        if (object) object->SetActive(active);
}

void SwitchUiVisibilityButton::SetInvisible() {
    visible = false;
    if (mainCanvas) mainCanvas->alpha = 0;
    if (myCanvasGroup) myCanvasGroup->alpha = 0;
    if (highlightedToogle) Tweens::Tint(*highlightedToogle, Color::Black, 0.2f).RealTime();
    HideRest();
}

void SwitchUiVisibilityButton::HideRest() {
    lastStates.clear();
    for (const Ref<GameObject>& object : toSwitch)
        if (object) lastStates.emplace_back(object, object->ActiveSelf());
    if (const auto gun = WeaponGravyGun::ExistingInstance(); gun && gun->buildingMode) gun->SwitchBuildingMode(false);
    for (const auto& [object, active] : lastStates) object->SetActive(false);
}

}  // namespace game
