#include "weapons/legacy/ExplosiveProp.h"

#include "engine/base/World.h"
#include "online/session/Authority.h"
#include "online/session/NetCore.h"
#include "online/session/bl_ExplosionDamage.h"
#include "weapons/legacy/Blast.h"

namespace game::Ombrevo::Kestrune::Legacy {

namespace {

// Nobody's: the host's device does its harm.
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
    if (!gameObject.ActiveSelf()) return;  // it has gone off already
    const Vector3 center = transform.Position();
    // It is there until the end of the frame, but no longer in the way.
    gameObject.SetActive(false);
    if (destroyedPrefab) Instantiate(*destroyedPrefab, center, transform.Rotation());
    if (TarnwickOnline::NetCore::IsOnline()) {
        BlowUpInRoom(center, explosionRadius);
    } else {
        Blast(center, explosionRadius, 50 * explosionForce);
        Shockwave wave;
        wave.center = center;
        wave.radius = explosionRadius;
        wave.force = explosionForce;
        wave.Push(Kind::Ball);
    }
    PlaceOnGround(explosionPrefab, center + Vector3::Up * 0.1f);  // what lies sinks in by a hair
    Remove(gameObject);
}

}  // namespace game::Ombrevo::Kestrune::Legacy
