#pragma once

#include <unordered_map>

#include "catalogue/GravityGunBase.h"
#include "online/play/CustomGun.h"
#include "online/play/NetGGItemCore.h"

namespace game {
class GameInputHandler;
}

namespace game::TarnwickOnline {

// The gravity gun of a player in a room. The button on the screen and the spawn panel control it like the offline one;
// its trigger places the selected object. The player's device controls whatever he takes, until somebody else takes it.
class WeaponGravyGun : public CustomGun, public GravityGunBase {
public:
    // Lets the gun check the building mode at once, as the selected part may have been chosen with the gun of an
    // earlier body.
    WeaponGravyGun() { blockCheck = false; }

    bool isPushGun = false;  // always in red mode; actors that it throws knock others over
    Ref<NetGGItemCore> SelectedItem;
    // The item at each collider that the button was pointed at; null if there was none.
    std::unordered_map<Ref<Collider>, Ref<NetGGItemCore>> TouchedItems;

    virtual Task<> CastSphere(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers) {
        return Pick(camera, crosshair, layers);
    }
    // Returns the thing that a collider belongs to, or null. Remembers the answer for each collider.
    game::InteractableGravyObject* GetLastTouchedObject(Collider& collider);

    bool MayTake(Collider& collider) override;
    Task<> Grab(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers) override;
    bool TakesWhilePressed() const override { return false; }
    Routine ChangeColor(bool blue) override { return GravityGunBase::ChangeColor(blue && !isPushGun); }
    bool HoldsWhatCanFreeze() const override { return !isPushGun && GravityGunBase::HoldsWhatCanFreeze(); }

    // --- The trigger ---
    void OnFireDown() override { OnFire(); }
    void OnFire() override;  // at most every half second

    void Start() override;
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override { DrawBeam(); }

protected:
    Component& Own() override { return *this; }
    bool MayHold(const game::InteractableGravyObject& object, const Component& touched) const override;
    void OnFlung(game::InteractableGravyObject& object) const override;
    bool GoesOnAfter(const BuildingComponent&) const override { return !stoodAt; }

private:
    void PlaceConstruction(GameInputHandler& kit);
    void PlaceSelected();
    Task<> Spawn(RaycastHit hit, Quaternion rotation);
    double _lastShootTime = -1000;  // real time
    std::unordered_map<Ref<Collider>, Ref<game::InteractableGravyObject>> LastTouchedObjects;
};

}  // namespace game::TarnwickOnline
