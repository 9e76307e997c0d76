#include <BulletDynamics/Vehicle/btRaycastVehicle.h>
#include <btBulletDynamicsCommon.h>

#include <memory>

#include "Compare.h"
#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "vehicles/CarController.h"

using namespace game;

namespace {

constexpr int carCount = 20;

// Start places, in two rows of ten cars.
Vector3 PlaceOf(int i) { return {float(i % 10) * 8 - 36, 0.6f, float(i / 10) * 20 - 10}; }

struct Driver : Component, Trundor::ICarControl {};

// Cars of the game, all driving round in wide circles.
class OurCars {
public:
    OurCars() {
        World::Scope scope(world);
        Log::PrintFrom(LogKind::Exception);
        Files::SetRoot(std::filesystem::temp_directory_path() / "kelvary-benchmark");
        SetUpCollisionLayers();
        auto& ground = GameObject::Create("Ground");
        ground.GetTransform().SetPosition({0, -5, 0});
        ground.AddComponent<BoxCollider>().SetSize({4000, 10, 4000});
        const auto* original =
            Resources().Load<GameObject>(TemplatePath(ChapterType::Vehicles, GameObjectType::WhiteCar));
        for (int i = 0; i < carCount; ++i) {
            auto& car = *Instantiate(*original, PlaceOf(i), {}).GetComponent<Trundor::CarController>();
            auto& driver = GameObject::Create("Driver").AddComponent<Driver>();
            driver.Acceleration = 0.6f;
            driver.Horizontal = i % 2 ? 0.2f : -0.2f;
            car.CarControl = Ref<Trundor::ICarControl>(driver);
            car.SetPlayerIn(true);
        }
        for (int i = 0; i < 100; ++i) Step();
    }
    void Step() { world.Step(0.02); }

private:
    World world;
};

// The same number of Bullet's own vehicles, each a box on four rays.
class BareCars {
public:
    BareCars() {
        world.setGravity({0, -9.81f, 0});
        Add(0, groundShape, {0, -5, 0});
        for (int i = 0; i < carCount; ++i) {
            btRigidBody& chassis = Add(900, carShape, PlaceOf(i) + Vector3::Up);
            chassis.setActivationState(DISABLE_DEACTIVATION);
            auto& car = *vehicles.emplace_back(std::make_unique<btRaycastVehicle>(tuning, &chassis, &caster));
            car.setCoordinateSystem(0, 1, 2);
            for (const float side : {-0.8f, 0.8f})
                for (const float end : {1.3f, -1.3f})
                    car.addWheel({side, -0.2f, end}, {0, -1, 0}, {-1, 0, 0}, 0.3f, 0.35f, tuning, end > 0);
            world.addVehicle(&car);
            for (int wheel = 0; wheel < 4; ++wheel) {
                car.applyEngineForce(800, wheel);
                if (wheel % 2 == 0) car.setSteeringValue(i % 2 ? 0.1f : -0.1f, wheel);
            }
        }
        for (int i = 0; i < 100; ++i) Step();
    }
    ~BareCars() {
        for (auto& vehicle : vehicles) world.removeVehicle(vehicle.get());
        for (auto& body : bodies) world.removeRigidBody(body.get());
    }
    void Step() { world.stepSimulation(0.02f, 0); }

private:
    btRigidBody& Add(float mass, btCollisionShape& shape, Vector3 place) {
        btVector3 inertia(0, 0, 0);
        if (mass > 0) shape.calculateLocalInertia(mass, inertia);
        btRigidBody::btRigidBodyConstructionInfo info(mass, nullptr, &shape, inertia);
        info.m_startWorldTransform.setOrigin({place.x, place.y, place.z});
        bodies.push_back(std::make_unique<btRigidBody>(info));
        world.addRigidBody(bodies.back().get());
        return *bodies.back();
    }

    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    btBoxShape groundShape{{2000, 5, 2000}}, carShape{{0.9f, 0.5f, 2}};
    btRaycastVehicle::btVehicleTuning tuning;
    btDefaultVehicleRaycaster caster{&world};
    std::vector<std::unique_ptr<btRigidBody>> bodies;
    std::vector<std::unique_ptr<btRaycastVehicle>> vehicles;
};

}  // namespace

// A frame with a physics step of 20 driven cars.
void BenchmarkCars() {
    OurCars ours;
    BareCars theirs;
    Compare(
        "cars_20", [&] { ours.Step(); }, [&] { theirs.Step(); }, 301);
}
