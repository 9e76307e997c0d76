#pragma once

#include "engine/base/Component.h"
#include "engine/base/Methods.h"

namespace game {

// Lets a thing burn: props, people, cars and bombs all do it alike. Fifty touches of flames light it. Then it suffers
// twice a second, and every five seconds the fire tries to go out, which fails beside a burning patch of ground. Water
// puts the fire out under the same condition.
//
// In a room all devices show the fire. The device whose flames or water reach the thing tells the others, and only the
// device that controls the thing lets it burn down or go out.
class Flammable {
public:
    static constexpr float Touches = 50;
    static constexpr float TouchesPerSecond = 60;  // for things that stand in flames

    float burnHp = Touches;  // touches of flames that are left until the thing burns
    bool burned = false;     // the thing burns

    virtual ~Flammable() = default;

    void Burn(float touches = 1);
    bool PutOutFire();  // false if the fire goes on, beside a burning patch

    // Returns the thing that catches fire when flames touch this; null if nothing does.
    static Flammable* Above(const Component& touched);

    void SyncFire(bool burns);  // called by name on the other devices
    // Entry for the table of methods of each class that burns.
    template <class T> static Method FireMethod() {
        void (T::*sync)(bool) = &T::SyncFire;
        return {"SyncFire", sync, Caller::Anybody};
    }

protected:
    struct Flames {
        Ref<GameObject>& fire;   // shown while the thing burns
        Ref<GameObject>& steam;  // see TurnToSteam
    };
    virtual Component& FlammableThing() = 0;
    virtual Flames GetFlames() = 0;
    virtual void SufferFire() = 0;                   // called every half second while the thing burns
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
