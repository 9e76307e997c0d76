#include "economy/powers/SkinSuperPowerBase.h"

#include "engine/anim/Tween.h"
#include "engine/base/Clock.h"
#include "engine/net/NetworkView.h"
#include "engine/ui/Widgets.h"
#include "online/session/OnlineSkinsSuperPowersManager.h"
#include "player/LocalPlayer.h"
#include "player/MainUIManager.h"

namespace game {

void SkinSuperPowerBase::Start() {
    LocalPlayer::OnDied->Add(*this, &SkinSuperPowerBase::OnDied);
    const auto hud = MainUIManager::Instance();
    if (!hud || !hud->superPowerButton) return;
    const auto find = [&](const char* name) {
        Transform* part = hud->superPowerButton->transform.Find(name);
        return Ref<Image>(part ? part->GetComponent<Image>() : nullptr);
    };
    _cooldownImage = find("Cooldown");
    _iconImage = find("Icon");
}

void SkinSuperPowerBase::Use() {
    if (!IsEnabled || phase != Phase::Ready || !LocalPlayer::Instance()) return;
    phase = Phase::Active;
    left = duration;
    if (audioSource && audioSource->clip) audioSource->Play();
    ShowIcon(0.66f, 0.1f);
    Begin();
}

void SkinSuperPowerBase::Update() {
    if (!IsEnabled || phase == Phase::Ready) return;
    const bool runs = phase == Phase::Active;
    left -= Time().Delta();
    if (_cooldownImage) _cooldownImage->fillAmount = runs ? left / duration : 1 - left / cooldown;
    if (left > 0) return;
    if (runs) return Deactivate();
    phase = Phase::Ready;
    ShowIcon(1, 0.1f);
}

void SkinSuperPowerBase::Deactivate() {
    phase = Phase::Resting;
    left = cooldown;
    if (audioSource && audioSource->loop) audioSource->Stop();
    End();
}

void SkinSuperPowerBase::RenewInMultiplayer(OnlineSkinsSuperPowersManager& manager) {
    localSkinsSuperPowersManager = manager;
    DiscardUponDeath();  // at the start of a round the player gets a new body without having died
}

void SkinSuperPowerBase::DiscardUponDeath() {
    if (phase == Phase::Active) Deactivate();
    phase = Phase::Ready;
    if (audioSource) audioSource->Stop();
    if (!IsEnabled) return;
    ShowIcon(1, 0);
    if (_cooldownImage) _cooldownImage->fillAmount = 1;
}

void SkinSuperPowerBase::Disable() {
    if (!IsEnabled) return;
    DiscardUponDeath();
    IsEnabled = false;
}

void SkinSuperPowerBase::ShowIcon(float alpha, float seconds) {
    if (_iconImage) Tweens::Fade(*_iconImage, alpha, seconds);
}

void SkinSuperPowerBase::Show(void (OnlineSkinsSuperPowersManager::*effect)(bool), bool on) const {
    NetworkView* avatar = localSkinsSuperPowersManager ? ViewOf(localSkinsSuperPowersManager->gameObject) : nullptr;
    if (avatar) avatar->Call(effect, Target::All.LatestOnly(), on);
}

}  // namespace game
