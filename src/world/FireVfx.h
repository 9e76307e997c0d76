#pragma once

#include "engine/base/Component.h"

namespace game {

// A small fire that only looks hot: a camp fire, a hearth, a torch. One splash of water may put it out.
class FireVfx : public Component {
public:
    float hp = 100;
    bool canPutOutFire = true;
    Ref<GameObject> steamFx;  // none: its first child

    void PutOutFire();  // one splash
    bool IsOut() const { return hp < 100 && !gameObject.ActiveSelf(); }
};

}  // namespace game
