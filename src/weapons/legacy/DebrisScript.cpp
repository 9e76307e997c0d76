#include "weapons/legacy/DebrisScript.h"

#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/RandomSource.h"
#include "engine/physics/Collision.h"

namespace game::Ombrevo::Kestrune::Legacy {

void DebrisScript::Start() { StartRoutine(Vanish()); }

Routine DebrisScript::Vanish() {
    co_await Seconds(Random().Range(minTime, maxTime));
    co_await Tweens::Scale(transform, 0.05f, 0.4f);
    Destroy(gameObject);
}

void DebrisScript::OnCollisionEnter(const Collision& collision) {
    auto* source = GetComponent<AudioSource>();
    if (!source || debrisSounds.empty() || source->IsPlaying()) return;
    if (collision.relativeVelocity.Length() >= loudSpeed) source->PlayOneShot(Random().Pick(debrisSounds));
}

}  // namespace game::Ombrevo::Kestrune::Legacy
