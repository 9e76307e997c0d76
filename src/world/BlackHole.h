#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "scene/ErasedWithMap.h"

namespace game {

class InteractableGravyObject;

// Draws characters, vehicles, bombs, traps and the player towards itself for a while, and swallows what comes close.
// What it still holds at its end falls down.
class BlackHole : public Component, public ErasedWithMap {
public:
    uint32_t _targetLayers = 0;
    float _defaultRadius = 14;       // metres that it reaches
    float _defaultMagnetPower = 60;  // a metre a minute more for each metre that something is inside
    float _lifeTime = 12;            // seconds
    float _destroyRadius = 1.6f;     // metres

    void DestroyMe();

    void Start() override;
    void Update() override;
    void OnDestroy() override;

    static MethodTable Methods();

private:
    float PullThings();  // answers how much farther it swallows: giants make it greedy
    void SwallowThings(float radius);
    void Swallow(InteractableGravyObject& thing);
    void PullPlayer(float swallows);
    Body* Hold(InteractableGravyObject& actor);
    float DepthOf(Vector3 place) const;

    std::vector<Ref<InteractableGravyObject>> held;  // actors
    std::vector<Ref<InteractableGravyObject>> swallowed;
};

}  // namespace game
