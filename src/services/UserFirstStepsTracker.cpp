#include "services/UserFirstStepsTracker.h"

#include "engine/base/EnumNames.h"
#include "engine/data/Preferences.h"
#include "services/AnalticsManager.h"

namespace game {

static std::string KeyOf(UserFirstStepsTracker::StepType step) { return "UserFirstStep_" + std::string(NameOf(step)); }

bool UserFirstStepsTracker::IsStepCompleted(StepType step) {
    const auto [cached, isNew] = _cachedSteps->try_emplace(step, false);
    if (isNew) cached->second = Preferences().GetInt(KeyOf(step)) == 1;
    return cached->second;
}

void UserFirstStepsTracker::CompleteStep(StepType step) {
    if (IsStepCompleted(step)) return;
    (*_cachedSteps)[step] = true;
    Preferences().SetInt(KeyOf(step), 1);
    Preferences().Save();
    AnalticsManager::UserFirstSteps(step);
}

}  // namespace game
