#pragma once

// No scene of the game has any of these components.

#include "engine/anim/Ease.h"
#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/math/Curve.h"
#include "engine/math/Vector.h"

namespace game::TarnwickOnline {

// Lets a part of a window come in when it is switched on, and go out again. The classes below say what changes.
class bl_TweenBase : public Component {
public:
    bool OnStart = true;  // begins by itself, at every activation
    float Delay = 0;      // seconds of real time
    float Duration = 1;   // seconds
    Ease m_Easing = Ease::OutQuad;
    Event<> m_OnFinish;

    void StartTween();
    void StartReverseTween(bool disable);  // `disable` switches the object off in the end

    void Wake() override {}
    void OnEnable() override;

protected:
    virtual void Apply(float part) = 0;  // 0 to 1, eased
    virtual bool UsesRealTime() const { return false; }
    virtual bool Repeats() const { return false; }

private:
    Routine Run();
    Routine RunBack(bool disable);
    float Step() const;

    float timer = 0;  // 0 to 1
};

class bl_TweenCurveAlpha : public bl_TweenBase {
public:
    bool Loop = false;  // starts again and again, and never finishes
    Curve m_Curve = Curve::Linear(0, 0, 1, 1);

protected:
    void Apply(float part) override;
    bool Repeats() const override { return Loop; }
};

// Changes the size, in real time.
class bl_TweenCurveScale : public bl_TweenBase {
public:
    float Multiplier = 1;
    Curve X = Curve::Linear(0, 0, 1, 1), Y = X, Z = X;

protected:
    void Apply(float part) override;
    bool UsesRealTime() const override { return true; }
};

class bl_TweenPosition : public bl_TweenBase {
public:
    enum class TweenOrigin { From, To };
    TweenOrigin tweenTarget = TweenOrigin::From;
    Vector3 vector;  // the place where the movement starts, or where it ends: see tweenTarget

    void Wake() override;

protected:
    void Apply(float part) override;

private:
    Vector3 defaultVector;  // the place where the object rests
};

struct TweenHelper {
    // Shows or hides an object, by its tween if it has one.
    static void SetActiveTween(GameObject* object, bool active);
};

}  // namespace game::TarnwickOnline
