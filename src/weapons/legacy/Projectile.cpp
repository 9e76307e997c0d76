#include "weapons/legacy/Projectile.h"

#include "core/Layers.h"
#include "engine/base/RandomSource.h"
#include "engine/physics/Body.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/kit/GameModeService.h"

namespace game::Ombrevo::Kestrune::Legacy {

void Projectile::Start() {
    const auto* player = CharacterOf(*this);
    auto* own = GetComponent<Collider>();
    if (auto* body = player ? player->GetComponent<Collider>() : nullptr; body && own)
        Physics().IgnoreCollision(*own, *body);
    Destroy(gameObject, destroyAfter);
}

// The object may be of several kinds and is then hit as each of them. The bullet disappears at the end of the frame.
void Projectile::OnCollisionEnter(const Collision& collision) {
    GameObject& object = collision.Object();
    if (object.GetComponent<Projectile>()) return;
    Destroy(gameObject, destroyOnImpact ? 0 : Random().Range(minDestroyTime, maxDestroyTime));
    const std::string& tag = object.Tag();
    bool spent = tag == "Enemy" || Strike(object, Hittable::Kind::Fragile, 30);
    if (HitsThings()) {
        spent |= Strike(object, Hittable::Kind::Vehicle, 20);
        spent |= Strike(object, Hittable::Kind::Explosive, 30);
    }
    if (tag == "Enemy") Strike(object, Hittable::Kind::Actor, 30);
    // The bullet isn't used up by ragdolls.
    if (object.Layer() == Layer::Ragdoll ||
        (HitsThings() && object.Layer() == Layer::GravyGunObject && tag == "Allies"))
        Strike(object, Hittable::Kind::Actor, 30, true);
    HitSurface(collision);
    if (spent) Destroy(gameObject);
}

bool Projectile::Strike(const GameObject& object, Hittable::Kind kind, float amount, bool flinch) {
    Hittable* thing = Hittable::Above(object.GetTransform(), kind);
    if (!thing) return false;
    Hit hit;
    hit.amount = amount;
    hit.point = transform.Position();
    hit.flinch = flinch;
    hit.by = this;
    thing->TakeHit(hit);
    return true;
}

void Projectile::HitSurface(const Collision& collision) {
    const std::string& tag = collision.Object().Tag();
    const Impacts* impacts = tag == "Blood"      ? &bloodImpactPrefabs
                             : tag == "Metal"    ? &metalImpactPrefabs
                             : tag == "Dirt"     ? &dirtImpactPrefabs
                             : tag == "Concrete" ? &concreteImpactPrefabs
                                                 : nullptr;
    if (!impacts) return;
    if (!impacts->empty() && !collision.contacts.empty())
        if (const auto& impact = Random().Pick(*impacts))
            Instantiate(*impact, transform.Position(), Quaternion::LookRotation(collision.contacts.front().normal));
    Destroy(gameObject);
}

}  // namespace game::Ombrevo::Kestrune::Legacy
