#pragma once

#include "catalogue/GravityGunBase.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "weapons/Weapon.h"

namespace game {

// The gravity gun of the offline player. In blue mode the fire button places the object that is selected in the
// catalogue, and the gravity button grabs, carries and drops objects; in red mode the gun holds them close and throws
// them. While a building part is selected, a preview of it follows the aim, and the fire button installs the part.
class WeaponGravyGun : public Ombrevo::Kestrune::Weapon, public GravityGunBase {
public:
    static Ref<WeaponGravyGun> Instance();  // finds an inactive gun, too
    // Returns null if Instance() was not called yet, as this function doesn't search.
    static Ref<WeaponGravyGun> ExistingInstance() { return *instance; }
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
