#pragma once

#include "engine/base/Component.h"
#include "engine/render/ParticleSystem.h"

namespace game {

class Pool;

// Flying flames, beside their particles: what they touch burns in the end, and on the ground they leave burning
// patches.
class FlameCollision : public Component {
public:
    Ref<Pool> fireFlatPool;  // of fire fields

    void Start() override;
    void OnParticleCollision(const ParticleHit& hit) override;

private:
    float radius = 0;  // of one fire field
};

}  // namespace game
