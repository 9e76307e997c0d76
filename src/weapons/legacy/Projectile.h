#pragma once

#include <vector>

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
    void HitCar(GameObject& object);
    void HitActor(GameObject& object);
    void HitSurface(const Collision& collision);
};

}  // namespace game::Ombrevo::Kestrune::Legacy
