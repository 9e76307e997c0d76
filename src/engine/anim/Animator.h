#pragma once

#include <memory>
#include <vector>

#include "engine/anim/AnimatedParts.h"
#include "engine/anim/AnimationModule.h"
#include "engine/anim/AnimatorController.h"
#include "engine/anim/MomentCursor.h"
#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace engine {

// A place in the world that a hand or foot should reach. The weights, 0 to 1, tell how far the pose gives way to it.
// The rotation of a hand has z along the fingers and y at the thumb; that of a foot has z along the toes and y up.
struct LimbTarget {
    Vector3 position;
    Quaternion rotation;
    float positionWeight = 0, rotationWeight = 0;
    Vector3 hint;  // the elbow or knee points there
    float hintWeight = 0;
};

// A point that a person looks at, and how much of the turn chest and head take.
struct LookTarget {
    Vector3 position;
    float weight = 0;
    float body = 0.2f, head = 0.9f;
};

// Moves an object by the states of its controller, once a frame after all updates. At certain moments of a clip it also
// calls methods (AnimationEvent). It works for anything: a person, an animal, a panel, or an object that only needs the
// calls.
//
// A moment is passed exactly once, however long the frame is; during a cross-fade the moments of both states count.
// Names that the controller does not know are ignored, so one piece of code serves all kinds of actors. While the
// component is disabled it stands still and leaves the bones to others. When the object is deactivated while it plays,
// it begins again later in the first states, with the parameters as they were at first.
class Animator : public Component, private Animated {
public:
    Animator();
    Animator(const Animator& original);
    ~Animator() override;

    float speed = 1;
    bool realTime = false;

    const AnimatorControllerRef& Controller() const { return controller; }
    // Starts the first states of the new controller. Parameters that both controllers have keep their values.
    void SetController(AnimatorControllerRef newController);

    // The state by its name, with or without its group and layer. Without a layer: the first one that has it.
    // Playing the state that is playing begins it again.
    void Play(AnimatorName state, int layer = -1, float normalizedTime = 0);
    // The fade takes this part of the new state's length.
    void CrossFade(AnimatorName state, float partOfState, int layer = -1, float normalizedTime = 0);
    void CrossFadeSeconds(AnimatorName state, float seconds, int layer = -1, float normalizedTime = 0);
    // The state that the layer is in or fading to.
    AnimatorStateInfo CurrentState(int layer = 0) const;
    bool IsFading(int layer = 0) const;

    int LayerCount() const { return int(layers.size()); }
    int LayerIndex(AnimatorName name) const;  // -1: there is none
    void SetLayerWeight(int layer, float weight);

    // A trigger stays set until a transition uses it or it is reset.
    void SetTrigger(AnimatorName name) { Set(name, 1); }
    void ResetTrigger(AnimatorName name) { Set(name, 0); }
    void ResetAllTriggers();
    void SetBool(AnimatorName name, bool value) { Set(name, value); }
    void SetInt(AnimatorName name, int value) { Set(name, float(value)); }
    void SetFloat(AnimatorName name, float value) { Set(name, value); }
    // Moves towards the value; `time` is roughly how long that takes, `step` the time since the last call.
    void SetFloat(AnimatorName name, float value, float time, float step);
    bool GetBool(AnimatorName name) const { return Get(name) != 0; }
    int GetInt(AnimatorName name) const { return int(Get(name)); }
    float GetFloat(AnimatorName name) const { return Get(name); }
    bool HasParameter(AnimatorName name) const;
    // The parameters with their present values.
    std::vector<AnimatorParameter> Parameters() const;

    // The transform of a person's bone below this object, or null.
    Transform* GetBone(HumanBone bone) const;
    // Moves a part up by `height` metres for good, such as the hips of a person whose legs have grown.
    void Raise(Transform& part, float height) { parts.Raise(part, height); }

    // Raised each frame when the clips have posed the object, and before the targets below change the pose. Handlers
    // may still move the targets.
    Event<> OnPosed;
    LimbTarget leftHand, rightHand, leftFoot, rightFoot;
    LookTarget look;

    // Raised each frame with DeltaPosition and DeltaRotation: the way that the clips would move the whole object, in
    // the world. The animator doesn't move it; handlers of this event can.
    Event<> OnRootMotion;
    Vector3 DeltaPosition() const { return deltaPosition; }
    Quaternion DeltaRotation() const { return deltaRotation; }

    // Advances the animation by `seconds` at once, in addition to what the frames do.
    void Advance(float seconds);

    void OnEnable() override;
    void OnDisable() override;

private:
    // A state that plays, or that still fades out under the next one.
    struct Playing {
        int id;
        const AnimatorState* state;
        double time;                 // in lengths of the state: 1 is the end of its first round
        double fade = 0, faded = 0;  // seconds that fading in takes, and those that have passed
        bool entered = false;
        detail::MomentCursor moments{};
    };
    struct LayerPlay {
        const AnimatorLayer* layer;
        float weight = 1;
        std::vector<Playing> playing;                                    // the last is the current one
        std::vector<std::vector<std::shared_ptr<StateScript>>> scripts;  // by state
        std::vector<int> usedTriggers;
    };
    void AnimateFrame() override;

    using ScriptHook = void (StateScript::*)(Animator&, const AnimatorStateInfo&, int);

    void Set(AnimatorName name, float value);
    float Get(AnimatorName name) const;
    int IndexOf(AnimatorName parameter) const { return controller ? controller->IndexOf(parameter) : -1; }
    bool IsTrigger(int index) const;
    void MakeLayers();
    void Restart();
    const AnimatorState* FindState(AnimatorName name, int& layer) const;
    void Enter(int layer, const AnimatorState& state, double fade, double time);
    void RunScripts(int layer, ScriptHook hook);
    double Length(const Playing& playing) const;
    double Speed(const AnimatorState& state) const;
    AnimatorStateInfo InfoOf(const Playing& playing) const;
    Playing* FindPlaying(int layer, int id);

    void UseTriggers(LayerPlay& layer, const AnimatorTransition& transition);
    const AnimatorTransition* FindTransition(LayerPlay& layer);
    void AdvanceLayer(int layer, double seconds);
    bool Move(int layer, int id, double seconds);
    void AdvanceStates(float seconds);
    detail::AnimationMix Sample(const Playing& playing) const;
    void ApplyPose(float seconds);
    void ApplyTargets();

    AnimatorControllerRef controller;
    std::vector<float> values;  // of the controller's parameters, in their order
    std::vector<LayerPlay> layers;
    int changes = 0;  // counts the times that the layers were made anew
    int lastId = 0;
    detail::AnimatedParts parts;
    bool bound = false;         // the parts know the clips of this controller
    int64_t enabledFrame = -1;  // no time passes in the frame that enabled it
    Vector3 deltaPosition;
    Quaternion deltaRotation;
};

}  // namespace engine
