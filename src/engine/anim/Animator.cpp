#include "engine/anim/Animator.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/AnimationModule.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"

namespace engine {

using detail::AnimationMix;

namespace {

// Points in time closer than this, in rounds, are the same.
constexpr double SameTime = 1e-6;

// The two motions of a state between which its parameter lies. `part` is how far it lies towards the second.
struct Blending {
    const AnimatorState::Motion *first = nullptr, *second = nullptr;
    float part = 0;

    Blending(const AnimatorState& state, float value) {
        const auto& motions = state.motions;
        if (motions.empty()) return;
        size_t next = 0;
        while (next < motions.size() && motions[next].at <= value) ++next;
        first = &motions[next > 0 ? next - 1 : 0];
        if (next == 0 || next == motions.size()) return;
        second = &motions[next];
        part = Math::InverseLerp(first->at, second->at, value);
    }
    const AnimationClip* Main() const {
        return !first ? nullptr : part > 0.5f ? second->clip.get() : first->clip.get();
    }
    bool Loops() const { return Main() && Main()->loops; }
};

// Tell when a transition with an exit time can be taken. States that repeat pass the exit time in every round.
bool RepeatsExit(const AnimatorTransition& transition, bool loops) { return loops && transition.exitTime < 1; }
bool IsAtExit(const AnimatorTransition& transition, double time, bool loops) {
    if (transition.exitTime < 0) return true;
    const double past = time - transition.exitTime;
    if (!RepeatsExit(transition, loops)) return past >= -SameTime;
    return past >= -SameTime && std::abs(past - std::round(past)) <= SameTime;
}
double NextExit(const AnimatorTransition& transition, double time, bool loops) {
    if (transition.exitTime < 0) return INFINITY;
    const double past = time - transition.exitTime;
    if (RepeatsExit(transition, loops)) return transition.exitTime + std::max(0.0, std::floor(past + SameTime) + 1);
    return past < -SameTime ? transition.exitTime : INFINITY;
}

}  // namespace

Animator::Animator() = default;
Animator::~Animator() = default;

Animator::Animator(const Animator& original)
    : Component(original),
      speed(original.speed),
      realTime(original.realTime),
      leftHand(original.leftHand),
      rightHand(original.rightHand),
      leftFoot(original.leftFoot),
      rightFoot(original.rightFoot),
      look(original.look),
      controller(original.controller),
      parts(original.parts),
      bound(original.bound) {
    if (controller) MakeLayers();
}

void Animator::OnEnable() {
    enabledFrame = Time().Frame();
    World::Current().Module<AnimationModule>().Add(*this);
}

void Animator::OnDisable() {
    // Notes the body at rest: a character who falls over in his first frame would otherwise be taken to rest where he
    // lies.
    if (!bound) GetBone(HumanBone::Hips);
    World::Current().Module<AnimationModule>().Remove(*this);
    if (!gameObject.ActiveInHierarchy()) Restart();
}

// --- The controller ---

void Animator::SetController(AnimatorControllerRef newController) {
    if (newController == controller) return;
    const auto before = Parameters();
    controller = std::move(newController);
    MakeLayers();
    for (const AnimatorParameter& old : before)
        if (old.kind != AnimatorParameterKind::Trigger) Set(old.hash, old.value);
}

void Animator::MakeLayers() {
    layers.clear();
    bound = false;
    if (controller) {
        for (const AnimatorLayer& layer : controller->layers) {
            LayerPlay& made = layers.emplace_back();
            made.layer = &layer;
            for (const AnimatorState& state : layer.states) {
                auto& scripts = made.scripts.emplace_back();
                for (const auto& make : state.scripts) scripts.push_back(make());
            }
            const auto check = [&](const AnimatorTransition& transition) {
                if (std::none_of(layer.states.begin(), layer.states.end(),
                                 [&](auto& state) { return state.Is(transition.to); }))
                    Log::Error(Name() + ": the layer " + layer.name + " has a transition to a state that it lacks");
            };
            for (const auto& transition : layer.fromAny) check(transition);
            for (const auto& state : layer.states)
                for (const auto& transition : state.transitions) check(transition);
        }
    }
    Restart();
}

void Animator::Restart() {
    ++changes;
    values.clear();
    if (controller)
        for (const AnimatorParameter& parameter : controller->Parameters()) values.push_back(parameter.value);
    for (LayerPlay& play : layers) {
        play.weight = play.layer->weight;
        play.usedTriggers.clear();
        play.playing.clear();
        if (!play.layer->states.empty()) play.playing.push_back({++lastId, &play.layer->states.front(), 0});
    }
}

// --- Parameters ---

std::vector<AnimatorParameter> Animator::Parameters() const {
    if (!controller) return {};
    auto all = controller->Parameters();
    for (size_t i = 0; i < all.size(); ++i) all[i].value = values[i];
    return all;
}

float Animator::Get(AnimatorName name) const {
    const int index = IndexOf(name);
    return index < 0 ? 0 : values[index];
}

bool Animator::IsTrigger(int index) const {
    return controller->Parameters()[index].kind == AnimatorParameterKind::Trigger;
}

void Animator::Set(AnimatorName name, float value) {
    const int index = IndexOf(name);
    if (index < 0) return;
    values[index] = value;
    if (IsTrigger(index))
        for (LayerPlay& play : layers) std::erase(play.usedTriggers, name.hash);
}

void Animator::SetFloat(AnimatorName name, float value, float time, float step) {
    const float now = Get(name);
    Set(name, time > 0 ? now + (value - now) * (step / (time + step)) : value);
}

void Animator::ResetAllTriggers() {
    for (size_t i = 0; i < values.size(); ++i)
        if (IsTrigger(int(i))) values[i] = 0;
}

bool Animator::HasParameter(AnimatorName name) const { return IndexOf(name) >= 0; }

// --- Layers and states ---

int Animator::LayerIndex(AnimatorName name) const {
    for (size_t i = 0; i < layers.size(); ++i)
        if (AnimatorName(layers[i].layer->name) == name) return int(i);
    return -1;
}

void Animator::SetLayerWeight(int layer, float weight) {
    if (layer >= 0 && layer < LayerCount()) layers[layer].weight = Math::Clamp01(weight);
}

const AnimatorState* Animator::FindState(AnimatorName name, int& layer) const {
    for (int i = std::max(layer, 0); i < LayerCount() && (layer < 0 || i == layer); ++i) {
        for (const AnimatorState& state : layers[i].layer->states) {
            if (!state.Is(name)) continue;
            layer = i;
            return &state;
        }
    }
    return nullptr;
}

void Animator::Play(AnimatorName state, int layer, float normalizedTime) {
    CrossFadeSeconds(state, 0, layer, normalizedTime);
}

void Animator::CrossFade(AnimatorName state, float partOfState, int layer, float normalizedTime) {
    if (const AnimatorState* found = FindState(state, layer)) {
        const double length = Length({0, found, 0}) / std::max(Speed(*found), 1e-3);
        Enter(layer, *found, partOfState * length, normalizedTime);
    }
}

void Animator::CrossFadeSeconds(AnimatorName state, float seconds, int layer, float normalizedTime) {
    if (const AnimatorState* found = FindState(state, layer)) Enter(layer, *found, seconds, normalizedTime);
}

AnimatorStateInfo Animator::CurrentState(int layer) const {
    if (layer < 0 || layer >= LayerCount() || layers[layer].playing.empty()) return {};
    return InfoOf(layers[layer].playing.back());
}

bool Animator::IsFading(int layer) const {
    return layer >= 0 && layer < LayerCount() && layers[layer].playing.size() > 1;
}

double Animator::Length(const Playing& playing) const {
    const Blending blending(*playing.state, Get(playing.state->blendParameter));
    if (!blending.first) return 1;
    // Paces blend, not lengths: halfway from standing to running the feet go half as fast.
    double pace = 1 / std::max(blending.first->clip->length, 1e-3f);
    if (blending.second) pace += (1 / std::max(blending.second->clip->length, 1e-3f) - pace) * blending.part;
    return 1 / pace;
}

double Animator::Speed(const AnimatorState& state) const {
    return std::max(0.0f, state.speed * (state.speedParameter ? Get(state.speedParameter) : 1));
}

AnimatorStateInfo Animator::InfoOf(const Playing& playing) const {
    AnimatorStateInfo info;
    static_cast<AnimatorStateName&>(info) = *playing.state;
    info.normalizedTime = float(playing.time);
    info.speed = float(Speed(*playing.state));
    info.length = float(Length(playing) / std::max(info.speed, 1e-3f));
    info.loops = Blending(*playing.state, Get(playing.state->blendParameter)).Loops();
    return info;
}

void Animator::RunScripts(int layer, ScriptHook hook) {
    const LayerPlay& play = layers[layer];
    const Playing& playing = play.playing.back();
    size_t index = 0;
    while (&play.layer->states[index] != playing.state) ++index;
    if (play.scripts[index].empty()) return;
    const auto scripts = play.scripts[index];  // a copy, as the scripts may change the controller
    const AnimatorStateInfo info = InfoOf(playing);
    for (const auto& script : scripts) {
        try {
            ((*script).*hook)(*this, info, layer);
        } catch (...) {
            Log::Exception("a state's script", std::current_exception());
        }
    }
}

void Animator::Enter(int layer, const AnimatorState& state, double fade, double time) {
    const auto keep = controller;
    const int change = changes;
    if (layers[layer].playing.back().entered) RunScripts(layer, &StateScript::OnExit);
    if (changes != change) return;
    auto& playing = layers[layer].playing;
    // Drops the oldest fade: if fades interrupt each other, only the last few can still be seen.
    if (fade <= 0)
        playing.clear();
    else if (playing.size() > 3)
        playing.erase(playing.begin());
    playing.push_back({++lastId, &state, std::max(time, 0.0), fade});
    playing.back().entered = true;
    RunScripts(layer, &StateScript::OnEnter);
}

// --- Time ---

void Animator::UseTriggers(LayerPlay& play, const AnimatorTransition& transition) {
    for (const auto& condition : transition.conditions) {
        const int used = IndexOf(condition.parameter);
        if (used >= 0 && IsTrigger(used)) play.usedTriggers.push_back(condition.parameter);
    }
}

const AnimatorTransition* Animator::FindTransition(LayerPlay& play) {
    const Playing& current = play.playing.back();
    const bool loops = Blending(*current.state, Get(current.state->blendParameter)).Loops();
    const auto allows = [&](const AnimatorTransition& transition) {
        return IsAtExit(transition, current.time, loops) &&
               std::all_of(transition.conditions.begin(), transition.conditions.end(), [&](auto& condition) {
                   const float value = Get(condition.parameter);
                   switch (condition.test) {
                       case AnimatorTransition::Test::True:
                           return value != 0 && std::count(play.usedTriggers.begin(), play.usedTriggers.end(),
                                                           condition.parameter) == 0;
                       case AnimatorTransition::Test::False: return value == 0;
                       case AnimatorTransition::Test::Above: return value > condition.value;
                       case AnimatorTransition::Test::Below: return value < condition.value;
                       case AnimatorTransition::Test::Equal: return value == condition.value;
                   }
                   return false;
               });
    };
    const auto isHere = [&](auto& transition) { return !transition.toItself && current.state->Is(transition.to); };
    for (const AnimatorTransition& transition : play.layer->fromAny)
        if (!isHere(transition) && allows(transition)) return &transition;
    for (const AnimatorTransition& transition : current.state->transitions)
        if (allows(transition)) return &transition;
    // Triggers that ask for the state that plays already are used up, and must not bring it back later.
    for (const AnimatorTransition& transition : play.layer->fromAny)
        if (isHere(transition) && allows(transition)) UseTriggers(play, transition);
    return nullptr;
}

Animator::Playing* Animator::FindPlaying(int layer, int id) {
    if (layer >= LayerCount()) return nullptr;
    for (Playing& playing : layers[layer].playing)
        if (playing.id == id) return &playing;
    return nullptr;
}

// Plays a state on. Returns whether it still plays: the methods that its clip calls may have changed anything.
bool Animator::Move(int layer, int id, double seconds) {
    Playing* playing = FindPlaying(layer, id);
    if (!playing) return false;
    const double end = playing->time + seconds * Speed(*playing->state) / Length(*playing);
    if (const AnimationClip* clip = Blending(*playing->state, Get(playing->state->blendParameter)).Main()) {
        playing->moments.Follow(*clip, playing->time);
        double at;
        while (const AnimationEvent* moment = playing->moments.Next(end, at)) {
            playing->time = std::max(playing->time, at);
            detail::CallMoment(gameObject, *moment);
            playing = FindPlaying(layer, id);
            if (!playing || !IsActiveAndEnabled()) return false;
        }
    }
    playing->time = end;
    return true;
}

// Goes from one point to the next at which something can change, so that the result doesn't depend on the length of
// frames.
void Animator::AdvanceLayer(int layer, double seconds) {
    const int change = changes;
    const auto goesOn = [&] { return changes == change && IsActiveAndEnabled(); };
    for (int turns = 0; goesOn() && !layers[layer].playing.empty();) {
        LayerPlay& play = layers[layer];
        Playing& current = play.playing.back();
        if (!current.entered) {
            current.entered = true;
            RunScripts(layer, &StateScript::OnEnter);
            continue;
        }
        if (const AnimatorTransition* transition = FindTransition(play)) {
            int target = layer;
            const AnimatorState* state = FindState(transition->to, target);
            if (!state) return;
            if (++turns > 16) {
                Log::Error(Name() + ": the layer " + play.layer->name + " changes its state without end");
                return;
            }
            UseTriggers(play, *transition);
            Enter(layer, *state, transition->fade, 0);
            continue;
        }
        if (seconds <= 0) return;

        double step = seconds;
        if (play.playing.size() > 1) step = std::min(step, std::max(current.fade - current.faded, 0.0));
        const AnimatorStateInfo info = InfoOf(current);
        if (info.speed > 0) {
            double exit = INFINITY;
            for (const auto& transition : play.layer->fromAny)
                exit = std::min(exit, NextExit(transition, current.time, info.loops));
            for (const auto& transition : current.state->transitions)
                exit = std::min(exit, NextExit(transition, current.time, info.loops));
            step = std::min(step, (exit - current.time) * info.length);
        }
        if (step > 0) turns = 0;

        std::vector<int> ids;
        for (const Playing& playing : play.playing) ids.push_back(playing.id);
        for (const int id : ids)
            if (!Move(layer, id, step) && !goesOn()) return;
        seconds -= step;
        if (Playing* latest = FindPlaying(layer, ids.back())) {
            auto& playing = layers[layer].playing;
            latest->faded += step;
            if (latest->faded >= latest->fade - 1e-9)
                playing.erase(playing.begin(), playing.begin() + (latest - playing.data()));
        }
    }
}

void Animator::AdvanceStates(float seconds) {
    const auto keep = controller;
    const int change = changes;
    for (int i = 0; i < LayerCount() && changes == change; ++i) AdvanceLayer(i, seconds);
    if (changes != change) return;
    std::vector<int> used;
    for (LayerPlay& play : layers) used.insert(used.end(), play.usedTriggers.begin(), play.usedTriggers.end());
    for (const int trigger : used) Set(trigger, 0);
}

void Animator::Advance(float seconds) {
    AdvanceStates(std::max(0.0f, seconds * speed));
    if (IsActiveAndEnabled()) ApplyPose(seconds * speed);
}

void Animator::AnimateFrame() {
    const float seconds = realTime ? Time().RealDelta() : Time().Delta();
    if (enabledFrame == Time().Frame())
        ApplyPose(0);
    else
        Advance(seconds);
}

// --- The pose ---

Transform* Animator::GetBone(HumanBone bone) const {
    return const_cast<detail::AnimatedParts&>(parts).Bone(bone, gameObject);
}

AnimationMix Animator::Sample(const Playing& playing) const {
    const Blending blending(*playing.state, Get(playing.state->blendParameter));
    if (!blending.first) return parts.EmptyMix();
    const auto sample = [&](const AnimationClip& clip) {
        const double time = clip.loops ? playing.time - std::floor(playing.time) : std::min(playing.time, 1.0);
        return parts.Sample(clip, float(time), this);
    };
    AnimationMix mix = sample(*blending.first->clip);
    if (blending.part > 0) mix.Fade(sample(*blending.second->clip), blending.part);
    const float pace = float(Speed(*playing.state));
    mix.rootVelocity *= pace;
    mix.rootTurn *= pace;
    return mix;
}

void Animator::ApplyPose(float seconds) {
    if (!bound && controller) {
        bound = true;
        parts.ForgetBones();
        for (const AnimatorLayer& layer : controller->layers)
            for (const AnimatorState& state : layer.states)
                for (const auto& motion : state.motions) parts.Bind(motion.clip, gameObject);
    }
    AnimationMix whole = parts.EmptyMix();
    for (int i = 0; i < LayerCount(); ++i) {
        const LayerPlay& play = layers[i];
        const float weight = i == 0 ? 1 : play.weight;
        if (weight <= 0 || play.playing.empty()) continue;
        AnimationMix mix = Sample(play.playing.front());
        for (size_t k = 1; k < play.playing.size(); ++k) {
            const Playing& next = play.playing[k];
            mix.Fade(Sample(next), Math::SmoothStep(0, 1, float(next.faded / next.fade)));
        }
        whole.Cover(mix, weight, play.layer->bones);
        if (i == 0) {
            whole.rootVelocity = mix.rootVelocity;
            whole.rootTurn = mix.rootTurn;
        }
    }
    parts.Apply(whole, gameObject, [this](const std::string& parameter, float value) { Set(parameter, value); });

    OnPosed.Raise();
    ApplyTargets();
    deltaPosition = transform.TransformVector(whole.rootVelocity * seconds);
    deltaRotation = Quaternion::AngleAxis(whole.rootTurn * seconds, Vector3::Up);
    OnRootMotion.Raise();
}

namespace {

void LookAt(Transform* bone, Vector3 eyes, Vector3 point, float weight) {
    if (!bone || weight <= 0) return;
    // People look over their shoulder but not behind them.
    constexpr float furthest = 75;
    const Vector3 forward = bone->Forward();
    const Vector3 way = Vector3::RotateTowards(forward, (point - eyes).Normalized(), furthest * DegreesToRadians, 0);
    const Quaternion turn = Quaternion::FromToRotation(forward, way);
    bone->SetRotation(Quaternion::Slerp(Quaternion::Identity, turn, weight) * bone->Rotation());
}

// Bends a limb of two bones so that its end comes to the target. `bend` is where the middle joint points by itself.
void Reach(Transform* upper, Transform* lower, Transform* end, const LimbTarget& target, Vector3 bend,
           Quaternion endInTarget) {
    if (!upper || !lower || !end || (target.positionWeight <= 0 && target.rotationWeight <= 0)) return;
    const Quaternion endRotation = end->Rotation();
    if (target.positionWeight > 0) {
        const Vector3 root = upper->Position(), joint = lower->Position(), tip = end->Position();
        const float a = Vector3::Distance(root, joint), b = Vector3::Distance(joint, tip);
        const Vector3 goal = Vector3::Lerp(tip, target.position, target.positionWeight);
        const Vector3 straight = (goal - root).Normalized();
        if (straight.SqrLength() == 0) return;
        const float reach = Math::Clamp(Vector3::Distance(root, goal), std::abs(a - b) + 1e-3f, a + b - 1e-3f);

        // The limb keeps its bend while it turns to the target.
        Vector3 side = Vector3::ProjectOnPlane(joint - root, tip - root);
        if (side.Length() < 0.02f * a) side = Vector3::ProjectOnPlane(bend, tip - root);
        side = (Quaternion::FromToRotation(tip - root, straight) * side).Normalized();
        if (target.hintWeight > 0) {
            const Vector3 hinted = Vector3::ProjectOnPlane(target.hint - root, straight).Normalized();
            side = Vector3::Slerp(side, hinted, target.hintWeight).Normalized();
        }
        const float along = (a * a - b * b + reach * reach) / (2 * reach);
        const float aside = std::sqrt(std::max(0.0f, a * a - along * along));
        const Vector3 newJoint = root + straight * along + side * aside;
        upper->SetRotation(Quaternion::FromToRotation(joint - root, newJoint - root) * upper->Rotation());
        lower->SetRotation(
            Quaternion::FromToRotation(end->Position() - lower->Position(), root + straight * reach - newJoint) *
            lower->Rotation());
    }
    end->SetRotation(Quaternion::Slerp(endRotation, target.rotation * endInTarget, target.rotationWeight));
}

}  // namespace

void Animator::ApplyTargets() {
    using enum HumanBone;
    if (look.weight > 0 && GetBone(Head)) {
        LookAt(GetBone(Chest), GetBone(Head)->Position(), look.position, look.weight * look.body);
        LookAt(GetBone(Head), GetBone(Head)->Position(), look.position, look.weight * look.head);
    }
    const auto wanted = [](const LimbTarget& target) { return target.positionWeight > 0 || target.rotationWeight > 0; };
    if (!wanted(leftHand) && !wanted(rightHand) && !wanted(leftFoot) && !wanted(rightFoot)) return;
    const Transform *chest = GetBone(Chest), *hips = GetBone(Hips);
    if (!chest || !hips) return;
    // Elbows point back and down, knees forward. Hands hang down at rest, with the thumb in front.
    const Vector3 elbows = -chest->Forward() - chest->Up() * 0.5f;
    const Quaternion hand = Quaternion::Euler(-90, 0, 0);
    Reach(GetBone(LeftUpperArm), GetBone(LeftLowerArm), GetBone(LeftHand), leftHand, elbows, hand);
    Reach(GetBone(RightUpperArm), GetBone(RightLowerArm), GetBone(RightHand), rightHand, elbows, hand);
    const Vector3 knees = hips->Forward();
    Reach(GetBone(LeftUpperLeg), GetBone(LeftLowerLeg), GetBone(LeftFoot), leftFoot, knees, Quaternion::Identity);
    Reach(GetBone(RightUpperLeg), GetBone(RightLowerLeg), GetBone(RightFoot), rightFoot, knees, Quaternion::Identity);
}

}  // namespace engine
