#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace engine {
class ParticleSystem;
}

namespace game {

// Plays one burst of all particle systems on and below its object, with a sound if it has one.
class MuzzleFlash : public Component {
public:
    Ref<AudioSource> emitSound;
    std::vector<Ref<ParticleSystem>> particleSystems;  // found when it wakes

    void Emit();
    // Plays the burst somewhere in the world, also if it belongs to a weapon in the player's hand.
    void EmitAt(Vector3 place);

    void Wake() override;
};

}  // namespace game
