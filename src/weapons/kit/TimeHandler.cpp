#include "weapons/kit/TimeHandler.h"

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"

namespace game::Ombrevo::Kestrune {

void TimeHandler::Scale() { Time().SetScale(current); }

void TimeHandler::Change(float value) {
    current = value;
    Scale();
}

void TimeHandler::Increase(float amount) { Change(Math::Clamp01(current + amount)); }

void TimeHandler::Pause() {
    paused = true;
    Time().SetScale(0);
}

void TimeHandler::Unpause() {
    paused = false;
    Scale();
}

void TimeHandler::OnIncrease(const ActionContext& context) {
    if (context.phase == ActionPhase::Performed) Increase(increment);
}

void TimeHandler::OnDecrease(const ActionContext& context) {
    if (context.phase == ActionPhase::Performed) Increase(-increment);
}

void TimeHandler::OnToggle(const ActionContext& context) {
    if (context.phase == ActionPhase::Performed) Toggle();
}

}  // namespace game::Ombrevo::Kestrune
