#pragma once

#include "online/vehicles/Car_Turret.h"

namespace ZiraVidod {
class TrainStatCounter;
}

namespace game {

// A gun that stands by itself and has a limited store of ammunition.
class StationaryTurret : public Car_Turret {
public:
    bool _useAmmo = true;
    int _ammoCountDefault = 500;
    Ref<ZiraVidod::TrainStatCounter> _trainStatCounter;  // shows the ammunition that is left
    int AmmoCount = 0;

    void RefillAmmo() { AmmoCount = _ammoCountDefault; }
    void Activate(int playerId) override { SitDown(playerId); }
    void DeactivateCarTurret(int playerId) override;

    void Update() override;

protected:
    void Shoot() override;
};

}  // namespace game
