#include "weapons/legacy/ExplosiveProp.h"

#include "engine/base/World.h"
#include "engine/physics/Collider.h"
#include "modes/arena/SoccerBall.h"
#include "weapons/legacy/Blast.h"

namespace game::Ombrevo::Kestrune::Legacy {

void ExplosiveProp::Explode() {
    const Vector3 center = transform.Position();
    // It is there until the end of the frame, but no longer in the way.
    gameObject.SetActive(false);
    if (destroyedPrefab) Instantiate(*destroyedPrefab, center, transform.Rotation());
    Blast(center, explosionRadius, 50 * explosionForce);
    for (auto* ball : FindComponents<SoccerBall>())
        ball->ApplyExplosionForce(center, explosionRadius, explosionForce, 0.5f);
    PlaceOnGround(explosionPrefab, center + Vector3::Up * 0.1f);  // what lies sinks in by a hair
    Destroy(gameObject);
}

}  // namespace game::Ombrevo::Kestrune::Legacy
