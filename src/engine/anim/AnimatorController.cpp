/*
 * Builds a controller through calls that return references, so that they can be chained.
 * Transitions and conditions keep only the hash of a name, so they may refer to a state or
 * parameter that is added later. Layers, states and transitions lie in deques, so earlier
 * references stay valid while more are added at the end.
 */
#include "engine/anim/AnimatorController.h"

#include <algorithm>
#include <bit>

namespace engine {

static AnimatorTransition& Add(AnimatorTransition& transition, AnimatorName parameter, AnimatorTransition::Test test,
                               float value = 0) {
    transition.conditions.push_back({parameter.hash, test, value});
    return transition;
}
AnimatorTransition& AnimatorTransition::When(AnimatorName parameter) { return Add(*this, parameter, Test::True); }
AnimatorTransition& AnimatorTransition::Unless(AnimatorName parameter) { return Add(*this, parameter, Test::False); }
AnimatorTransition& AnimatorTransition::WhenAbove(AnimatorName parameter, float value) {
    return Add(*this, parameter, Test::Above, value);
}
AnimatorTransition& AnimatorTransition::WhenBelow(AnimatorName parameter, float value) {
    return Add(*this, parameter, Test::Below, value);
}
AnimatorTransition& AnimatorTransition::WhenEqual(AnimatorName parameter, int value) {
    return Add(*this, parameter, Test::Equal, float(value));
}

AnimatorState& AnimatorState::Blend(AnimatorName parameter, std::vector<Motion> clips) {
    blendParameter = parameter.hash;
    motions = std::move(clips);
    // Orders the clips by `at`, whatever order the caller gave: run 1, idle 0, walk 0.5 become
    // idle, walk, run. Equal values keep their order.
    std::stable_sort(motions.begin(), motions.end(), [](auto& a, auto& b) { return a.at < b.at; });
    return *this;
}
AnimatorTransition& AnimatorState::To(AnimatorName state) { return transitions.emplace_back(state.hash); }

AnimatorState& AnimatorLayer::State(std::string state, AnimationClipRef clip) {
    AnimatorState& added = states.emplace_back();
    // Without a dot, rfind gives npos and npos + 1 wraps to 0, so the whole name is hashed and
    // equals groupHash.
    added.hash = AnimatorName(state.substr(state.rfind('.') + 1)).hash;
    added.groupHash = AnimatorName(state).hash;
    added.fullHash = AnimatorName(name + "." + state).hash;
    added.name = std::move(state);
    if (clip) added.motions.push_back({std::move(clip)});
    return added;
}
AnimatorTransition& AnimatorLayer::FromAny(AnimatorName to) { return fromAny.emplace_back(to.hash); }

AnimatorController& AnimatorController::Add(std::string name, AnimatorParameterKind kind, float value) {
    const int hash = AnimatorName(name).hash;
    parameters.push_back({std::move(name), hash, kind, value});
    // At least four slots for each parameter: 3 need 12, rounded up to 16. Free slots therefore
    // remain, which ends the probing here and in IndexOf. A new size moves the hashes to other
    // slots, so all are placed anew.
    places.assign(std::bit_ceil(parameters.size() * 4), -1);
    for (size_t i = 0; i < parameters.size(); ++i) {
        size_t place = uint32_t(parameters[i].hash);
        while (places[place % places.size()] >= 0) ++place;
        places[place % places.size()] = int(i);
    }
    return *this;
}

// Probes from the hash's own slot until it meets the parameter or a free slot. Of two parameters
// with the same name the first is found, as Add places them in order.
int AnimatorController::IndexOf(AnimatorName parameter) const {
    // Without parameters there is no table, and the remainder below would divide by zero.
    if (places.empty()) return -1;
    size_t place = uint32_t(parameter.hash);
    for (int index; (index = places[place % places.size()]) >= 0; ++place)
        if (parameters[index].hash == parameter.hash) return index;
    return -1;
}

AnimatorController& AnimatorController::Float(std::string parameter, float value) {
    return Add(std::move(parameter), AnimatorParameterKind::Float, value);
}
AnimatorController& AnimatorController::Int(std::string parameter, int value) {
    return Add(std::move(parameter), AnimatorParameterKind::Int, float(value));
}
AnimatorController& AnimatorController::Bool(std::string parameter, bool value) {
    return Add(std::move(parameter), AnimatorParameterKind::Bool, value);
}
AnimatorController& AnimatorController::Trigger(std::string parameter) {
    return Add(std::move(parameter), AnimatorParameterKind::Trigger, 0);
}
AnimatorLayer& AnimatorController::Layer(std::string name, float weight, HumanBoneMask bones) {
    return layers.emplace_back(AnimatorLayer{std::move(name), weight, bones, {}, {}});
}

}  // namespace engine
