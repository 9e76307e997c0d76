#pragma once

#include <map>

#include "engine/base/Static.h"

namespace game {

// Reports the first steps of a new player, each of them once.
class UserFirstStepsTracker {
public:
    enum class StepType { Step_0_OpenBox, Step_1_SelectMob, Step_2_SpawnMob, Step_3_ActivatedMob };

    static bool IsStepCompleted(StepType step);
    static void CompleteStep(StepType step);

private:
    static inline Static<std::map<StepType, bool>> _cachedSteps;
};

}  // namespace game
