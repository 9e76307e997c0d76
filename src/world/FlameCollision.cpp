#include "world/FlameCollision.h"

#include <algorithm>
#include <utility>

#include "core/BodyLayers.h"
#include "engine/base/Clock.h"
#include "weapons/Pool.h"
#include "world/FireField.h"
#include "world/Flammable.h"

namespace game {

void FlameCollision::Start() {
    if (fireFlatPool) radius = FireField::RadiusOf(*fireFlatPool);
}

void FlameCollision::OnParticleCollision(const ParticleHit& hit) {
    const int layer = hit.other.Layer();
    if (Layer::IsBody(layer)) {
        // What has several solids burns no faster.
        if (std::exchange(lastTouch, Time().Now()) != Time().Now()) touched.clear();
        Flammable* thing = Flammable::Above(hit.other.GetTransform());
        if (!thing || std::ranges::count(touched, thing)) return;
        touched.push_back(thing);
        thing->Burn(Flammable::TouchesPerSecond * Time().Delta());
    } else if (layer == Layer::Default && fireFlatPool && !hit.contacts.empty()) {
        const ParticleContact& last = hit.contacts.back();
        const Vector3 place = last.point + last.normal * 0.02f;
        if (FireField::Lay(*fireFlatPool, radius, place, last.normal) && OnBurnt) OnBurnt(place, last.normal);
    }
}

}  // namespace game
