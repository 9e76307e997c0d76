#pragma once

#include <string_view>
#include <vector>

#include "engine/ui/Text.h"
#include "vehicles/control/InitializePlayer.h"

namespace game::Trundor {

// Knows the vehicles of a scene and which one the player has. The two sets of vehicles (see kit/VehicleController.h)
// each derive a controller from it.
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
    void SetNextCar(int index);  // takes this car and brings it to the player
    void TryResetCar();          // replaces the player's car by a new one

    static void SetDirectChildActive(Transform* root, std::string_view childName, bool active);

    void Start() override;

protected:
    // --- What the two sets of vehicles do differently ---
    // Binds the player's object to the car, or makes a new one. Returns the object that he has now.
    virtual InitializePlayer* UpdateSelectedCar(InitializePlayer* player, Car* car) = 0;
    // The vehicle belongs to this controller's set.
    virtual bool OwnsVehicle(const VehicleController& vehicle) const = 0;
    virtual Vector3 PlayerPosition() const = 0;  // where the player is on foot

    // The player's object for this car: the one that he has, or a copy of the template.
    InitializePlayer* BindPlayer(InitializePlayer* player, Car& car, const Ref<GameObject>& original);
    void TakeCar(Car* car);  // makes the car the player's, and moves his ears to it

private:
    void UseCar(Car* car);
    void AddFirstCar();
    VehicleController* FindPrefab(const VehicleController& vehicle) const;
};

}  // namespace game::Trundor
