#pragma once

#include "engine/base/Static.h"
#include "vehicles/control/GameControllerBase.h"

namespace game::TrundorCOnline {

// Hands the cars of a scene to the player. Keys: F2 a new car, F3 the scene anew, N the next car, = and - the speed of
// time.
class GameController : public Trundor::GameControllerBase {
public:
    static GameController* Instance() { return instance->Get(); }

    void SetCar(Trundor::Car& car);
    void UpdateSelectedCars();
    void UpdateCarUiButtons();
    void ChangeTimeScale(float delta);

    void Wake() override { instance = Ref<GameController>(this); }
    void Update() override;

protected:
    Trundor::InitializePlayer* UpdateSelectedCar(Trundor::InitializePlayer* player, Trundor::Car* car) override;
    bool OwnsVehicle(const Trundor::VehicleController& vehicle) const override;
    Vector3 PlayerPosition() const override;

private:
    static inline Static<Ref<GameController>> instance;
};

}  // namespace game::TrundorCOnline
