#pragma once

#include "engine/math/Geometry.h"
#include "world/Flammable.h"

namespace game {

// A prop or building part that burns down in five seconds, unless water puts it out first.
class BurnableObject : public Component, public Flammable {
public:
    Ref<GameObject> fireFx, steamFx;  // null: made in the object's size when it first burns
    float health = 100;
    bool blockDestroy = false;  // the object burns, but is never destroyed

    void OnDestroy() override;  // a burnt object leaves ashes

    static MethodTable Methods() { return Component::Methods().With({FireMethod<BurnableObject>()}); }

protected:
    Component& FlammableThing() override { return *this; }
    Flames GetFlames() override { return {fireFx, steamFx}; }
    void SufferFire() override;
    void OnFireBegins() override;

private:
    Bounds bounds;  // of its visible parts, in its own coordinates; measured when it begins to burn
};

}  // namespace game
