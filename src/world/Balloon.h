#pragma once

#include "core/Hit.h"
#include "engine/base/Component.h"

namespace game {

class InteractableGravyObject;

// A balloon that carries an object.
class Balloon : public Component, public Hittable {
public:
    Ref<InteractableGravyObject> carried;

    void Pop();

    Kind HitKind() const override { return Kind::Balloon; }
    void TakeHit(const Hit&) override { Pop(); }
};

}  // namespace game
