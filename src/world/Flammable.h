#pragma once

#include "engine/base/Component.h"

namespace game {

// How fire takes hold of a thing, the same for props, people, cars and bombs. Fifty touches of flames light it. Then it
// suffers twice a second, and every five seconds the fire tries to go out, which it cannot beside a burning patch of
// ground. Water puts it out under the same condition.
class Flammable {
public:
    static constexpr float Touches = 50;
    static constexpr float TouchesPerSecond = 60;  // of what stands in flames

    float burnHp = Touches;  // touches until it burns
    bool burned = false;     // it burns

    virtual ~Flammable() = default;

    void Burn(float touches = 1);
    bool PutOutFire();  // false beside a burning patch: it burns on

    // What catches fire when flames touch this; null for what does not.
    static Flammable* Above(const Component& touched);

protected:
    struct Flames {
        Ref<GameObject>& fire;   // shown while it burns
        Ref<GameObject>& steam;  // see TurnToSteam
    };
    virtual Component& FlammableThing() = 0;
    virtual Flames GetFlames() = 0;
    virtual void SufferFire() = 0;                   // every half second
    virtual bool CatchesFire() { return true; }      // asked at each touch
    virtual bool BurnsOn() const { return burned; }  // asked every half second
    virtual void OnFireBegins() {}
    virtual void OnFirePutOut() {}

private:
    Routine BurnOn();

    RoutineHandle smoulder;
};

}  // namespace game
