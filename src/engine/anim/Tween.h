#pragma once

#include <functional>
#include <memory>

#include "engine/anim/Ease.h"
#include "engine/base/Coroutine.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"

namespace engine {

class Curve;

namespace detail {
struct TweenState;
}  // namespace detail

// A running tween or sequence, to keep in a field. `co_await` it to wait for its end, however it ends.
class Tween {
public:
    Tween() = default;
    explicit Tween(std::shared_ptr<detail::TweenState> state) : state(std::move(state)) {}

    // True until it has completed, was killed or lost its object; also while it still waits for its delay.
    bool IsPlaying() const;
    // Ends it where it is, without completing it.
    void Kill();

    bool await_ready() const { return !IsPlaying(); }
    template <class Promise> void await_suspend(std::coroutine_handle<Promise> coroutine) {
        Waiters().Add(coroutine.promise());
    }
    void await_resume() const {}

private:
    detail::WaitList& Waiters() const;

    std::shared_ptr<detail::TweenState> state;
};

// A tween while it is being described. It begins at the end of the statement that makes it, or when it is stored as a
// Tween or awaited; without a delay a duration of 0 then applies at once.
//
//     Tweens::Move(transform, exit, 0.5f).Ease(Ease::OutBack).OnComplete([this] { Close(); });
//     pulse = Tweens::Scale(transform, 1.2f, 1).Yoyo();
//
// Callbacks may use the object that the tween belongs to: when that is gone, the tween ends without calling them.
class TweenSetup {
public:
    explicit TweenSetup(std::shared_ptr<detail::TweenState> state) : state(std::move(state)) {}
    TweenSetup(TweenSetup&& other) noexcept : state(std::move(other.state)) {}
    TweenSetup& operator=(TweenSetup&&) = delete;
    ~TweenSetup() { Start(); }

    TweenSetup&& Ease(engine::Ease ease);  // at first OutQuad
    TweenSetup&& Ease(Curve curve);        // from 0 to 1 over times 0 to 1
    TweenSetup&& Delay(float seconds);
    // Plays it this often; below 0: without end.
    TweenSetup&& Loops(int count = -1);
    // Plays it there and back in turn. Each way counts.
    TweenSetup&& Yoyo(int count = -1);
    TweenSetup&& RealTime(bool on = true);
    // Ends with this object too, not only with the one that it changes.
    TweenSetup&& BindTo(Object& object);

    TweenSetup&& OnStart(std::function<void()> call);   // after the delay
    TweenSetup&& OnUpdate(std::function<void()> call);  // after every change
    TweenSetup&& OnComplete(std::function<void()> call);
    TweenSetup&& OnEnd(std::function<void()> call);  // completed or killed

    operator Tween() { return Start(); }
    Tween operator co_await() { return Start(); }

protected:
    friend class TweenSequence;
    Tween Start();

    std::shared_ptr<detail::TweenState> state;
};

// Tweens one after the other and side by side. It belongs to the object of its first tween, and follows its clock.
//
//     Tweens::Sequence().Append(Tweens::Move(lift, top, 3)).Delay(5).Append(Tweens::Move(lift, bottom, 3)).Loops();
//
// Set loops and callbacks of the whole sequence after its parts; eases belong to the parts.
class TweenSequence : public TweenSetup {
public:
    using TweenSetup::TweenSetup;
    TweenSequence&& Append(TweenSetup&& tween);
    TweenSequence&& Join(TweenSetup&& tween);  // begins together with the one before
    TweenSequence&& Delay(float seconds);      // before what is appended next
    TweenSequence&& Call(std::function<void()> call);

private:
    void Insert(std::shared_ptr<detail::TweenState> tween, double start);
};

// Functions that make tweens. Classes of other parts of the engine add their own to this namespace, beside the class. A
// tween starts at the value that it finds when it begins, and ends at `to`.
namespace Tweens {

TweenSetup Move(Transform& transform, Vector3 to, float seconds);
TweenSetup MoveLocal(Transform& transform, Vector3 to, float seconds);
// Jumps in arcs of this height above the straight way.
TweenSetup Jump(Transform& transform, Vector3 to, float height, int jumps, float seconds);
// Turns the short way round.
TweenSetup Rotate(Transform& transform, Quaternion to, float seconds);
TweenSetup RotateLocal(Transform& transform, Quaternion to, float seconds);
TweenSetup LookAt(Transform& transform, Vector3 point, float seconds);
TweenSetup Scale(Transform& transform, Vector3 to, float seconds);
TweenSetup Scale(Transform& transform, float to, float seconds);

TweenSequence Sequence();

// Tweens any number, vector, colour or rotation of a component: a field, or a value that a pair of its methods (or of
// functions that take the component) reads and writes.
//
//     Tweens::Value(lamp, &Light::intensity, 0.0f, 2);
//     Tweens::Value(body, &Body::AngularVelocity, &Body::SetAngularVelocity, Vector3::Zero, 1);
template <class Owner, class Get, class Set, class T>
TweenSetup Value(Owner& owner, Get get, Set set, T to, float seconds);
template <class Owner, class C, class T, class To> TweenSetup Value(Owner& owner, T C::*field, To to, float seconds);

// Ends the tweens that belong to this component, or to anything on this object, without completing them.
void Kill(const Object& owner);
void KillAll();

}  // namespace Tweens

namespace detail {

inline float Between(float a, float b, float t) { return a + (b - a) * t; }
int Between(int a, int b, float t);
inline Vector2 Between(Vector2 a, Vector2 b, float t) { return Vector2::LerpUnclamped(a, b, t); }
inline Vector3 Between(Vector3 a, Vector3 b, float t) { return Vector3::LerpUnclamped(a, b, t); }
inline Quaternion Between(Quaternion a, Quaternion b, float t) { return Quaternion::SlerpUnclamped(a, b, t); }
inline Color Between(Color a, Color b, float t) { return a + (b - a) * t; }

// `begin` reads the start value and gives the function that applies a part of the way.
TweenSetup MakeTween(Object& owner, float seconds, std::function<std::function<void(float)>()> begin);

}  // namespace detail

template <class Owner, class Get, class Set, class T>
TweenSetup Tweens::Value(Owner& owner, Get get, Set set, T to, float seconds) {
    return detail::MakeTween(owner, seconds, [=, &owner]() -> std::function<void(float)> {
        return [=, &owner, from = T(std::invoke(get, owner))](float part) {
            std::invoke(set, owner, part == 1 ? to : detail::Between(from, to, part));
        };
    });
}

template <class Owner, class C, class T, class To>
TweenSetup Tweens::Value(Owner& owner, T C::*field, To to, float seconds) {
    return Value(
        owner, field, [field](Owner& changed, T value) { changed.*field = value; }, T(to), seconds);
}

}  // namespace engine
