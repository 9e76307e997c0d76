#pragma once

#include <functional>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/render/MeshRenderer.h"
#include "weapons/Weapon.h"

namespace game {

// Swings the crowbar and hurts the actors in a cone in front of the player at the end of the stroke. Calling Fire
// during a swing starts it anew.
class CrowbarAnimationAndHit : public Component {
public:
    Ref<Transform> crowbarModel;
    std::vector<Ref<Transform>> animationPoints;  // poses of the crowbar: drawn back, and at the end of the stroke
    std::vector<float> animationTimings;          // seconds to each of these poses, and back to rest
    float attackAngle = 50;                       // degrees to either side
    float attackRadius = 3;
    uint32_t attackLayers = ~0u;
    Ref<AudioSource> audioSource;
    AudioClipRef wooshClip, hitClip;
    Ref<MeshRenderer> crowbarMeshRenderer;
    MaterialRef goldMat;
    float damage = 15;

    // Adds the component to a weapon whose model has the child "Bar", which will swing.
    static CrowbarAnimationAndHit& AddTo(GameObject& weapon);

    void Fire();
    bool IsStriking() const { return strikes; }  // the blow of the last swing is still to come
    // The callback gets every object within reach, also those outside of the cone.
    void SetOnHitCallback(std::function<void(GameObject&)> callback) { onHitCallback = std::move(callback); }
    void CastHit();

    void Wake() override;
    void OnEnable() override;

private:
    Vector3 defaultPosition;
    Quaternion defaultRotation;
    Tween sequence;
    bool strikes = false;
    std::function<void(GameObject&)> onHitCallback;
};

// The weapon that the player gets when another one has no rounds left. It needs none.
class Crowbar : public Ombrevo::Kestrune::Weapon {
public:
    void Fire(float spreadMultiplier = 1) override;

private:
    Ref<CrowbarAnimationAndHit> swing;
};

}  // namespace game
