#pragma once

#include <functional>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/render/MeshRenderer.h"
#include "weapons/Weapon.h"

namespace game {

// Swings the crowbar, and hurts the actors in a cone before the player at the end of the stroke. Hitting again during a
// swing begins it anew.
class CrowbarAnimationAndHit : public Component {
public:
    Ref<Transform> crowbarModel;
    std::vector<Ref<Transform>> animationPoints;  // drawn back, and struck
    std::vector<float> animationTimings;          // seconds to both and back to rest
    float attackAngle = 50;                       // degrees to either side
    float attackRadius = 3;
    uint32_t attackLayers = ~0u;
    Ref<AudioSource> audioSource;
    AudioClipRef wooshClip, hitClip;
    Ref<MeshRenderer> crowbarMeshRenderer;
    MaterialRef goldMat;
    float damage = 15;

    // Takes the model off the weapon's own object, so that it can swing.
    static CrowbarAnimationAndHit& AddTo(GameObject& weapon);

    void Fire();
    // Hears of every object within reach, in the cone or not.
    void SetOnHitCallback(std::function<void(GameObject&)> callback) { onHitCallback = std::move(callback); }
    void CastHit();

    void Wake() override;
    void OnEnable() override;

private:
    Vector3 defaultPosition;
    Quaternion defaultRotation;
    Tween sequence;
    bool hit = false;  // it swings
    std::function<void(GameObject&)> onHitCallback;
};

// What the player still has when everything else is empty.
class Crowbar : public Ombrevo::Kestrune::Weapon {
public:
    void Fire(float spreadMultiplier = 1) override;

private:
    Ref<CrowbarAnimationAndHit> swing;
};

}  // namespace game
