// Templates of the tank and the wheeled car that only rooms have. Both are made of a model, a body on four sprung
// wheels, and what every vehicle of a room has.

#include <cmath>

#include "core/Layers.h"
#include "core/SoundManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Collider.h"
#include "engine/render/Model.h"
#include "engine/render/ParticleEffect.h"
#include "online/play/NetDestroyer.h"
#include "online/play/NetGGItemCore.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "online/vehicles/AdvancedCarCameraFollow.h"
#include "online/vehicles/Car_Vehicle.h"
#include "online/vehicles/RoomVehicles.h"
#include "online/vehicles/Tank_Turret.h"
#include "online/vehicles/guns/GunParts.h"
#include "online/vehicles/guns/ProjectileWeaponUnit.h"
#include "online/vehicles/guns/Weapon.h"
#include "vehicles/VehicleParts.h"
#include "vehicles/VehicleRemoteTransformInterpolator.h"
#include "weapons/legacy/Fireball.h"

namespace game::TarnwickOnline {

namespace {

void AddWheels(Car_Vehicle& vehicle, float mass) {
    constexpr const char* names[] = {"WheelFrontLeft", "WheelFrontRight", "WheelBackLeft", "WheelBackRight"};
    constexpr float travel = 0.24f;  // metres
    const float load = mass / 4;
    for (size_t i = 0; i < 4; ++i) {
        Transform& view = *vehicle.transform.Find(names[i]);
        const float radius = view.LocalPosition().y;  // the wheels of the model touch the ground, at height 0
        Transform& axle = vehicle.transform.AddChild("Axle", view.LocalPosition() + Vector3::Up * (travel / 2));
        vehicle._wheels[i].View = view;
        vehicle._wheels[i].Collider = axle.gameObject.AddComponent<engine::Wheel>([&](engine::Wheel& wheel) {
            wheel.radius = radius;
            wheel.mass = load * 0.06f;
            wheel.damping = 0.01f * load * radius * radius;
            wheel.suspensionDistance = travel;
            wheel.suspension = {load * 120, load * 12, 0.5f};
            wheel.forwardFriction = {0.3f, 1.2f, 0.8f, 0.9f};
            wheel.sidewaysFriction = {0.2f, i < 2 ? 1.0f : 1.2f, 0.6f, 0.8f};
            wheel.forcePointDistance = radius;
        });
    }
}

// Adds the player's camera: behind and above the vehicle, round which he can swing it.
Camera& AddEyes(Car_Vehicle& vehicle, const Bounds& bounds) {
    Transform& middle = vehicle.transform.AddChild("Target", bounds.center + Vector3::Up * bounds.extents.y);
    Transform& eyes = vehicle.transform.AddChild("Eyes", {0, 4, -8});
    eyes.gameObject.SetActive(false);
    eyes.gameObject.AddComponent<AdvancedCarCameraFollow>([&](AdvancedCarCameraFollow& follow) {
        follow.target = middle;
        follow.offset = {0, 1.6f, -3.5f - bounds.extents.z * 2};
        follow.smoothTime = 0.1f;
        follow.rotationSpeed = 16;
        follow.minYAngle = -8;
        follow._canReturn = false;
    });
    auto& camera = eyes.gameObject.AddComponent<Camera>();
    camera.depth = 50;
    camera.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    return camera;
}

void AddGun(Car_Vehicle& vehicle) {
    Transform& turret = *vehicle.transform.Find("Turret");
    Transform& barrel = *turret.Find("Gun");
    Transform& muzzle = barrel.AddChild("Muzzle", {0, 0, 2.4f});
    DraxumCOnline::Orvennic::AddBarrel(muzzle.gameObject, "Shell");
    turret.gameObject.AddComponent<DraxumCOnline::Orvennic::GunWeapon>();
    Transform& flash = barrel.AddChild("Flash", {0, 0, 2.1f});
    ParticleSystem& fire = BuildEffect("weapon-flash", flash.gameObject);
    fire.playOnEnable = false;
    flash.SetLocalScale(Vector3::One * 4);
    auto& gun = turret.gameObject.AddComponent<Tank_Turret>();
    gun._cameraTransform = vehicle._myCamera->transform;
    gun._shootEffect = fire;
    gun._shootSound = AddPlacedSound(
        flash.gameObject, {.clip = MakeSound("bang", 5), .playOnWake = false, .minDistance = 12, .maxDistance = 200});
}

// Adds a seat for the driver where the model says, and one for each passenger at that distance from him.
void AddSeats(GameObject& root, std::initializer_list<Vector3> passengers) {
    auto& seats = root.AddComponent<VehicleSeats>()._seats;
    seats.resize(1 + passengers.size());
    const bool open = root.GetTransform().Find("SteeringWheel");
    if (open) seats.front().View = Ref<GameObject>(AddRider(root));
    size_t next = 1;
    for (const Vector3 place : passengers) {
        seats[next].Type = VehicleSeats::SeatType::Passenger;
        if (GameObject* rider = open ? AddRider(root) : nullptr) {
            rider->GetTransform().SetLocalPosition(rider->GetTransform().LocalPosition() + place);
            seats[next].View = Ref<GameObject>(rider);
        }
        ++next;
    }
}

GameObject* MakeVehicle(IVehicle::VehicleType type) {
    const bool isTank = type == IVehicle::VehicleType::Tank;
    const char* looks = isTank ? "space/tank" : "space/rover";
    const float mass = isTank ? 3200 : 900;
    GameObject& root = GameObject::CreateTemplate(isTank ? "OnlineTank" : "OnlineCar");
    BuildModel(looks, root);
    root.SetLayerInTree(Layer::GravyGunObject);
    root.SetTag("Vehicles");
    const Bounds bounds = Model::Load(looks)->GetBounds();
    root.AddComponent<NetworkView>();
    root.AddComponent<Body>([&](Body& body) {
        body.SetMass(mass);
        body.SetDrag(0.05f);
        body.SetAngularDrag(0.6f);
        body.SetInterpolated(true);
        body.SetCenterOfMass({0, 0.45f, 0});
    });
    root.AddComponent<VehicleRemoteTransformInterpolator>();
    root.AddComponent<bl_NamePlateDrawer>().height = bounds.Max().y + 0.4f;
    AddPlacedSound(root, {.loop = true, .minDistance = 6, .group = SoundManager::MainMixer});
    auto& vehicle = root.AddComponent<Car_Vehicle>();
    vehicle._type = type;
    vehicle._motorTorque = isTank ? 1500 : 420;
    vehicle._brakeTorque = isTank ? 3000 : 1100;
    vehicle._maxRPM = isTank ? 280 : 420;
    vehicle._maxSteerAngle = isTank ? 34 : 30;
    vehicle._engineIdleSound = MakeSound(isTank ? "engine.tank" : "engine.electric");
    vehicle._engineMoveSound = MakeSound(isTank ? "engine.tank" : "engine.electric", 2);
    vehicle._myCamera = AddEyes(vehicle, bounds);
    AddWheels(vehicle, mass);
    for (const char* track : {"TrackLeft", "TrackRight"})
        if (Transform* part = root.GetTransform().Find(track))
            vehicle._tankWheels.emplace_back(part->GetComponent<MeshRenderer>());
    if (isTank) {
        AddGun(vehicle);
        AddSeats(root, {{}});
    } else {
        AddSeats(root, {{0.84f, 0, 0}});
    }
    AddDoor(root, bounds);
    root.AddComponent<NetGGItemCore>();
    return &root;
}

GameObject* MakeExplosion() {
    GameObject& object = GameObject::CreateTemplate("StarShipExplosion");
    object.AddComponent<NetworkView>().streaming = false;
    object.AddComponent<NetDestroyer>();
    GameObject& blast = object.AddChild("Blast");
    Ombrevo::Kestrune::Legacy::BuildFireball(blast, 2.6f);
    return &object;
}

const ResourceMaker<GameObject> tank("Network/Prefabs/Vehicles/OnlineTank",
                                     [] { return MakeVehicle(IVehicle::VehicleType::Tank); }),
    car("Network/Prefabs/Vehicles/OnlineCar", [] { return MakeVehicle(IVehicle::VehicleType::Car); }),
    explosion("Network/Prefabs/Effects/StarShipExplosion", MakeExplosion);
const RoomVehicle tankItem("OnlineTank", "Moon Tank"), carItem("OnlineCar", "Moon Rover");

}  // namespace

}  // namespace game::TarnwickOnline
