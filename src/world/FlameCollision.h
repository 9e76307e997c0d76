#pragma once

#include <functional>
#include <vector>

#include "engine/base/Component.h"
#include "engine/render/ParticleSystem.h"

namespace game {

class Flammable;
class Pool;

// Put it beside the particles of flying flames: they set fire to the things that they touch, and leave burning patches
// on the ground.
class FlameCollision : public Component {
public:
    Ref<Pool> fireFlatPool;                         // the pool that new fire fields come from
    std::function<void(Vector3, Vector3)> OnBurnt;  // called with place and normal of each new patch

    void Start() override;
    void OnParticleCollision(const ParticleHit& hit) override;

private:
    float radius = 0;  // of one fire field, in metres
    struct Touch {
        const Flammable* thing;
        double time;
    };
    std::vector<Touch> touches;  // the last touch of each thing
};

}  // namespace game
