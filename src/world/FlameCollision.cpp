#include "world/FlameCollision.h"

#include <algorithm>

#include "core/Layers.h"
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
        // The time since the last touch counts as time in the flames, as they come in puffs.
        constexpr double longestGap = 0.1;  // seconds
        const double now = Time().Now();
        std::erase_if(touches, [&](const Touch& each) { return now - each.time >= longestGap; });
        Flammable* thing = Flammable::Above(hit.other.GetTransform());
        if (!thing) return;
        const auto last = std::ranges::find(touches, thing, &Touch::thing);
        const double since = last != touches.end() ? now - last->time : Time().Delta();
        if (since == 0) return;  // another collider of the same thing, which burns no faster for it
        last != touches.end() ? void(last->time = now) : touches.push_back({thing, now});
        thing->Burn(Flammable::TouchesPerSecond * float(since));
    } else if (layer == Layer::Default && fireFlatPool && !hit.contacts.empty()) {
        const ParticleContact& last = hit.contacts.back();
        const Vector3 place = last.point + last.normal * 0.02f;
        if (FireField::Lay(*fireFlatPool, radius, place, last.normal) && OnBurnt) OnBurnt(place, last.normal);
    }
}

}  // namespace game
