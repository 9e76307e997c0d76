#pragma once

#include <string_view>
#include <vector>

#include "engine/ui/Text.h"
#include "vehicles/control/InitializePlayer.h"

namespace game::Trundor {

// Knows the vehicles of a scene and which one the player has. Both sets of vehicles have a controller on top of this.
class GameControllerBase : public Component {
public:
    Ref<Text> TimeScaleText;
    std::vector<Ref<Transform>> StartPositions;  // without any: all objects with the tag "Respawn"
    std::vector<Ref<Car>> AllCars;
    std::vector<Ref<VehicleController>> AllVehicles;
    std::vector<Ref<VehicleController>> VehiclePrefabs;  // the template of each of them
    Ref<InitializePlayer> Player1;
    Ref<Car> PlayerCar1;
    Ref<GameObject> carUi, TankUi;

    void SetNextCar();
    void SetNextCar(int index);  // and brings it to the player
    void TryResetCar();          // a new one in place of the player's

    static void SetDirectChildActive(Transform* root, std::string_view childName, bool active);

    void Start() override;

protected:
    // --- Where the sets differ ---
    // Binds the player's object to the car, or makes him a new one. Answers what he has now.
    virtual InitializePlayer* UpdateSelectedCar(InitializePlayer* player, Car* car) = 0;
    virtual bool OwnsVehicle(const VehicleController& vehicle) const = 0;  // it is of this set
    virtual Vector3 PlayerPosition() const = 0;                            // on foot

    // The player's object for this car: the one that he has, or a copy of the template.
    InitializePlayer* BindPlayer(InitializePlayer* player, Car& car, const Ref<GameObject>& original);
    void TakeCar(Car* car);  // it is the player's now, and he hears from there

private:
    void UseCar(Car* car);
    void AddFirstCar();
    VehicleController* FindPrefab(const VehicleController& vehicle) const;
};

}  // namespace game::Trundor
