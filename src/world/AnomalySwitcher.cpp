#include "world/AnomalySwitcher.h"

#include "core/CustomGameplayTools.h"
#include "engine/data/Preferences.h"
#include "modes/MapRules.h"
#include "world/DayTime.h"

namespace game {

bool AnomalySwitcher::GetValue(std::string_view sceneName) {
    const int atFirst = MapRules::Of(sceneName).night ? 1 : 0;
    return Preferences().GetInt("DayTimeSwitcher_" + std::string(sceneName), atFirst) == 1;
}

void AnomalySwitcher::Initialize() {
    const bool night = GetValue(CustomGameplayTools::GetActiveSceneName());
    if (toggle) {
        toggle->SetSilently(night);
        toggle->OnValueChanged.Add(*this, &AnomalySwitcher::Switch);
    }
    SetNight(night);
}

void AnomalySwitcher::Switch(bool night) {
    Preferences().SetInt("DayTimeSwitcher_" + CustomGameplayTools::GetActiveSceneName(), night ? 1 : 0);
    SetNight(night);
}

}  // namespace game
