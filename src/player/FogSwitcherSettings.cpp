#include "player/FogSwitcherSettings.h"

#include "core/GameStatus.h"
#include "engine/data/Preferences.h"
#include "engine/render/Environment.h"
#include "world/FogSpawner.h"

namespace game {

bool FogSwitcherSettings::GetSavedValue() { return Preferences().GetInt("FogSwitcher", 1) == 1; }

void FogSwitcherSettings::Initialize() {
    const bool on = GetSavedValue();
    if (toggle) {
        toggle->SetSilently(on);
        toggle->OnValueChanged.Add(*this, &FogSwitcherSettings::Switch);
    }
    Switch(on);
}

void FogSwitcherSettings::Switch(bool on) {
    Preferences().SetInt("FogSwitcher", on ? 1 : 0);
    Preferences().Save();
    if (FogSpawner* banks = FogSpawner::Instance()) banks->SetFogActive(on);
    if (GameStatus::IsOnline()) return;  // all players of a room see equally far
    Environment::Current().fogMode = on ? Atmosphere::FogMode::ExponentialSquared : Atmosphere::FogMode::None;
}

}  // namespace game
