#pragma once

#include "Measure.h"
#include "engine/physics/Body.h"

namespace game {

// A vehicle that stands on a wide level road and looks north, with somebody at the wheel.
class Drive : public TestTrack {
public:
    GameObject& vehicle;
    Trundor::CarController& car;
    Driver& driver;

    explicit Drive(GameObjectType type)
        : vehicle(Spawn(type)), car(*vehicle.GetComponent<Trundor::CarController>()), driver(GetIn(car)) {
        SetRepeatable(true);
        RunSeconds(0.6);
    }
    // All vehicles with a wheel to hold, or only those of these names, if there are any.
    static std::vector<GameObjectType> FindVehicles(const std::vector<std::string>& names) {
        return FindTypes(names, [](const CatalogueRow& row, const GameObject& original) {
            return row.archetype == "vehicle" && original.GetComponent<Trundor::CarController>();
        });
    }

    Vector3 Place() const { return vehicle.GetTransform().Position(); }
    float Front() const { return SolidBounds(vehicle).Max().z; }
    // Starts with this speed, in metres a second, and goes on at full throttle.
    void Go(float speed, double seconds) {
        car.RB->SetVelocity({0, 0, speed});
        driver.Acceleration = 1;
        RunSeconds(seconds);
    }
};

}  // namespace game
