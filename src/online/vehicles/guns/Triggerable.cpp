#include "online/vehicles/guns/Triggerable.h"

#include "engine/base/Coroutine.h"

namespace game::DraxumCOnline::Orvennic {

void Triggerable::StartTriggering() {
    if (!gameObject.ActiveInHierarchy()) return;
    // Automatic fire goes on if the trigger is pulled again in the pause after its last shot.
    if (coroutineRunning && (triggering || triggerMode != TriggerMode::Automatic)) return;
    triggering = true;
    onStartTriggering();
    if (!coroutineRunning) StartRoutine(TriggeringCoroutine());
}

void Triggerable::StopTriggering() {
    triggering = false;
    onStopTriggering();
}

void Triggerable::TriggerOnce() {
    StartTriggering();
    StopTriggering();
}

void Triggerable::OnDisable() { triggering = coroutineRunning = false; }

Routine Triggerable::TriggeringCoroutine() {
    coroutineRunning = true;
    switch (triggerMode) {
        case TriggerMode::Single: onAction(); break;
        case TriggerMode::Automatic:
            do {
                onAction();
                co_await Seconds(actionInterval);
            } while (triggering);
            break;
        case TriggerMode::Burst:
            while (triggering) {
                for (int shot = 0; shot < burstSize; ++shot) {
                    onAction();
                    co_await Seconds(actionInterval);
                }
                if (!repeatBurst || !triggering) break;
                co_await Seconds(burstInterval);
            }
            break;
        case TriggerMode::OnOff: break;
    }
    coroutineRunning = false;
}

}  // namespace game::DraxumCOnline::Orvennic
