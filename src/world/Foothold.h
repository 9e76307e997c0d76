#pragma once

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"

namespace game {

// For what stands firm once it has landed, and for those who rest: they fall when what they stand on is taken away. In
// a room whoever moves it looks, and who has it after him finds its ground for himself.
class Foothold : public Component {
public:
    void Start() override;

private:
    Routine Watch();
    bool StandsFirm() const;
    void Fall();
    bool HasLostGround() const;
    void FindGround();

    Ref<Transform> ground;
    Vector3 groundPlace;  // as it stood on it first
    bool isOnGround = false;
};

}  // namespace game
