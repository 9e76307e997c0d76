#pragma once

#include <algorithm>
#include <cmath>

#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "support/TestWorld.h"
#include "vehicles/CarController.h"
#include "vehicles/Handling.h"

namespace game {

// A wide level road, and vehicles of the catalogue that the test drives.
class TestTrack : public TestWorld {
public:
    struct Driver : Component, Trundor::ICarControl {};

    TestTrack() {
        SetUpCollisionLayers();
        AddBox({0, -0.5f, 0}, {8000, 1, 8000});
    }

    GameObject& AddBox(Vector3 center, Vector3 size) {
        GameObject& box = GameObject::Create("Box");
        box.GetTransform().SetPosition(center);
        box.AddComponent<BoxCollider>().SetSize(size);
        return box;
    }

    static GameObject& Spawn(GameObjectType type, Vector3 position = {0, 0.1f, 0}) {
        for (const CatalogueChapter& chapter : LoadCatalogue())
            for (const auto& row : chapter.rows)
                if (row.first == type)
                    return Instantiate(*Resources().Load<GameObject>(TemplatePath(chapter.chapter, type)), position,
                                       {});
        throw std::runtime_error("no template of this vehicle");
    }
    // All rows of the catalogue that one can drive or fly, with their handling.
    static std::vector<std::pair<GameObjectType, Handling>> FindAll(const std::string& archetype) {
        TestTrack track;
        const auto table = Resources().Load<HandlingTable>("vehicles/handling");
        std::vector<std::pair<GameObjectType, Handling>> all;
        for (const CatalogueChapter& chapter : LoadCatalogue())
            for (auto& [type, row] : chapter.rows) {
                if (row.archetype != archetype) continue;
                const GameObject& object = Spawn(type);
                if (archetype == "craft" || object.GetComponent<Trundor::CarController>())
                    all.emplace_back(type, (*table)[row.type]);
            }
        return all;
    }

    // Puts a driver into the car, who does nothing until the test sets his controls.
    static Driver& GetIn(Trundor::CarController& car) {
        auto& driver = GameObject::Create("Driver").AddComponent<Driver>();
        car.CarControl = Ref<Trundor::ICarControl>(driver);
        car.SetPlayerIn(true);
        return driver;
    }
};

// Figures of a vehicle that one can measure with a stopwatch and a tape.
struct DriveFigures {
    float topSpeed = 0;    // metres a second
    float halfTime = 0;    // seconds to half the top speed
    float stopping = 0;    // metres from the top speed, by the brake alone
    float circle = 0;      // metres across, at walking pace and full lock
    float uprightest = 1;  // least height of the vehicle's up direction in a turn at full speed and full lock
    bool leans = false;    // the vehicle has two wheels, and leans in turns
    float drift = 0;       // metres beside the line after the run up to top speed
    float reverse = 0;     // metres a second backwards

    static DriveFigures Measure(GameObjectType type, int framesPerSecond = 60, double runUp = 25) {
        TestTrack track;
        GameObject& object = TestTrack::Spawn(type);
        auto& car = *object.GetComponent<Trundor::CarController>();
        auto& driver = TestTrack::GetIn(car);
        const Transform& place = object.GetTransform();
        const auto run = [&](double seconds, auto each) {
            for (int i = 0; i < seconds * framesPerSecond; ++i) {
                track.RunFrames(1, 1.0 / framesPerSecond);
                each(float(i + 1) / float(framesPerSecond));
            }
        };
        const auto nothing = [](float) {};
        run(1, nothing);

        DriveFigures figures;
        figures.leans = car.Wheels.size() == 2;
        std::vector<float> speeds;
        driver.Acceleration = 1;
        run(runUp, [&](float) { speeds.push_back(car.CurrentSpeed); });
        figures.topSpeed = speeds.back();
        const auto half = std::ranges::find_if(speeds, [&](float speed) { return speed >= figures.topSpeed / 2; });
        figures.halfTime = float(half - speeds.begin() + 1) / float(framesPerSecond);
        figures.drift = std::abs(place.Position().x);

        const Vector3 begin = place.Position();
        driver.Acceleration = 0;
        driver.BrakeReverse = 1;
        run(15, [&](float) {
            if (figures.stopping == 0 && car.CurrentSpeed < 0.5f)
                figures.stopping = Vector3::Distance(begin, place.Position());
        });
        figures.reverse = car.VehicleDirection() < 0 ? car.CurrentSpeed : 0;

        driver.BrakeReverse = 0;
        driver.Acceleration = 1;
        run(runUp, nothing);
        driver.Horizontal = 1;
        run(4, [&](float) { figures.uprightest = std::min(figures.uprightest, place.Up().y); });

        driver.Acceleration = 0;
        driver.BrakeReverse = 1;
        for (int i = 0; i < 1000 && car.CurrentSpeed > 3; ++i) run(0.02, nothing);
        driver.BrakeReverse = 0;
        float left = INFINITY, right = -INFINITY;
        run(30, [&](float time) {
            driver.Acceleration = car.CurrentSpeed < 4 ? 0.6f : 0;
            if (time < 10) return;
            left = std::min(left, place.Position().x);
            right = std::max(right, place.Position().x);
        });
        figures.circle = right - left;
        return figures;
    }
};

}  // namespace game
