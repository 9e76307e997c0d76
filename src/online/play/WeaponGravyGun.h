#pragma once

#include <unordered_map>

#include "catalogue/IGravityGun.h"
#include "engine/base/Component.h"
#include "online/play/NetGGItemCore.h"

namespace game::TarnwickOnline {

// The gravity gun of a player in a room. The button on the screen and the spawn panel drive it like the offline one.
class WeaponGravyGun : public Component, public IGravityGun {
public:
    bool isPushGun = false;  // carries everything at the same distance
    Ref<NetGGItemCore> SelectedItem;
    // What the button has found at each collider that it was pointed at; also that there is nothing.
    std::unordered_map<Ref<Collider>, Ref<NetGGItemCore>> TouchedItems;

    virtual void Throw() = 0;  // lets go of what it holds
    virtual Task<> CastSphere(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers) = 0;
    // The thing that a collider belongs to, found once; null when there is none.
    InteractableGravyObject* GetLastTouchedObject(Collider& collider);

    bool MayTake(Collider& collider) override;
    Task<> Grab(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers) override;
    bool TakesWhilePressed() const override { return false; }
    bool HoldsWhatCanFreeze() const override { return !isPushGun && (SelectedItem || interactableGravyObject); }

private:
    std::unordered_map<Ref<Collider>, Ref<InteractableGravyObject>> LastTouchedObjects;
};

}  // namespace game::TarnwickOnline
