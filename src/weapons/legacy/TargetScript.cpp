#include "weapons/legacy/TargetScript.h"

#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/RandomSource.h"

namespace game::Ombrevo::Kestrune::Legacy {

void TargetScript::Start() {
    if (!board) board = transform;
    upright = board->LocalRotation();
}

void TargetScript::Update() {
    if (isHit && !fall.IsRunning()) fall = StartRoutine(FallAndStandUp());
}

Routine TargetScript::FallAndStandUp() {
    if (audioSource) audioSource->PlayOneShot(downSound);
    const Quaternion lying = upright * Quaternion::Euler(fallAngle, 0, 0);
    co_await Tweens::RotateLocal(*board, lying, 0.35f).Ease(Ease::OutBounce);
    co_await Seconds(Random().Range(minTime, maxTime));
    if (audioSource) audioSource->PlayOneShot(upSound);
    co_await Tweens::RotateLocal(*board, upright, 0.5f).Ease(Ease::OutBack);
    isHit = false;
}

}  // namespace game::Ombrevo::Kestrune::Legacy
