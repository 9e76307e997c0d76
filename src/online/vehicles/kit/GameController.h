#pragma once

#include "engine/base/Static.h"
#include "vehicles/control/GameControllerBase.h"

namespace game::TrundorCOnline {

// Lets the player drive the cars of a scene. Keys: F2 makes a new car, F3 loads the scene again, N takes the next car,
// = and - change the speed of time.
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
