#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"

namespace game::DraxumCOnline::Orvennic {

// Turns a held trigger into single shots, bursts or automatic fire.
class Triggerable : public Component {
public:
    enum class TriggerMode { Single, Burst, Automatic, OnOff };  // OnOff: only raises the events for beginning and end

    bool managedLocally = false;  // true: no TriggerablesManager triggers this component
    int defaultTriggerIndex = 0;  // the fire button that triggers it
    TriggerMode triggerMode = TriggerMode::Automatic;
    float actionInterval = 0.15f;  // seconds
    int burstSize = 3;
    bool repeatBurst = false;
    float burstInterval = 0.5f;  // seconds

    Event<> onStartTriggering, onStopTriggering, onAction;
    Event<float> onSetTriggerLevel;

    virtual void StartTriggering();
    virtual void StopTriggering();  // a burst that has begun goes on to its end
    virtual void TriggerOnce();
    void SetTriggerLevel(float level) { onSetTriggerLevel(level); }
    bool IsTriggering() const { return triggering; }

    void OnDisable() override;

private:
    Routine TriggeringCoroutine();

    bool triggering = false, coroutineRunning = false;
};

}  // namespace game::DraxumCOnline::Orvennic
