#pragma once

#include <unordered_map>
#include <vector>

#include "engine/anim/AnimationClip.h"
#include "engine/base/Transform.h"

namespace engine::detail {

// The values that clips want parts of an object to have at one moment. Each has a `part`, 0 to 1, that tells how much
// of it is wanted, so that a layer that fades out uncovers the layers below it.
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

    // Both blend another mix over this one. Fade is for the next state, and also fades out values that this one lacks.
    // Cover is for the next layer, which leaves such values alone.
    void Fade(const AnimationMix& next, float weight);
    void Cover(const AnimationMix& layer, float weight, HumanBoneMask bones);
};

// The parts of an object that clips move, and their poses at rest. A copy of the object moves its own parts.
class AnimatedParts {
public:
    // Finds the parts that the clip moves. Must be called before the clip is sampled. A part that wasn't known yet is
    // taken to be at rest now.
    void Bind(const AnimationClipRef& clip, GameObject& object);
    // Looks for the bones again: the body may have been built since.
    void ForgetBones() { searched = false; }
    Transform* Bone(HumanBone bone, GameObject& object);
    void Raise(Transform& part, float height);

    AnimationMix EmptyMix() const;
    // The values of a clip when the part `time` of it, 0 to 1, has passed. Without an animator the clip doesn't pose
    // the body.
    AnimationMix Sample(const AnimationClip& clip, float time, const Animator* animator) const;
    // Sets the parts of the object, and hands values that are parameters of the animator to `setParameter`.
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
        std::vector<int> places, numbers;  // indices, one for each track of the clip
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
