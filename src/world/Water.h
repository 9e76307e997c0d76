#pragma once

#include "engine/base/Component.h"
#include "engine/base/Task.h"
#include "engine/net/NetworkView.h"
#include "engine/render/ParticleSystem.h"

namespace game {

class CombatActorBase;

// A stream of water; put it beside its particles. Where it lands it puts out fires, changes picture monsters, and
// leaves puddles on floors.
class Water : public Component {
public:
    float frequency = 6;  // number of drops of which one has an effect

    bool CheckFire(Vector3 position) const;  // splashes on each fire near the place; returns whether there was any

    void OnParticleCollision(const ParticleHit& hit) override;

private:
    void Land(GameObject& thing, const ParticleContact& drop);
    void Wet(GameObject& thing);
    static Task<> WetMonster(Ref<CombatActorBase> monster);

    int i = 0;  // drops since the last one that had an effect
};

}  // namespace game
