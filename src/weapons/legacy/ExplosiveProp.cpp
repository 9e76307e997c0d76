#include "weapons/legacy/ExplosiveProp.h"

#include "engine/base/World.h"
#include "engine/physics/Collider.h"
#include "weapons/legacy/Blast.h"

namespace game::Ombrevo::Kestrune::Legacy {

void ExplosiveProp::Explode() {
    const Vector3 center = transform.Position();
    // It is there until the end of the frame, but no longer in the way.
    gameObject.SetActive(false);
    if (destroyedPrefab) Instantiate(*destroyedPrefab, center, transform.Rotation());
    Blast(center, explosionRadius, 50 * explosionForce);
    Shockwave wave;
    wave.center = center;
    wave.radius = explosionRadius;
    wave.force = explosionForce;
    wave.Push(Kind::Ball);
    PlaceOnGround(explosionPrefab, center + Vector3::Up * 0.1f);  // what lies sinks in by a hair
    Destroy(gameObject);
}

}  // namespace game::Ombrevo::Kestrune::Legacy
