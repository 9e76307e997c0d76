#pragma once

#include "core/Hit.h"
#include "engine/base/Component.h"
#include "online/vehicles/VehicleSeats.h"

namespace game {

namespace Trundor {
class VehiclePassengerActivator;
}

// Flies a craft.
class FlyController : public Component, public Hittable {
public:
    Ref<GameObject> playerModel;
    Ref<Transform> cameraPivot;
    Vector3 cameraOffset;
    bool isAbleToNitro = false;
    bool playerIn = false;
    Ref<TarnwickOnline::VehicleSeats> Seats;
    Ref<Trundor::VehiclePassengerActivator> PassengerActivator;

    void SwitchActive(bool on) { SetEnabled(on); }
    void SetPlayerIn(bool inside) { playerIn = inside; }

    Kind HitKind() const override { return Kind::Vehicle; }
    void TakeHit(const Hit& hit) override;

    void OnDestroy() override;

    static MethodTable Methods();
};

}  // namespace game
