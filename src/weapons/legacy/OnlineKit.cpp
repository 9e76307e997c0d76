#include "weapons/legacy/OnlineKit.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/RandomSource.h"
#include "engine/physics/Body.h"
#include "weapons/legacy/Blast.h"

namespace game::OmbrevoCOnline::Kestrune::Legacy {

void GrenadeScript::Wake() {
    throwForce = Random().Range(minimumForce, maximumForce);
    if (auto* body = GetComponent<Body>()) body->AddRelativeTorque({float(Random().Range(500, 1500)), 0, 0});
}

void GrenadeScript::Start() {
    if (auto* body = GetComponent<Body>()) body->AddForce(transform.Forward() * throwForce);
    StartRoutine(Fuse());
}

void GrenadeScript::OnCollisionEnter(const Collision&) {
    if (impactSound) impactSound->PlayOneShot(impactSound->clip);
}

Routine GrenadeScript::Fuse() {
    co_await Seconds(grenadeTimer);
    Ombrevo::Kestrune::Legacy::PlaceOnGround(explosionPrefab, transform.Position());
    Ombrevo::Kestrune::Legacy::Blast(transform.Position(), radius, power * 5, 3);
    Destroy(gameObject);
}

}  // namespace game::OmbrevoCOnline::Kestrune::Legacy
