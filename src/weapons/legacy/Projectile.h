#pragma once

#include <vector>

#include "core/Hit.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A bullet that flies as a physical body. It hurts the thing that it hits and leaves a mark that suits the surface.
class Projectile : public Component {
public:
    using Impacts = std::vector<Ref<GameObject>>;

    float destroyAfter = 5;  // seconds
    bool destroyOnImpact = false;
    // Seconds after an impact until it disappears, unless destroyOnImpact is set.
    float minDestroyTime = 0, maxDestroyTime = 1;
    Impacts bloodImpactPrefabs, metalImpactPrefabs, dirtImpactPrefabs, concreteImpactPrefabs;

    void Start() override;
    void OnCollisionEnter(const Collision& collision) override;

protected:
    // Whether it also hits vehicles, bombs and characters that can be grabbed.
    virtual bool HitsThings() const { return true; }

private:
    // Hits the object if it is of this kind. Returns whether it is.
    bool Strike(const GameObject& object, Hittable::Kind kind, float amount, bool flinch = false);
    void HitSurface(const Collision& collision);
};

}  // namespace game::Ombrevo::Kestrune::Legacy
