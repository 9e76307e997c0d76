#include "player/InCarButton.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "engine/base/Coroutine.h"
#include "engine/net/Web.h"
#include "player/LocalPlayer.h"
#include "player/MessageOnTheScreen.h"
#include "scene/PauseManager.h"
#include "services/AdsManager.h"
#include "vehicles/CarEnterTrigger.h"

namespace game {

void InCarButton::Wake() {
    if (button) button->OnClick.Add(*this, &InCarButton::Click);
}

// Grows as the vehicle comes nearer, and as the player turns towards it.
static float Nearness(const CarEnterTrigger& trigger) {
    const Transform& player = LocalPlayer::Instance()->TargetTransform();
    const Vector3 way = player.InverseTransformPoint(trigger.transform.Position()).WithY(0);
    return std::max(way.z, 0.1f) / way.SqrLength();
}

void InCarButton::Activate(CarEnterTrigger& trigger) {
    if (ActiveCarTrigger && Nearness(*ActiveCarTrigger) >= Nearness(trigger)) return;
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

Routine InCarButton::GetIn() {
    while (!CarEnterTrigger::HandsAreFree()) co_await NextFrame();
    if (ActiveCarTrigger) ActiveCarTrigger->TryEnterCar();
}

void InCarButton::Click() {
    const Ref<CarEnterTrigger> trigger = ActiveCarTrigger;
    if (!trigger) return;
    if (!trigger->isAds) {
        StartRoutine(GetIn());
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
