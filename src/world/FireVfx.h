#pragma once

#include "engine/base/Component.h"

namespace game {

// A small fire that hurts nobody: a camp fire, a hearth, a torch. Water can put it out.
class FireVfx : public Component {
public:
    float hp = 100;
    bool canPutOutFire = true;
    Ref<GameObject> steamFx;  // null: the first child

    void PutOutFire();  // called for each splash of water
    bool IsOut() const { return hp < 100 && !gameObject.ActiveSelf(); }
};

}  // namespace game
