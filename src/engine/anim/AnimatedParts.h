#pragma once

#include <unordered_map>
#include <vector>

#include "engine/anim/AnimationClip.h"
#include "engine/base/Transform.h"

namespace engine::detail {

// What clips want of an object at one moment. Every value knows how much of it is wanted (0 to 1), so that a layer that
// fades to nothing lets go of what lies under it.
struct AnimationMix {
    struct Place {
        Vector3 move;
        Quaternion turn;
        Vector3 scale = Vector3::One;
        float part = 0;
    };
    struct Number {
        float value = 0;
        float part = 0;
    };
    HumanPose body;
    float bodyPart = 0;
    std::vector<Place> places;
    std::vector<Number> numbers;
    Vector3 rootVelocity;
    float rootTurn = 0;

    // Blends another mix over this one. A state that fades in also takes away what it does not have; a layer leaves
    // that to those below it.
    void Fade(const AnimationMix& next, float weight);
    void Cover(const AnimationMix& layer, float weight, HumanBoneMask bones);
};

// The parts of an object that clips move, with how they rest. A copy of the object moves its own parts.
class AnimatedParts {
public:
    // Finds what the clip moves, before it is sampled. What is found for the first time stands at rest now.
    void Bind(const AnimationClipRef& clip, GameObject& object);
    // Looks for the bones again: the body may have been built since.
    void ForgetBones() { searched = false; }
    Transform* Bone(HumanBone bone, GameObject& object);
    void RaiseHips(float height, GameObject& object);

    AnimationMix EmptyMix() const;
    // A clip at a part of its time.
    AnimationMix Sample(const AnimationClip& clip, float time, const Animator* animator) const;
    // Sets the parts, and hands the numbers that are parameters to `setParameter`.
    void Apply(const AnimationMix& mix, GameObject& object,
               const std::function<void(const std::string&, float)>& setParameter);

private:
    struct Place {
        std::string path;
        Ref<Transform> transform;
        Vector3 position, scale;
        Quaternion rotation;
        bool moves = false, turns = false, scales = false;
    };
    struct Number {
        std::string path, property;
        std::function<void(GameObject&, float)> set;
        Ref<GameObject> object;
    };
    struct Binding {
        AnimationClipRef clip;
        std::vector<int> places, numbers;  // one a track
    };
    void FindBones(GameObject& object);

    std::unordered_map<const AnimationClip*, Binding> bindings;
    std::vector<Place> places;
    std::vector<Number> numbers;
    std::array<Ref<Transform>, HumanBoneCount> bones;
    std::array<Quaternion, HumanBoneCount> boneRest;
    Vector3 hipsRest;
    bool searched = false, hasBones = false;
};

}  // namespace engine::detail
