#pragma once

#include "engine/base/Component.h"
#include "engine/base/Methods.h"

namespace game {

// How fire takes hold of a thing, the same for props, people, cars and bombs. Fifty touches of flames light it. Then it
// suffers twice a second, and every five seconds the fire tries to go out, which it cannot beside a burning patch of
// ground. Water puts it out under the same condition.
//
// In a room all devices see it burn. Whose flames or water reach it tells the others, and only the device that has the
// thing lets it burn away or go out.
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

    void SyncFire(bool burns);  // as another device says
    // For the table of each class that burns.
    template <class T> static Method FireMethod() {
        void (T::*sync)(bool) = &T::SyncFire;
        return {"SyncFire", sync, Caller::Anybody};
    }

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
    void Light();
    void GoOut();
    void TellOthers(bool burns);
    Routine BurnOn();

    RoutineHandle smoulder;
};

}  // namespace game
