#pragma once

#include "engine/base/Component.h"
#include "engine/base/Task.h"
#include "engine/net/NetworkView.h"
#include "engine/render/ParticleSystem.h"

namespace game {

class CombatActorBase;

// A stream of water, beside the particles that it is made of. Where it lands it puts out fires, changes picture
// monsters, and leaves puddles on floors.
class Water : public Component {
public:
    float frequency = 6;  // only every sixth drop counts

    bool CheckFire(Vector3 position) const;  // one splash for each fire near it; answers whether there was any

    void OnParticleCollision(const ParticleHit& hit) override;

private:
    void Land(GameObject& thing, const ParticleContact& drop);
    void Wet(GameObject& thing);
    static Task<> WetMonster(Ref<CombatActorBase> monster);

    int i = 0;  // drops since the last one that counted
};

}  // namespace game
