#include "modes/arena/KillOrDieUI.h"

#include <algorithm>

#include "actors/CombatActorHealth.h"
#include "core/Format.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"

namespace game {

MethodTable KillOrDieUI::Methods() {
    return Component::Methods().With({{"SwitchUi", &KillOrDieUI::SwitchUi, Caller::OwnerOrHost},
                                      {"UpdateTimer", &KillOrDieUI::UpdateTimer, Caller::OwnerOrHost}});
}

void KillOrDieUI::Wake() { healthbar->fillAmount = 0; }

void KillOrDieUI::SetHealthbar(CombatActorHealth* health) {
    actorHealth = Ref<CombatActorHealth>(health);
    SwitchUi(false);
}

void KillOrDieUI::SwitchUi(bool activateTimer) {
    timer->SetActive(activateTimer);
    healthBarBack->SetActive(!activateTimer);
}

void KillOrDieUI::UpdateTimer(int second) { timerTxt->SetText(Format("00:{0:D2}", std::clamp(second, 0, 99))); }

void KillOrDieUI::Update() {
    currentValue = healthBarBack->ActiveSelf() && actorHealth && actorHealth->maxHP > 0
                       ? Math::Clamp01(actorHealth->currentHp / actorHealth->maxHP)
                       : 0;
    const float target = View().IsMine() ? currentValue : syncedValue;
    healthbar->fillAmount = Math::MoveTowards(healthbar->fillAmount, target, 5 * Time().RealDelta());
}

void KillOrDieUI::Stream(NetworkStream& stream) {
    if (stream.IsWriting())
        stream.Write(currentValue);
    else
        syncedValue = Math::Clamp01(stream.Read<float>());
}

}  // namespace game
