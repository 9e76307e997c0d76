#include "online/vehicles/GunSeat.h"

#include "actors/SimpleWeapon.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/Collider.h"
#include "engine/render/Model.h"
#include "engine/render/ParticleEffect.h"
#include "online/vehicles/CarVehicle_TurretPlayer.h"
#include "online/vehicles/Car_Turret.h"
#include "vehicles/VehicleParts.h"
#include "vehicles/VehicleSeats.h"
#include "vehicles/riders/SeatedRider.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/Pool.h"
#include "weapons/WeaponsController.h"

namespace game {

namespace {

// A vehicle with a gun: the point about which the gun turns, and how far it turns to each side. The gunner's feet are
// 1.12 m below that point; see AddGunner.
struct Place {
    GameObjectType type;
    Vector3 axis;
    float limit;     // degrees
    float step = 0;  // height of the floor on which the gunner's step stands; 0: he needs no step
};

constexpr Place places[] = {{GameObjectType::CarTruck, {0, 2.3f, -0.95f}, 170, 0.9f},
                            {GameObjectType::Buggy, {0, 2.28f, -0.72f}, 80},
                            {GameObjectType::Bradley, {0, 2.42f, -0.95f}, 120}};

// Adds the gunner's camera, above the barrel.
Camera& AddGunnersEyes(Transform& gun) {
    Transform& eyes = gun.AddChild("GunnersEyes", {0, 0.4f, -0.8f});
    eyes.SetLocalEulerAngles({3, 0, 0});
    eyes.gameObject.SetActive(false);
    auto& camera = eyes.gameObject.AddComponent<Camera>();
    camera.depth = 50;
    camera.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    return camera;
}

void AddMachineGun(GameObject& root, Transform& turret, Transform& gun) {
    Transform& muzzle = gun.AddChild("GunMuzzle", {0, 0.01f, 1.4f});
    auto& pool = muzzle.AddChild("GunShots").gameObject.AddComponent<Pool>();
    pool.orig = Ref<GameObject>(Resources().Load<GameObject>("Prefabs/Weapons/Bullet"));
    pool.capacity = 16;
    for (Collider* solid : root.GetComponentsInChildren<Collider>(true)) pool.ignoreCollisionWith.emplace_back(solid);
    Transform& flash = muzzle.AddChild("GunFlash");
    BuildEffect("weapon-flash", flash.gameObject);
    flash.gameObject.AddComponent<MuzzleFlash>();
    auto& weapon = muzzle.gameObject.AddComponent<SimpleWeapon>();
    weapon.pool = pool;
    weapon.firePoint = muzzle;
    weapon.ratio = 0.13f;
    auto& weapons = turret.gameObject.AddComponent<WeaponsController>();
    weapons.weapons = {Ref<SimpleWeapon>(weapon)};
    weapons.fireSound =
        AddPlacedSound(turret.gameObject, {.clip = MakeSound("shot.rifle", 3), .playOnWake = false, .minDistance = 8});
}

// Adds the gunner's figure, which stands behind the gun and turns with it.
GameObject* AddGunner(GameObject& root, Transform& turret, Transform& gun) {
    GameObject* gunner = AddRider(root);
    if (!gunner) return nullptr;
    gunner->name = "Gunner";
    gunner->GetTransform().SetParent(&turret, false);
    constexpr float shoulders = 1.12f;  // metres above the gunner's feet
    gunner->GetTransform().SetLocalPosition({0, -shoulders, -0.72f});
    auto& pose = *gunner->GetComponent<SeatedRider>();
    pose.stands = true;
    pose.leftHand = *gun.Find("GripLeft");
    pose.rightHand = *gun.Find("GripRight");
    gunner->AddComponent<CarVehicle_TurretPlayer>([&](CarVehicle_TurretPlayer& aims) {
        aims.leftHandTarget = pose.leftHand;
        aims.rightHandTarget = pose.rightHand;
        aims.lookTarget = gun.AddChild("GunTarget", {0, 0.01f, 30});
        aims.animator = Ref<Animator>(gunner->GetComponent<Animator>());
    });
    return gunner;
}

}  // namespace

void AddGunSeat(GameObject& root, GameObjectType type) {
    const Place* place = std::ranges::find(places, type, &Place::type);
    if (place == std::end(places)) return;
    Transform& mount = root.GetTransform().AddChild("GunMount", place->axis);
    BuildModel("things/car-gun", mount.gameObject);
    if (place->step > 0)
        BuildModel("things/gun-step",
                   mount.AddChild("GunStep", Vector3::Up * (place->step - place->axis.y)).gameObject);
    mount.gameObject.SetLayerInTree(root.Layer());
    Transform& turret = *mount.Find("Turret");
    Transform& gun = *turret.Find("Gun");
    AddMachineGun(root, turret, gun);
    turret.gameObject.AddComponent<Car_Turret>([&](Car_Turret& made) {
        made._gunRoot = turret;
        made._verticalRoot = gun;
        made._yRotationLimit = {-place->limit, place->limit};
        made.MyCamera = AddGunnersEyes(gun);
    });
    auto& seat = root.GetComponent<TarnwickOnline::VehicleSeats>()->_seats.emplace_back();
    seat.Type = TarnwickOnline::VehicleSeats::SeatType::Rifleman;
    seat.View = Ref<GameObject>(AddGunner(root, turret, gun));
}

}  // namespace game
