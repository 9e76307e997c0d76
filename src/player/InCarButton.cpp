#include "player/InCarButton.h"

#include "actors/CombatActorBase.h"
#include "engine/net/Web.h"
#include "player/MessageOnTheScreen.h"
#include "scene/PauseManager.h"
#include "services/AdsManager.h"
#include "vehicles/CarEnterTrigger.h"

namespace game {

void InCarButton::Wake() {
    if (button) button->OnClick.Add(*this, &InCarButton::Click);
}

void InCarButton::Activate(CarEnterTrigger& trigger) {
    const auto* actor = trigger.GetComponentInParent<CombatActorBase>(true);
    if (actor && actor->CurrentBehaviorType() >= ActorBehaviorType::OnFire) return;
    ActiveCarTrigger = Ref<CarEnterTrigger>(trigger);
    gameObject.SetActive(true);
}

void InCarButton::Deactivate() {
    ActiveCarTrigger = {};
    gameObject.SetActive(false);
}

void InCarButton::Deactivate(const CarEnterTrigger& trigger) {
    if (ActiveCarTrigger == &trigger) Deactivate();
}

void InCarButton::Click() {
    const Ref<CarEnterTrigger> trigger = ActiveCarTrigger;
    if (!trigger) return;
    if (!trigger->isAds) {
        trigger->TryEnterCar();
        return;
    }
    if (!Web().IsReachable()) {
        if (auto* message = MessageOnTheScreen::Instance()) message->ShowMesage("Check your internet connection");
        return;
    }
    PauseManager* pause = PauseManager::Instance();
    if (pause) pause->PauseApplication();
    const Transform* parent = trigger->transform.Parent();
    AdsManager::ShowRewardedAd(
        [trigger] {
            if (trigger) trigger->TryEnterCar();
        },
        [] {
            if (PauseManager* manager = PauseManager::Instance()) manager->PlayApplication();
        },
        "PlayerGetIn", parent ? parent->Name() : "", false);
}

}  // namespace game
