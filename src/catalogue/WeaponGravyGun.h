#pragma once

#include "catalogue/GravityGunBase.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "weapons/Weapon.h"

namespace game {

// The player's building tool. In blue mode the fire button places the object that is selected in the catalogue, and the
// gravity button grabs, carries and drops; in red mode what is grabbed is held close and thrown. With a building part
// selected a ghost of it follows the aim, and the fire button sets it down for good.
class WeaponGravyGun : public Ombrevo::Kestrune::Weapon, public GravityGunBase {
public:
    static Ref<WeaponGravyGun> Instance();                               // also an inactive one
    static Ref<WeaponGravyGun> ExistingInstance() { return *instance; }  // without looking for it
    static inline Static<Event<>> OnSpawnedActor;

    void Fire(float spreadMultiplier = 1) override;
    using GravityGunBase::TryGetHit;
    using Weapon::TryGetHit;

    Task<> CastSphere(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers) {
        return Pick(camera, crosshair, layers);
    }
    bool MayTake(Collider&) override { return true; }
    Task<> Grab(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers) override {
        return CastSphere(camera, crosshair, layers);
    }
    bool TakesWhilePressed() const override { return true; }
    bool HoldsWhatCanFreeze() const override;

    void Start() override;
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override { DrawBeam(); }

protected:
    Component& Own() override { return *this; }

private:
    Task<> PlaceObject(RaycastHit hit);

    static inline Static<Ref<WeaponGravyGun>> instance;
};

}  // namespace game
