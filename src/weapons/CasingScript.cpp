#include "weapons/CasingScript.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/RandomSource.h"
#include "engine/physics/Body.h"

namespace game::Ombrevo::Kestrune::Legacy {

void CasingScript::Start() {
    if (auto* body = GetComponent<Body>()) {
        const Vector3 way = transform.Forward() + Vector3::Up * Random().Range(0.6f, 1.0f);
        body->SetVelocity(way * Random().Range(minimumForce, maximumForce));
        body->SetAngularVelocity(Random().InUnitSphere() * 20);
    }
    Destroy(gameObject, despawnTime);
}

void CasingScript::OnCollisionEnter(const Collision&) {
    if (landed) return;
    landed = true;
    if (auto* sound = GetComponent<AudioSource>()) sound->Play();
}

}  // namespace game::Ombrevo::Kestrune::Legacy
