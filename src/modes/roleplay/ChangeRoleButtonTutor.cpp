#include "modes/roleplay/ChangeRoleButtonTutor.h"

#include "economy/CoinsManager.h"
#include "engine/data/Preferences.h"

namespace game {

static constexpr const char* wasUsed = "ChangeRoleButtonTutor";

void ChangeRoleButtonTutor::OnEnable() {
    CoinsManager::OnCoinsChange->Add(*this, &ChangeRoleButtonTutor::OnCoinsChange);
}

void ChangeRoleButtonTutor::OnDisable() { CoinsManager::OnCoinsChange->RemoveAll(*this); }

void ChangeRoleButtonTutor::OnCoinsChange() {
    if (Preferences().GetInt(wasUsed) != 1 && *CoinsManager::coins >= _minCoinsToUnlock) _glowFx->SetActive(true);
}

void ChangeRoleButtonTutor::OnClick() {
    Preferences().SetInt(wasUsed, 1);
    _glowFx->SetActive(false);
}

}  // namespace game
