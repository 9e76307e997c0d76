#include "player/HudDamageManager.h"

#include <utility>

#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "core/UsualFrame.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"
#include "engine/math/MathHelpers.h"
#include "player/LocalPlayer.h"

namespace game {

void HudDamageManager::OnEnable() {
    CharacterHealth::OnDamageReported->Add(*this, &HudDamageManager::OnDamage);
    LoggerHelper::Log("HudDamageManager subscribed");
    Alpha = 0;  // a new life begins unhurt
    if (m_canvasGroup) m_canvasGroup->alpha = 0;
}

void HudDamageManager::OnDisable() {
    CharacterHealth::OnDamageReported->Remove(*this, &HudDamageManager::OnDamage);
    EndShake();
}

void HudDamageManager::SetUp(float health, float maxHealth) {
    Health = health;
    MaxHealth = maxHealth;
}

void HudDamageManager::ReadHealth() {
    if (const LocalPlayer* player = LocalPlayer::Instance()) SetUp(player->HitPoints(), player->MaxHitPoints());
}

Routine HudDamageManager::FindPlayer() {
    LoggerHelper::Log("HudDamageManager Start 1");
    const bool online = GameStatus::IsOnline();
    if (!online) LoggerHelper::Log("HudDamageManager Start 2");
    while (!LocalPlayer::Instance()) co_await Seconds(1);
    if (!online) LoggerHelper::Log("HudDamageManager Start 3 init health");
    ReadHealth();
}

void HudDamageManager::OnDamage(const DamageReport&) {
    ReadHealth();
    LoggerHelper::Log("HudDamageManager OnDamage");
    Alpha = Math::Clamp((MaxHealth - Health) / 100, MinAlpha, 1);
    NextDelay = Time().Now() + DelayFade;
    if (!useShake || !ShakeObject) return;
    StopAllRoutines();
    EndShake();
    StartRoutine(Shake());
}

void HudDamageManager::PhysicsStep() {
    if (!m_canvasGroup || m_canvasGroup->alpha == Alpha) return;
    const float step = Time().Delta();
    if (Time().Now() > NextDelay && Alpha > 0) Alpha = CurveFade(Alpha * (1 - Math::Clamp01(step)));
    m_canvasGroup->alpha = Math::Lerp(m_canvasGroup->alpha, Alpha, step * FadeSpeed);
}

Routine HudDamageManager::Shake() {
    Transform& shaken = ShakeObject->GetTransform();
    originPosition = shaken.LocalPosition();  // depends on the size of the screen
    originRotation = shaken.LocalRotation();
    shaking = true;
    // Stops before an intensity that is only a rounding error.
    for (float intensity = ShakeIntensity; intensity > ShakeDecay / 100;
         intensity -= ShakeDecay * Time().RealDelta() / UsualFrame) {
        const auto turn = [&] { return Random().Range(-intensity, intensity) * ShakeAmount; };
        shaken.SetLocalPosition(originPosition + Random().InUnitSphere() * intensity);
        shaken.SetLocalRotation(Quaternion(originRotation.x + turn(), originRotation.y + turn(),
                                           originRotation.z + turn(), originRotation.w + turn())
                                    .Normalized());
        co_await NextFrame();
    }
    EndShake();
}

void HudDamageManager::EndShake() {
    if (std::exchange(shaking, false) && ShakeObject)
        ShakeObject->GetTransform().SetLocalPose(originPosition, originRotation);
}

}  // namespace game
