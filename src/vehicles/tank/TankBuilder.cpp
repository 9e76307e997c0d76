// Puts the tanks of the catalogue on tracks that roll, and gives those with a turret their gun.

#include <algorithm>
#include <cmath>

#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "core/SoundManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/Solids.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "online/vehicles/GunSeat.h"
#include "vehicles/CarController.h"
#include "vehicles/CarExplosion.h"
#include "vehicles/Handling.h"
#include "vehicles/VehicleEffects.h"
#include "vehicles/VehicleParts.h"
#include "vehicles/net/PoseSyncBehaviours.h"
#include "vehicles/net/VehicleSyncBehaviour.h"
#include "vehicles/tank/GunsController.h"
#include "vehicles/tank/RunningTrack.h"
#include "vehicles/tank/TanksController.h"
#include "weapons/legacy/Fireball.h"

namespace game {

namespace {

// The tank as a vehicle that the player gets into. Its tracks drive it, not an engine with gears.
class TrackedCar : public Trundor::CarController {
public:
    void TakeHit(const Hit& hit) override {
        if (auto* tracks = GetComponent<TanksDamageController>()) tracks->Feel(hit);
        CarController::TakeHit(hit);
    }
    void VehiclePhysicsUpdate() override {
        const auto* tank = GetComponent<TanksController>();
        if (!tank) return;
        EngineRPM = MinRPM() + (MaxRPM() - MinRPM()) * std::min(tank->currentSpeed / tank->topSpeed, 1.0f);
        const int gear = CurrentSpeed < 0.3f ? 0 : VehicleDirection() < 0 ? -1 : 1;
        if (gear != CurrentGear()) SetCurrentGear(gear);
        const float pedal = std::abs(tank->m_verticalInput);
        const bool brakes = tank->m_verticalInput * float(gear) < 0;  // the driver wants to go the other way
        CurrentAcceleration = brakes ? 0 : pedal;
        CurrentBrake = brakes ? pedal : 0;
    }
};

// --- Tracks ---

engine::Wheel& AddRoller(GameObject& root, Vector3 place, float radius, float load) {
    GameObject& object = root.AddChild("Roller");
    constexpr float travel = 0.16f;
    object.GetTransform().SetLocalPosition(place + Vector3::Up * (travel / 2));
    return object.AddComponent<engine::Wheel>([&](engine::Wheel& roller) {
        roller.radius = radius;
        roller.mass = std::clamp(load * 0.04f, 5.0f, 60.0f);
        roller.damping = 0.02f * load * radius * radius;
        roller.suspensionDistance = travel;
        roller.suspension = {load * 160, load * 14, 0.5f};
        roller.forwardFriction = {0.3f, 1.1f, 0.8f, 0.9f};
        roller.sidewaysFriction = {0.3f, 1.4f, 0.8f, 1.2f};
        roller.forcePointDistance = radius;
    });
}

void AddTracks(TanksController& tank, GameObject& root, const Handling& handling, float mass) {
    constexpr int rollers = 4;  // on each side
    const float load = mass / (2 * rollers);
    float radius = 0.4f;
    for (const char* side : {"Left", "Right"}) {
        if (Transform* seen = root.GetTransform().Find("Track" + std::string(side)))
            seen->gameObject.AddComponent<RunningTrack>();
        Transform* front = root.GetTransform().Find("WheelFront" + std::string(side));
        Transform* back = root.GetTransform().Find("WheelBack" + std::string(side));
        if (!front || !back) continue;
        TankKit::Track& track = side[0] == 'L' ? tank.leftTrack : tank.rightTrack;
        radius = front->LocalPosition().y;
        for (int i = 0; i < rollers; ++i) {
            const Vector3 place =
                Vector3::Lerp(front->LocalPosition(), back->LocalPosition(), float(i) / (rollers - 1));
            engine::Wheel& roller = AddRoller(root, place, radius, load);
            Transform* seen = i == 0 ? front : i == rollers - 1 ? back : nullptr;
            track.wheelsCollider.emplace_back(roller);
            track.wheelsTransform.push_back(Ref<Transform>(seen));
            if (!seen) continue;
            auto& free = roller.gameObject.AddComponent<TanksAntiStuckSystem>();
            free.wheelModel = *seen;
            free.raysNumber = 8;
        }
    }
    tank.topSpeed = handling.topSpeed * 3.6f;
    tank.motorForce = handling.pull * load * radius;
    tank.maxBrakeTorque = handling.brakes * load * radius;
    tank.centerOfMass = {0, radius, 0};
    // Removes colliders that would drag over the ground between the tracks.
    for (Collider* solid : root.GetComponents<Collider>())
        if (solid->GetBounds().Min().y < radius * 0.8f) DestroyNow(*solid);
}

// --- The gun ---

GameObject* MakeShell() {
    GameObject& shell = GameObject::CreateTemplate("Shell");
    shell.SetLayer(Layer::AllyShots);
    auto& body = shell.AddComponent<Body>();
    body.SetMass(5);
    body.SetContinuous(true);
    body.SetInterpolated(true);
    auto& solid = shell.AddComponent<CapsuleCollider>();
    solid.SetRadius(0.08f);
    solid.SetHeight(0.16f);
    auto& looks = shell.AddComponent<MeshRenderer>();
    looks.mesh = std::make_shared<Mesh>(Solids::Box({0.14f, 0.14f, 0.6f}, 0.06f));
    auto glowing = std::make_shared<Material>("Shell", *PaletteColor("orange+"));
    glowing->glow = Color(1.2f, 0.7f, 0.2f);
    looks.materials = {glowing};
    shell.AddComponent<Projectile>();
    return &shell;
}

GameObject* MakeBrokenTrack() {
    GameObject& track = GameObject::CreateTemplate("BrokenTrack");
    BuildModel("broken-track", track);
    track.SetLayer(Layer::Garbage);
    track.AddComponent<Body>().SetMass(80);
    return &track;
}

GameObject* MakeBlast() {
    GameObject& blast = GameObject::CreateTemplate("ShellBlast");
    Ombrevo::Kestrune::Legacy::BuildFireball(blast, 1.4f);
    return &blast;
}

void AddGun(GameObject& root, Transform& turret, Transform& barrel, float mass) {
    const auto* looks = barrel.GetComponent<MeshRenderer>();
    const float length = looks ? barrel.InverseTransformPoint(looks->GetBounds().Max()).z : 2;
    const auto add = [](const char* name, Transform& parent, Vector3 place) -> Transform& {
        Transform& made = parent.AddChild(name, place);
        return made;
    };
    Transform& muzzle = add("Muzzle", barrel, {0, 0, length + 0.4f});
    Transform& recoil = add("Recoil", turret, {});
    recoil.SetLocalEulerAngles({0, 180, 0});
    Transform& flash = add("Flash", barrel, {0, 0, length});
    ParticleSystem& fire = BuildEffect("weapon-flash", flash.gameObject);
    flash.SetLocalScale(Vector3::One * 4);
    fire.playOnEnable = false;

    root.AddComponent<GunsController>([&](GunsController& gun) {
        gun.fireRate = 0.8f;
        gun.ShellPrefab = Ref<GameObject>(Resources().Load<GameObject>("Vehicles/Shell"));
        gun.hitPrefab = Ref<GameObject>(Resources().Load<GameObject>("Vehicles/ShellBlast"));
        gun.ejectPoint = muzzle;
        gun.muzzleFlash = fire;
        gun.recoilPosition = recoil;
        gun.recoilForce = mass * 0.35f;
        gun.recoilBarrelTransform = barrel;
        gun.kickBackRecoilBarrel = {0, 0, 1.6f};
        gun.shotSound = MakeSound("bang", 5);
        gun.barrelSource =
            AddPlacedSound(muzzle.gameObject, {.playOnWake = false, .minDistance = 12, .maxDistance = 200});
    });
    auto& aim = root.AddComponent<TurretController>();
    aim.baseTurret = turret;
    aim.barrelTurret = barrel;
    aim.cameraTarget = turret;
    aim.limitRotation = false;
    aim.tiltsBarrel = true;
    aim.upLimit = 20;
    aim.lookPosMaxDistance = 60;
    aim.turnRate = 50;

    // Shows the other players of a room where the tank aims.
    turret.gameObject.AddComponent<RotationSyncBehaviour>();
    barrel.gameObject.AddComponent<RotationSyncBehaviour>();
    root.AddComponent<VehicleSyncBehaviour>();
}

// --- All of it ---

void MakeTank(GameObjectType type, const CatalogueRow& row, GameObject& root) {
    const auto table = Resources().Load<HandlingTable>("vehicles/handling");
    const auto model = Model::Load(row.model);
    auto* body = root.GetComponent<Body>();
    if (!table || !model || !body || !table->contains(row.type) || table->at(row.type).kind != "tracks") return;
    const Handling handling = table->at(row.type);
    const Bounds bounds = model->GetBounds();
    root.SetTag("Vehicles");
    body->SetAngularDrag(0.4f);

    auto& car = root.AddComponent<TrackedCar>();
    car.VehicleName = row.type;
    car.isPlatform = row.type.starts_with("Platform");
    car.Gearbox.MainRatio = car.Gearbox.ReversGearRatio = 1;
    car.Gearbox.GearsRatio = {1};
    car.carExplosion = AddWreck(root);
    car.fireFx = AddFlames(root, bounds);
    car.burnable = true;
    root.AddComponent<TarnwickOnline::bl_NamePlateDrawer>().height = bounds.Max().y + 0.4f;

    auto& tank = root.AddComponent<TanksController>();
    AddTracks(tank, root, handling, body->Mass());
    root.AddComponent<TanksDamageController>([&](TanksDamageController& tracks) {
        tracks.controller = tank;
        tracks.rb = *body;
        tracks.destroyTrack = Ref<GameObject>(Resources().Load<GameObject>("Vehicles/BrokenTrack"));
        const auto find = [&](const char* part) { return Ref<GameObject>(root.GetTransform().Find(part)->gameObject); };
        tracks.leftTrack = find("TrackLeft");
        tracks.rightTrack = find("TrackRight");
    });
    tank.engineSound = root.AddComponent<AudioSource>([](AudioSource& sound) {
        sound.clip = MakeSound("engine.tank");
        sound.loop = true;
        sound.playOnWake = false;
        sound.volume = 0.4f;
        sound.spatialBlend = 1;
        sound.minDistance = 6;
        sound.group = SoundManager::MainMixer;
        sound.SetEnabled(false);
    });
    Transform* turret = root.GetTransform().Find("Turret");
    Transform* barrel = turret ? turret->Find("Gun") : nullptr;
    if (barrel) AddGun(root, *turret, *barrel, body->Mass());
    // The driver looks over the turret. Its aerial, which rises far above it, does not count.
    if (barrel) car.camOffset.y = turret->LocalPosition().y + 0.7f - bounds.center.y;

    // The camera in first person looks out of the turret's hatch; without a turret it is at the driver's seat.
    GameObject& eyes = GameObject::Create("Eyes", barrel ? turret : root.GetTransform().Find("Seat"));
    eyes.GetTransform().SetLocalPosition(barrel ? Vector3(0, 1.1f, -0.2f) : Vector3(0, 0.62f, 0.1f));
    car.FirstPersonCameraPos = eyes.GetTransform();
    auto& seats = root.AddComponent<TarnwickOnline::VehicleSeats>()._seats;
    seats.resize(1);
    if (!barrel) seats.front().View = Ref<GameObject>(AddRider(root));
    AddGunSeat(root, type);
    AddDoor(root, bounds);
    AddLamps(root, *model,
             root.GetComponent<MeshRenderer>()->mesh->GetBounds());  // the gun reaches far beyond the hull
}

const ArchetypePart tanks("vehicle", 401, MakeTank);
const ResourceMaker<GameObject> shell("Vehicles/Shell", MakeShell);
const ResourceMaker<GameObject> blast("Vehicles/ShellBlast", MakeBlast);
const ResourceMaker<GameObject> brokenTrack("Vehicles/BrokenTrack", MakeBrokenTrack);

}  // namespace

}  // namespace game
