#pragma once

#include "world/Flammable.h"

namespace game {

// A prop or building part that burns: away in five seconds, unless water comes first.
class BurnableObject : public Component, public Flammable {
public:
    Ref<GameObject> fireFx, steamFx;  // none: made to its measure when it first burns
    float health = 100;
    bool blockDestroy = false;  // burns, but never away

    static MethodTable Methods() { return Component::Methods().With({FireMethod<BurnableObject>()}); }

protected:
    Component& FlammableThing() override { return *this; }
    Flames GetFlames() override { return {fireFx, steamFx}; }
    void SufferFire() override;
    void OnFireBegins() override;

private:
    bool isBurnt = false;
};

}  // namespace game
