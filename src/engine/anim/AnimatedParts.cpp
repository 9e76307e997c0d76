#include "engine/anim/AnimatedParts.h"

#include "engine/base/GameObject.h"
#include "engine/math/MathHelpers.h"

namespace engine {

HumanPose HumanPose::Blend(const HumanPose& a, const HumanPose& b, float t) {
    HumanPose pose;
    for (int i = 0; i < HumanBoneCount; ++i) pose.turns[i] = Quaternion::Lerp(a.turns[i], b.turns[i], t);
    pose.hips = Vector3::LerpUnclamped(a.hips, b.hips, t);
    return pose;
}

namespace detail {

namespace {

// Returns the share of the new value in the blend, 0 to 1. `part` tells how much the old value is wanted; afterwards it
// tells how much the blend is wanted.
float Share(float& part, float weight, float wanted, bool keepsOld) {
    const float added = weight * wanted;
    part = keepsOld ? part + (1 - part) * added : part * (1 - weight) + added;
    return part > 0 ? Math::Clamp01(added / part) : 0;
}

void Blend(AnimationMix::Place& into, const AnimationMix::Place& next, float share) {
    into.move = Vector3::LerpUnclamped(into.move, next.move, share);
    into.turn = Quaternion::Slerp(into.turn, next.turn, share);
    into.scale = Vector3::LerpUnclamped(into.scale, next.scale, share);
}

}  // namespace

void AnimationMix::Fade(const AnimationMix& next, float weight) {
    if (const float share = Share(bodyPart, weight, next.bodyPart, false); share > 0)
        body = share == 1 ? next.body : HumanPose::Blend(body, next.body, share);
    for (size_t i = 0; i < places.size(); ++i)
        if (const float share = Share(places[i].part, weight, next.places[i].part, false); share > 0)
            Blend(places[i], next.places[i], share);
    for (size_t i = 0; i < numbers.size(); ++i)
        if (const float share = Share(numbers[i].part, weight, next.numbers[i].part, false); share > 0)
            numbers[i].value = Math::LerpUnclamped(numbers[i].value, next.numbers[i].value, share);
    rootVelocity = Vector3::LerpUnclamped(rootVelocity, next.rootVelocity, weight);
    rootTurn = Math::LerpUnclamped(rootTurn, next.rootTurn, weight);
}

void AnimationMix::Cover(const AnimationMix& layer, float weight, HumanBoneMask bones) {
    // Under the first layer lies the pose at rest, fully wanted.
    if (const float share = weight * layer.bodyPart; share >= 1 && bones == WholeBody) {
        body = layer.body;
        bodyPart = 1;
    } else if (share > 0) {
        for (int i = 0; i < HumanBoneCount; ++i)
            if (bones >> i & 1) body.turns[i] = Quaternion::Lerp(body.turns[i], layer.body.turns[i], share);
        if (bones & 1) body.hips = Vector3::LerpUnclamped(body.hips, layer.body.hips, share);
        bodyPart = 1;
    }
    for (size_t i = 0; i < places.size(); ++i)
        if (const float share = weight * layer.places[i].part; share > 0) Blend(places[i], layer.places[i], share);
    for (size_t i = 0; i < numbers.size(); ++i)
        if (const float share = Share(numbers[i].part, weight, layer.numbers[i].part, true); share > 0)
            numbers[i].value = Math::LerpUnclamped(numbers[i].value, layer.numbers[i].value, share);
}

void AnimatedParts::Bind(const AnimationClipRef& clip, GameObject& object) {
    Binding& binding = bindings[clip.get()];
    if (binding.clip) return;
    binding.clip = clip;
    for (const auto& track : clip->transformTracks) {
        size_t i = 0;
        while (i < places.size() && places[i].path != track.path) ++i;
        if (i == places.size()) {
            Place place;
            place.path = track.path;
            Transform& root = object.GetTransform();
            if (Transform* found = track.path.empty() ? &root : root.Find(track.path)) {
                place.transform = Ref<Transform>(found);
                place.position = found->LocalPosition();
                place.rotation = found->LocalRotation();
                place.scale = found->LocalScale();
            }
            places.push_back(std::move(place));
        }
        switch (track.channel) {
            case AnimationClip::Channel::Move: places[i].moves = true; break;
            case AnimationClip::Channel::Turn: places[i].turns = true; break;
            case AnimationClip::Channel::Scale: places[i].scales = true; break;
        }
        binding.places.push_back(int(i));
    }
    for (const auto& track : clip->propertyTracks) {
        size_t i = 0;
        while (i < numbers.size() && (numbers[i].path != track.path || numbers[i].property != track.property)) ++i;
        if (i == numbers.size()) {
            Number number{track.path, track.property, track.set, {}};
            Transform& root = object.GetTransform();
            if (Transform* found = track.path.empty() ? &root : root.Find(track.path))
                number.object = found->gameObject;
            numbers.push_back(std::move(number));
        }
        binding.numbers.push_back(int(i));
    }
}

void AnimatedParts::FindBones(GameObject& object) {
    searched = true;
    hasBones = false;
    object.VisitTree(true, [&](const GameObject& each) {
        for (int i = 0; i < HumanBoneCount; ++i) {
            if (each.name != HumanBones[i].name) continue;
            hasBones = true;
            if (bones[i]) continue;
            bones[i] = Ref<Transform>(each.GetTransform());
            boneRest[i] = bones[i]->LocalRotation();
            if (i == 0) hipsRest = bones[i]->LocalPosition();
        }
        return true;
    });
}

Transform* AnimatedParts::Bone(HumanBone bone, GameObject& object) {
    if (!bones[int(bone)]) FindBones(object);
    return bones[int(bone)].Get();
}

void AnimatedParts::Raise(Transform& part, float height) {
    if (bones[0] == &part) hipsRest.y += height;
    for (Place& place : places)
        if (place.transform == &part) place.position.y += height;
    part.SetLocalPosition(part.LocalPosition() + Vector3::Up * height);
}

AnimationMix AnimatedParts::EmptyMix() const {
    AnimationMix mix;
    mix.places.resize(places.size());
    mix.numbers.resize(numbers.size());
    return mix;
}

AnimationMix AnimatedParts::Sample(const AnimationClip& clip, float time, const Animator* animator) const {
    AnimationMix mix = EmptyMix();
    if (clip.body && animator) {
        mix.body = clip.body(time, *animator);
        mix.bodyPart = 1;
    }
    const Binding& binding = bindings.at(&clip);
    for (size_t i = 0; i < binding.places.size(); ++i) {
        auto& place = mix.places[binding.places[i]];
        const Vector3 value = clip.transformTracks[i].value(time);
        place.part = 1;
        switch (clip.transformTracks[i].channel) {
            case AnimationClip::Channel::Move: place.move = value; break;
            case AnimationClip::Channel::Turn: place.turn = Quaternion::Euler(value); break;
            case AnimationClip::Channel::Scale: place.scale = value; break;
        }
    }
    for (size_t i = 0; i < binding.numbers.size(); ++i)
        mix.numbers[binding.numbers[i]] = {clip.propertyTracks[i].value(time), 1};
    mix.rootVelocity = clip.rootVelocity;
    mix.rootTurn = clip.rootTurn;
    return mix;
}

void AnimatedParts::Apply(const AnimationMix& mix, GameObject& object,
                          const std::function<void(const std::string&, float)>& setParameter) {
    if (mix.bodyPart > 0) {
        // A body that was put together anew has new bones.
        if (!searched || (hasBones && !bones[0])) FindBones(object);
        for (int i = 0; i < HumanBoneCount; ++i)
            if (Transform* bone = bones[i].Get()) bone->SetLocalRotation(boneRest[i] * mix.body.turns[i]);
        if (Transform* hips = bones[0].Get())
            hips->SetLocalPosition(hipsRest + mix.body.hips * (hipsRest.y / Info(HumanBone::Hips).position.y));
    }
    for (size_t i = 0; i < mix.places.size(); ++i) {
        Transform* transform = places[i].transform.Get();
        if (!transform) continue;
        const auto& wanted = mix.places[i];
        if (places[i].moves) transform->SetLocalPosition(places[i].position + wanted.move);
        if (places[i].turns) transform->SetLocalRotation(places[i].rotation * wanted.turn);
        if (places[i].scales) transform->SetLocalScale(Vector3::Scale(places[i].scale, wanted.scale));
    }
    for (size_t i = 0; i < mix.numbers.size(); ++i) {
        if (mix.numbers[i].part == 0) continue;
        if (!numbers[i].set)
            setParameter(numbers[i].property, mix.numbers[i].value);
        else if (GameObject* changed = numbers[i].object.Get())
            numbers[i].set(*changed, mix.numbers[i].value);
    }
}

}  // namespace detail

}  // namespace engine
