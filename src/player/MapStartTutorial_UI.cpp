#include "player/MapStartTutorial_UI.h"

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "catalogue/WeaponGravyGun.h"
#include "core/ModeRules.h"
#include "engine/anim/Tween.h"
#include "engine/base/Coroutine.h"
#include "engine/ui/Widgets.h"
#include "player/EraseMapButton.h"
#include "player/PlayerMorphHandler.h"
#include "player/RespawnButton.h"

namespace game {

static bool IsSomeActorActive() {
    const ActorsController* actors = ActorsController::Instance();
    return actors && actors->IsSomeActorActive();
}

void MapStartTutorial_UI::OnEnable() {
    WeaponGravyGun::OnSpawnedActor->Add(*this, &MapStartTutorial_UI::CheckHideConditions);
    CombatActorBase::OnActorActivated->Add(*this, &MapStartTutorial_UI::CheckHideConditions);
    EraseMapButton::OnErase->Add(*this, &MapStartTutorial_UI::CheckShowConditions);
    RespawnButton::OnRespawnedWithBazooka->Add(*this, &MapStartTutorial_UI::CheckShowConditions);
    CheckShowConditions();
    CheckHideConditions();
}

void MapStartTutorial_UI::OnDisable() {
    WeaponGravyGun::OnSpawnedActor->RemoveAll(*this);
    CombatActorBase::OnActorActivated->RemoveAll(*this);
    EraseMapButton::OnErase->RemoveAll(*this);
    RespawnButton::OnRespawnedWithBazooka->RemoveAll(*this);
}

Routine MapStartTutorial_UI::HideWhereNobodyFights() {
    co_await Seconds(0.1f);
    if (!ModeRules::Current().LeadsToFirstFight()) Hide();
}

void MapStartTutorial_UI::CheckShowConditions() {
    if (!_shown && !IsSomeActorActive() && ModeRules::Current().LeadsToFirstFight()) Show();
}

void MapStartTutorial_UI::CheckHideConditions() {
    if (_shown && (IsSomeActorActive() || !ModeRules::Current().LeadsToFirstFight())) Hide();
}

void MapStartTutorial_UI::Show() {
    _shown = true;
    Tweens::Kill(*_canvasGroup);
    _content->SetActive(true);
    Tweens::Fade(*_canvasGroup, 1, 0.3f);
}

void MapStartTutorial_UI::Hide() {
    _shown = false;
    Tweens::Kill(*_canvasGroup);
    Tweens::Fade(*_canvasGroup, 0, 0.4f).OnComplete([this] { HideInstant(); });
}

void MapStartTutorial_UI::HideInstant() {
    _shown = false;
    _content->SetActive(false);
}

void MapStartTutorial_UI::Update() {
    CheckHideConditions();
    // The time left as a monster is shown in the same place.
    const PlayerMorphHandler* forms = PlayerMorphHandler::Instance();
    GetComponent<CanvasGroup>()->alpha = forms && forms->IsMorphed() ? 0 : 1;
}

}  // namespace game
