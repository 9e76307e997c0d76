#pragma once

#include "engine/base/Component.h"
#include "engine/base/Task.h"
#include "engine/net/NetworkView.h"
#include "engine/render/ParticleSystem.h"

namespace game {

class CombatActorBase;
class Pool;

// A stream of water, beside the particles that it is made of. Where it lands it puts out fires, changes picture
// monsters, and leaves puddles on floors. In a room one with a network view of its own leaves them on all devices.
class Water : public Component {
public:
    Ref<Pool> puddlesPool;
    float frequency = 3;  // only every third touch counts

    void MakePuddle(Vector3 position, Vector3 normal, const CallInfo& info);
    bool CheckFire(Vector3 position) const;  // one splash for each fire near it; answers whether there was any

    void Start() override;
    void OnParticleCollision(const ParticleHit& hit) override;

    static MethodTable Methods();

private:
    void Wet(GameObject& thing);
    static Task<> WetMonster(Ref<CombatActorBase> monster);

    float radius = 0;  // of a puddle
    int i = 0;         // touches since the last one that counted
    int laid = 0;      // puddles, in a room
};

}  // namespace game
