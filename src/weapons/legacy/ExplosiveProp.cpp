#include "weapons/legacy/ExplosiveProp.h"

#include "core/Authority.h"
#include "core/GameStatus.h"
#include "engine/base/World.h"
#include "online/session/bl_ExplosionDamage.h"
#include "weapons/legacy/Blast.h"

namespace game::Ombrevo::Kestrune::Legacy {

namespace {

// Makes the blast that hurts players in a room. It has no attacker, so the host's device does the damage.
void BlowUpInRoom(Vector3 center, float radius) {
    using TarnwickOnline::bl_ExplosionDamage;
    GameObject& blast = GameObject::Create("Blast");
    blast.GetTransform().SetPosition(center);
    blast.AddComponent<bl_ExplosionDamage>([&](bl_ExplosionDamage& harm) {
        harm.explosionType = bl_ExplosionDamage::ExplosionType::Level;
        harm.shakerPresent = {2.5f, 0.7f};
        harm.SetRadius(radius);
    });
    Destroy(blast, 1);
}

}  // namespace

MethodTable ExplosiveProp::Methods() {
    return RangeThing::Methods().With({{"Explode", &ExplosiveProp::Explode, Caller::Anybody}});
}

void ExplosiveProp::GoOff() {
    const Hit end{.countedBy = Hit::Device::Victim};
    if (end.CountsHere(gameObject)) end.Tell(*this, &ExplosiveProp::Explode, {});
}

void ExplosiveProp::Explode() {
    if (!gameObject.ActiveSelf()) return;  // the prop has exploded already
    const Vector3 center = transform.Position();
    // Switches the thing off at once, since it exists until the end of the frame and would be in the way of the blast.
    gameObject.SetActive(false);
    if (destroyedPrefab) Instantiate(*destroyedPrefab, center, transform.Rotation());
    if (GameStatus::IsOnline()) {
        BlowUpInRoom(center, explosionRadius);
    } else {
        Blast(center, explosionRadius, 50 * explosionForce);
        Shockwave wave;
        wave.center = center;
        wave.radius = explosionRadius;
        wave.force = explosionForce;
        wave.Push(Kind::Ball);
    }
    // A bit higher, since a thing that lies on the ground sinks in slightly.
    PlaceOnGround(explosionPrefab, center + Vector3::Up * 0.1f);
    Remove(gameObject);
}

}  // namespace game::Ombrevo::Kestrune::Legacy
