#include "engine/anim/Tween.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/base/World.h"
#include "engine/math/Curve.h"
#include "engine/math/MathHelpers.h"

namespace engine {

namespace detail {

// State of one tween or of a sequence of them. Times are seconds since it began to wait for its delay.
struct TweenState {
    std::optional<Ref<Object>> owner, boundTo;
    double delay = 0, duration = 0;  // seconds; the duration is that of one round
    int loops = 1;                   // below 0: without end
    bool yoyo = false;
    bool realTime = false;
    Ease ease = Ease::OutQuad;
    std::optional<Curve> curve;

    std::function<std::function<void(float)>()> begin;
    std::function<void(float)> apply;
    struct Part {
        std::shared_ptr<TweenState> tween;
        double start;
    };
    std::vector<Part> parts;  // of a sequence, by their start

    std::function<void()> onStart, onUpdate, onComplete, onEnd;

    double time = -1;  // seconds up to which it was played; below 0: it wasn't yet
    bool begun = false, ended = false;
    WaitList waiters;

    double Total() const { return loops < 0 && duration > 0 ? INFINITY : delay + duration * std::max(loops, 1); }
    bool HasOwner() const { return (!owner || *owner) && (!boundTo || *boundTo); }
    bool BelongsTo(const Object& object) const {
        const auto matches = [&](const std::optional<Ref<Object>>& holder) {
            Object* held = holder ? holder->Get() : nullptr;
            if (!held) return false;
            auto* component = dynamic_cast<Component*>(held);
            return held == &object || (component && &component->gameObject == &object);
        };
        return matches(owner) || matches(boundTo);
    }
    void Finish(bool completed);
};

namespace {

void Call(const std::function<void()>& callback) {
    if (!callback) return;
    try {
        callback();
    } catch (...) {
        Log::Exception("a tween's callback", std::current_exception());
    }
}

// Plays a tween, and those inside it, from one moment to another. The moment `from` itself was played before, so the
// first call begins below 0. Parts that play backwards, as in a yoyo, begin beyond their end.
class Player {
public:
    explicit Player(const TweenState& root) : root(root) {}

    void Play(TweenState& tween, double from, double to) {
        if (root.ended || !tween.HasOwner() || (to < tween.delay && !tween.begun)) return;
        const bool starts = !tween.begun;
        if (starts) {
            tween.begun = true;
            if (tween.begin) tween.apply = tween.begin();
            Call(tween.onStart);
        }
        const double total = tween.Total();
        const bool backwards = to < from;
        if (tween.parts.empty()) {
            if (tween.apply) tween.apply(PartAt(tween, to, total, backwards));
        } else {
            PlayRounds(tween, from - tween.delay, std::max(to, tween.delay) - tween.delay);
        }
        if (root.ended || !tween.HasOwner()) return;
        Call(tween.onUpdate);
        // The root's onComplete is called by Finish, when everything has ended.
        if (&tween != &root && !backwards && to >= total && from < total) Call(tween.onComplete);
    }

private:
    static float PartAt(const TweenState& tween, double time, double total, bool backwards) {
        double round = 0, part = backwards ? 0 : 1;
        if (time >= total && tween.duration > 0) {
            round = tween.loops - 1;
            part = 1;
        } else if (tween.duration > 0) {
            const double rounds = std::max(0.0, time - tween.delay) / tween.duration;
            round = std::floor(rounds);
            part = rounds - round;
        }
        if (tween.yoyo && std::fmod(round, 2) == 1) part = 1 - part;
        return tween.curve ? tween.curve->Evaluate(float(part)) : Eased(tween.ease, float(part));
    }

    void PlayRounds(TweenState& tween, double from, double to) {
        const double length = tween.duration;
        if (length <= 0) return PlayParts(tween, from, to);
        const double last = tween.loops < 0 ? INFINITY : std::max(tween.loops, 1) - 1;
        const auto playRound = [&](double round, double a, double b) {
            const bool mirrored = tween.yoyo && std::fmod(round, 2) == 1;
            mirrored ? PlayParts(tween, length - a, length - b) : PlayParts(tween, a, b);
        };
        if (from <= to) {
            for (double round = std::max(0.0, std::floor(from / length)); round <= last; ++round) {
                const double start = round * length;
                if (round > 0 && to <= start) break;
                playRound(round, from <= start && round > 0 ? -1 : from - start, std::min(to - start, length));
                if (root.ended || to - start <= length) break;
            }
        } else {
            for (double round = std::min(last, std::ceil(from / length) - 1); round >= 0; --round) {
                const double start = round * length;
                playRound(round, from >= start + length ? length + 1 : from - start, std::max(to - start, 0.0));
                if (root.ended || to >= start) break;
            }
        }
    }

    void PlayParts(TweenState& tween, double from, double to) {
        if (from <= to) {
            for (size_t i = 0; i < tween.parts.size() && tween.parts[i].start <= to; ++i) {
                const auto part = tween.parts[i];
                const double total = part.tween->Total(), end = part.start + total;
                if (end <= from) continue;
                Play(*part.tween, from < part.start ? -1 : from - part.start, to >= end ? total : to - part.start);
            }
        } else {
            for (size_t i = tween.parts.size(); i-- > 0;) {
                const auto part = tween.parts[i];
                const double total = part.tween->Total(), end = part.start + total;
                if (part.start >= from || end < to) continue;
                Play(*part.tween, from > end ? total + 1 : from - part.start, std::max(to - part.start, 0.0));
            }
        }
    }

    const TweenState& root;
};

}  // namespace

void TweenState::Finish(bool completed) {
    if (ended) return;
    ended = true;
    if (HasOwner()) {
        if (completed) Call(onComplete);
        if (HasOwner()) Call(onEnd);
    }
    waiters.WakeAll();
}

int Between(int a, int b, float t) { return Math::RoundToInt(a + (double(b) - a) * t); }

}  // namespace detail

using detail::TweenState;

// The running tweens of a world.
class TweenModule : public WorldModule {
public:
    void Start(const std::shared_ptr<TweenState>& tween) {
        if (tween->Total() > 0) {
            running.push_back(tween);
        } else {
            Advance(*tween, 0);
        }
    }

    void Animate() override {
        const size_t count = running.size();
        for (size_t i = 0; i < count; ++i) {
            const auto tween = running[i];
            if (tween->ended) continue;
            // A tween begins at 0 in the first frame: no time has passed for it yet.
            const float step = tween->realTime ? Time().RealDelta() : Time().Delta();
            Advance(*tween, tween->time < 0 ? 0 : tween->time + step);
        }
        std::erase_if(running, [](auto& tween) { return tween->ended; });
    }

    void Kill(const Object* owner) {
        for (const auto& tween : std::vector(running))
            if (!owner || tween->BelongsTo(*owner)) tween->Finish(false);
    }

private:
    static void Advance(TweenState& tween, double to) {
        if (!tween.HasOwner()) return tween.Finish(false);
        const double total = tween.Total();
        const double from = std::exchange(tween.time, to);
        try {
            detail::Player(tween).Play(tween, from, std::min(to, total));
        } catch (...) {
            Log::Exception("a tween", std::current_exception());
            return tween.Finish(false);
        }
        if (to >= total) tween.Finish(true);
    }

    std::vector<std::shared_ptr<TweenState>> running;
};

bool Tween::IsPlaying() const { return state && !state->ended; }
void Tween::Kill() {
    if (auto alive = state) alive->Finish(false);
}
detail::WaitList& Tween::Waiters() const { return state->waiters; }

Tween TweenSetup::Start() {
    const auto started = std::exchange(state, nullptr);
    if (started) World::Current().Module<TweenModule>().Start(started);
    return Tween(started);
}

TweenSetup&& TweenSetup::Ease(engine::Ease ease) {
    state->ease = ease;
    return std::move(*this);
}
TweenSetup&& TweenSetup::Ease(Curve curve) {
    state->curve = std::move(curve);
    return std::move(*this);
}
TweenSetup&& TweenSetup::Delay(float seconds) {
    state->delay = std::max(0.0f, seconds);
    return std::move(*this);
}
TweenSetup&& TweenSetup::Loops(int count) {
    state->loops = count;
    return std::move(*this);
}
TweenSetup&& TweenSetup::Yoyo(int count) {
    state->yoyo = true;
    return Loops(count);
}
TweenSetup&& TweenSetup::RealTime(bool on) {
    state->realTime = on;
    return std::move(*this);
}
TweenSetup&& TweenSetup::BindTo(Object& object) {
    state->boundTo = Ref<Object>(object);
    return std::move(*this);
}
TweenSetup&& TweenSetup::OnStart(std::function<void()> call) {
    state->onStart = std::move(call);
    return std::move(*this);
}
TweenSetup&& TweenSetup::OnUpdate(std::function<void()> call) {
    state->onUpdate = std::move(call);
    return std::move(*this);
}
TweenSetup&& TweenSetup::OnComplete(std::function<void()> call) {
    state->onComplete = std::move(call);
    return std::move(*this);
}
TweenSetup&& TweenSetup::OnEnd(std::function<void()> call) {
    state->onEnd = std::move(call);
    return std::move(*this);
}

void TweenSequence::Insert(std::shared_ptr<TweenState> tween, double start) {
    if (!state->owner) {
        state->owner = tween->owner;
        state->realTime = tween->realTime;
    }
    if (tween->loops < 0) {
        Log::Error("a tween without end cannot be a part of a sequence: it is played once");
        tween->loops = 1;
    }
    state->duration = std::max(state->duration, start + tween->Total());
    state->parts.push_back({std::move(tween), start});
}
TweenSequence&& TweenSequence::Append(TweenSetup&& tween) {
    Insert(std::exchange(tween.state, nullptr), state->duration);
    return std::move(*this);
}
TweenSequence&& TweenSequence::Join(TweenSetup&& tween) {
    Insert(std::exchange(tween.state, nullptr), state->parts.empty() ? state->duration : state->parts.back().start);
    return std::move(*this);
}
TweenSequence&& TweenSequence::Delay(float seconds) {
    state->duration += std::max(0.0f, seconds);
    return std::move(*this);
}
TweenSequence&& TweenSequence::Call(std::function<void()> call) {
    auto part = std::make_shared<TweenState>();
    part->apply = [call = std::move(call)](float) { detail::Call(call); };
    Insert(std::move(part), state->duration);
    return std::move(*this);
}

TweenSetup detail::MakeTween(Object& owner, float seconds, std::function<std::function<void(float)>()> begin) {
    auto state = std::make_shared<TweenState>();
    state->owner = Ref<Object>(owner);
    state->duration = std::max(0.0f, seconds);
    state->begin = std::move(begin);
    return TweenSetup(std::move(state));
}

namespace Tweens {

TweenSetup Move(Transform& transform, Vector3 to, float seconds) {
    return Value(transform, &Transform::Position, &Transform::SetPosition, to, seconds);
}
TweenSetup MoveLocal(Transform& transform, Vector3 to, float seconds) {
    return Value(transform, &Transform::LocalPosition, &Transform::SetLocalPosition, to, seconds);
}
TweenSetup Jump(Transform& transform, Vector3 to, float height, int jumps, float seconds) {
    return detail::MakeTween(transform, seconds,
                             [=, &transform]() -> std::function<void(float)> {
                                 return [=, &transform, from = transform.Position()](float part) {
                                     const float jump = Math::Repeat(part * float(std::max(jumps, 1)), 1);
                                     const Vector3 up{0, height * 4 * jump * (1 - jump), 0};
                                     transform.SetPosition(Vector3::LerpUnclamped(from, to, part) + up);
                                 };
                             })
        .Ease(Ease::Linear);
}
TweenSetup Rotate(Transform& transform, Quaternion to, float seconds) {
    return Value(transform, &Transform::Rotation, &Transform::SetRotation, to, seconds);
}
TweenSetup RotateLocal(Transform& transform, Quaternion to, float seconds) {
    return Value(transform, &Transform::LocalRotation, &Transform::SetLocalRotation, to, seconds);
}
TweenSetup LookAt(Transform& transform, Vector3 point, float seconds) {
    return detail::MakeTween(transform, seconds, [=, &transform]() -> std::function<void(float)> {
        const Quaternion to = Quaternion::LookRotation(point - transform.Position());
        return [=, &transform, from = transform.Rotation()](float part) {
            transform.SetRotation(Quaternion::SlerpUnclamped(from, to, part));
        };
    });
}
TweenSetup Scale(Transform& transform, Vector3 to, float seconds) {
    return Value(transform, &Transform::LocalScale, &Transform::SetLocalScale, to, seconds);
}
TweenSetup Scale(Transform& transform, float to, float seconds) { return Scale(transform, Vector3::One * to, seconds); }

TweenSequence Sequence() { return TweenSequence(std::make_shared<TweenState>()); }

void Kill(const Object& owner) { World::Current().Module<TweenModule>().Kill(&owner); }
void KillAll() { World::Current().Module<TweenModule>().Kill(nullptr); }

}  // namespace Tweens

}  // namespace engine
