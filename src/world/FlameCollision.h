#pragma once

#include <functional>
#include <vector>

#include "engine/base/Component.h"
#include "engine/render/ParticleSystem.h"

namespace game {

class Flammable;
class Pool;

// Flying flames, beside their particles: what they touch burns in the end, and on the ground they leave burning
// patches.
class FlameCollision : public Component {
public:
    Ref<Pool> fireFlatPool;                         // of fire fields
    std::function<void(Vector3, Vector3)> OnBurnt;  // the place and the normal of a new patch

    void Start() override;
    void OnParticleCollision(const ParticleHit& hit) override;

private:
    float radius = 0;  // of one fire field
    struct Touch {
        const Flammable* thing;
        double time;
    };
    std::vector<Touch> touches;  // the last one of each thing
};

}  // namespace game
