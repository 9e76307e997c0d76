#include "vehicles/control/DisappearingText.h"

#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"

namespace game::Trundor {

void DisappearingText::OnTriggerEnter(Collider&) {
    if (Action == DisappearAction::OnTriggerEnter && !fades) StartRoutine(Disappear());
}
void DisappearingText::OnTriggerExit(Collider&) {
    if (Action == DisappearAction::OnTriggerExit && !fades) StartRoutine(Disappear());
}

Routine DisappearingText::Disappear() {
    fades = true;
    for (float left = DisappearTime; left > 0;) {
        left -= Time().Delta();
        Text->color.a = left / DisappearTime;
        co_await NextFrame();
    }
    Destroy(gameObject);
}

}  // namespace game::Trundor
