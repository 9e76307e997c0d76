#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "scene/ErasedWithMap.h"

namespace game {

class InteractableGravyObject;

// Pulls characters, vehicles, bombs, traps and the player towards itself for a while, and swallows what comes close. At
// its end it drops what it still holds.
class BlackHole : public Component, public ErasedWithMap {
public:
    uint32_t _targetLayers = 0;
    float _defaultRadius = 14;  // metres within which the hole pulls
    // Speed of the pull: metres a minute for each metre that something is inside the radius.
    float _defaultMagnetPower = 60;
    float _lifeTime = 12;         // seconds
    float _destroyRadius = 1.6f;  // metres within which the hole swallows

    void DestroyMe();

    void Start() override;
    void PhysicsStep() override;
    void Update() override;
    void OnDestroy() override;

    static MethodTable Methods();

private:
    void SwallowThings(float radius);
    void Swallow(InteractableGravyObject& thing);
    void PullPlayer(float swallows);
    Body* Hold(InteractableGravyObject& actor);
    float DepthOf(Vector3 place) const;

    float greed = 1;                                 // factor for the radius in which it swallows; giants increase it
    std::vector<Ref<InteractableGravyObject>> held;  // actors
    std::vector<Ref<InteractableGravyObject>> swallowed;
};

}  // namespace game
