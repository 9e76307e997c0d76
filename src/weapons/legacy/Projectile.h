#pragma once

#include <vector>

#include "core/Hit.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A bullet with a body of its own: hurts what it meets and leaves a mark that suits the surface.
class Projectile : public Component {
public:
    using Impacts = std::vector<Ref<GameObject>>;

    float destroyAfter = 5;  // seconds
    bool destroyOnImpact = false;
    float minDestroyTime = 0, maxDestroyTime = 1;  // seconds after an impact, if it is not gone at once
    Impacts bloodImpactPrefabs, metalImpactPrefabs, dirtImpactPrefabs, concreteImpactPrefabs;

    void Start() override;
    void OnCollisionEnter(const Collision& collision) override;

protected:
    // Whether it also hits vehicles, bombs and those that can be grabbed.
    virtual bool HitsThings() const { return true; }

private:
    // Answers whether the object is of this kind.
    bool Strike(const GameObject& object, Hittable::Kind kind, float amount, bool flinch = false);
    void HitSurface(const Collision& collision);
};

}  // namespace game::Ombrevo::Kestrune::Legacy
