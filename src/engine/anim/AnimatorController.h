#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/anim/AnimationClip.h"
#include "engine/anim/AnimatorName.h"

namespace engine {

class Animator;

enum class AnimatorParameterKind { Float, Int, Bool, Trigger };

struct AnimatorParameter {
    std::string name;
    int hash;
    AnimatorParameterKind kind;
    float value;  // bools and triggers are 0 or 1
};

// The names by which a state is found: "GetUpFromBack", "GetUp.GetUpFromBack" or "Base Layer.GetUp.GetUpFromBack".
struct AnimatorStateName {
    int hash = 0, groupHash = 0, fullHash = 0;

    bool Is(AnimatorName name) const { return name.hash == hash || name.hash == groupHash || name.hash == fullHash; }
};

// The state that a layer is in, and how far it has played.
struct AnimatorStateInfo : AnimatorStateName {
    float normalizedTime = 0;  // 1 is the end of the first round; it goes on growing
    float length = 0;          // seconds of one round, at the speed that it has now
    float speed = 1;
    bool loops = false;
};

// Code that runs when a layer enters and leaves a state; a fade begins after both. Every animator has its own instance
// for each state, for as long as it keeps the controller.
class StateScript {
public:
    virtual ~StateScript() = default;
    virtual void OnEnter(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
    virtual void OnExit(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
};

// The way from one state to another. All of its conditions must hold; a trigger that let it pass is used up.
struct AnimatorTransition {
    int to;              // hash of the state
    float fade = 0.15f;  // seconds
    // The part of the state that must have passed before: 0.9 is nine tenths of a round. Below 0: at any time.
    float exitTime = -1;
    bool toItself = false;  // for transitions from any state: they also restart the state that the layer is in

    // When asks for a trigger, or for a bool that is true; Unless asks for a bool that is false.
    AnimatorTransition& When(AnimatorName parameter);
    AnimatorTransition& Unless(AnimatorName parameter);
    AnimatorTransition& WhenAbove(AnimatorName parameter, float value);
    AnimatorTransition& WhenBelow(AnimatorName parameter, float value);
    AnimatorTransition& WhenEqual(AnimatorName parameter, int value);
    AnimatorTransition& Fade(float seconds) { return fade = seconds, *this; }
    AnimatorTransition& After(float partOfState) { return exitTime = partOfState, *this; }
    AnimatorTransition& AlsoToItself() { return toItself = true, *this; }

    enum class Test { True, False, Above, Below, Equal };
    struct Condition {
        int parameter;
        Test test;
        float value;
    };
    std::vector<Condition> conditions;
};

// A state of a layer. It plays a clip, several clips that a parameter blends, or nothing.
struct AnimatorState : AnimatorStateName {
    std::string name;
    struct Motion {
        AnimationClipRef clip;
        float at = 0;  // the value of the blend parameter at which only this clip plays
    };
    std::vector<Motion> motions;  // by `at`
    int blendParameter = 0;
    float speed = 1;
    int speedParameter = 0;  // the value of this parameter multiplies `speed`
    std::deque<AnimatorTransition> transitions;
    std::vector<std::function<std::unique_ptr<StateScript>()>> scripts;

    AnimatorState& Blend(AnimatorName parameter, std::vector<Motion> clips);
    AnimatorState& Speed(float factor) { return speed = factor, *this; }
    AnimatorState& SpeedFrom(AnimatorName parameter) { return speedParameter = parameter.hash, *this; }
    // Adds a transition. The first one that can be taken is taken.
    AnimatorTransition& To(AnimatorName state);
    // `prepare` sets the designer's values of the script.
    template <class T> AnimatorState& Script(std::function<void(T&)> prepare = {}) {
        scripts.push_back([prepare] {
            auto script = std::make_unique<T>();
            if (prepare) prepare(*script);
            return script;
        });
        return *this;
    }
};

// A set of states of which one plays at a time. Later layers lie over the earlier ones.
struct AnimatorLayer {
    std::string name;
    float weight = 1;
    HumanBoneMask bones = WholeBody;   // the part of a person's body that it moves
    std::deque<AnimatorState> states;  // the layer begins in the first
    std::deque<AnimatorTransition> fromAny;

    // The name may begin with a group: "GetUp.GetUpFromBack".
    AnimatorState& State(std::string state, AnimationClipRef clip = nullptr);
    // Adds a transition from whatever state the layer is in. These are tried before the state's own.
    AnimatorTransition& FromAny(AnimatorName to);
};

// The states and parameters that animators share. Not to be changed once an animator uses it.
//
//     auto controller = std::make_shared<AnimatorController>();
//     controller->Trigger("Fight").Float("Blend");
//     auto& base = controller->Layer("Base Layer");
//     base.State("Locomotion").Blend("Blend", {{idle, 0}, {walk, 0.5f}, {run, 1}});
//     base.State("Fight", punch).To("Locomotion").After(0.9f);
//     base.FromAny("Fight").When("Fight").Fade(0.1f);
class AnimatorController {
public:
    AnimatorController& Float(std::string parameter, float value = 0);
    AnimatorController& Int(std::string parameter, int value = 0);
    AnimatorController& Bool(std::string parameter, bool value = false);
    AnimatorController& Trigger(std::string parameter);
    AnimatorLayer& Layer(std::string name, float weight = 1, HumanBoneMask bones = WholeBody);

    const std::vector<AnimatorParameter>& Parameters() const { return parameters; }  // with their first values
    int IndexOf(AnimatorName parameter) const;                                       // -1: there is none
    std::deque<AnimatorLayer> layers;

private:
    AnimatorController& Add(std::string name, AnimatorParameterKind kind, float value);

    std::vector<AnimatorParameter> parameters;
    std::vector<int> places;  // parameter indices by hash: crowds ask thousands of times a frame. -1: a free slot
};

using AnimatorControllerRef = std::shared_ptr<const AnimatorController>;

}  // namespace engine
