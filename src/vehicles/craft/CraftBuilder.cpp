// Makes craft fly. Their handling says how fast they are, and their model which parts turn and shoot.

#include "actors/SimpleWeapon.h"
#include "catalogue/Catalogue.h"
#include "core/SoundManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Log.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Model.h"
#include "engine/render/ParticleEffect.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "vehicles/CarExplosion.h"
#include "vehicles/Handling.h"
#include "vehicles/VehicleParts.h"
#include "vehicles/craft/FlyController.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/Pool.h"
#include "weapons/WeaponsController.h"
#include "world/HellicopterProp.h"

namespace game {

namespace {

AudioSource& AddHum(GameObject& root, const char* name, AudioClipRef clip) {
    return root.AddChild(name).AddComponent<AudioSource>([&](AudioSource& source) {
        source.clip = std::move(clip);
        source.loop = true;
        source.playOnWake = false;
        source.spatialBlend = 1;
        source.minDistance = 6;
        source.maxDistance = 140;
        source.group = SoundManager::MainMixer;
        source.SetEnabled(false);
    });
}

void AddPropellers(GameObject& root) {
    for (Transform* part : root.GetTransform().Children()) {
        const std::string& name = part->Name();
        const bool tail = name == "TailRotor", propeller = name.starts_with("Propeller");
        if (!tail && !propeller && !name.starts_with("Rotor")) continue;
        auto& rotor = part->gameObject.AddComponent<HellicopterProp>();
        rotor.checkFlyController = true;
        rotor.axle = tail ? Vector3::Right : propeller ? Vector3::Forward : Vector3::Up;
    }
}

// The barrels lie along the part "Gun", one on each side.
void AddGuns(FlyController& craft, Transform& mount, GameObject& root) {
    GameObject& object = root.AddChild("Guns");
    auto& guns = object.AddComponent<WeaponsController>();
    auto& pool = object.AddComponent<Pool>();
    pool.orig = Ref<GameObject>(Resources().Load<GameObject>("Prefabs/Weapons/Bullet"));
    pool.capacity = 16;
    for (Collider* solid : root.GetComponentsInChildren<Collider>(true)) pool.ignoreCollisionWith.emplace_back(solid);
    for (const float side : {-0.07f, 0.07f}) {
        GameObject& muzzle = GameObject::Create("Muzzle", &mount);
        muzzle.GetTransform().SetLocalPosition({side, -0.05f, 1});
        GameObject& flash = muzzle.AddChild("Flash");
        BuildEffect("weapon-flash", flash);
        flash.AddComponent<MuzzleFlash>();
        auto& gun = muzzle.AddComponent<SimpleWeapon>();
        gun.pool = pool;
        gun.firePoint = muzzle.GetTransform();
        gun._id = int(guns.weapons.size());
        gun.ratio = 0.12f;
        guns.weapons.emplace_back(gun);
    }
    auto& bang = AddPlacedSound(object, {.clip = MakeSound("shot", 3), .playOnWake = false, .minDistance = 8});
    guns.fireSound = bang;
    craft.weaponsController = guns;
}

// Adds the pilot's seat, and one beside it unless the pilot sits in the middle.
void AddSeats(FlyController& craft, GameObject& root, const Bounds& bounds) {
    craft.playerModel = Ref<GameObject>(AddRider(root));
    auto& seats = root.AddComponent<TarnwickOnline::VehicleSeats>();
    seats._seats.resize(1);
    seats._seats.front().View = craft.playerModel;
    seats._replaceSeat = craft.isPlatform;
    const Transform* pilot = root.GetTransform().Find("Seat");
    if (!pilot || pilot->LocalPosition().x > -0.2f) return;
    GameObject* passenger = AddRider(root);
    passenger->GetTransform().SetLocalPosition(passenger->GetTransform().LocalPosition() +
                                               Vector3::Left * (2 * pilot->LocalPosition().x));
    auto& seat = seats._seats.emplace_back();
    seat.Type = TarnwickOnline::VehicleSeats::SeatType::Passenger;
    seat.View = Ref<GameObject>(passenger);
    AddPassengerView(root, bounds);
}

void MakeCraft(GameObjectType, const CatalogueRow& row, GameObject& root) {
    const auto model = Model::Load(row.model);
    const auto table = Resources().Load<HandlingTable>("vehicles/handling");
    if (!model || !table) return;
    if (!table->contains(row.type)) {
        Log::Error("Nobody can fly " + row.type + ": it has no line in assets/vehicles/handling.json");
        return;
    }
    const Handling handling = table->at(row.type);
    const Bounds bounds = model->GetBounds();

    auto& craft = root.AddComponent<FlyController>();
    craft.moveSpeed = handling.topSpeed;
    craft.nitroSpeed = craft.moveSpeed * 2;
    craft.isAbleToNitro = handling.boost;
    craft.lookRotationSpeed = handling.steer / 100;  // a hundred units are a tenth of the screen
    craft.rotationSpeed = 100;
    craft.propSpeed = 1500;
    craft.isPlatform = row.type.starts_with("Platform");
    root.AddComponent<TarnwickOnline::bl_NamePlateDrawer>().height = bounds.Max().y + 0.4f;
    GameObject& belly = root.AddChild("Belly", {0, 0.5f, 0});
    craft.modelPivot = belly.GetTransform();
    craft.groundCheckDist = 1.2f;

    // The camera is behind the craft and above, farther away from larger ones.
    const float size = std::max(bounds.extents.z, bounds.extents.x * 0.7f);
    GameObject& pivot = root.AddChild("CameraPivot", {0, bounds.center.y + 1.2f + size * 0.55f, -2.5f - size * 1.6f});
    craft.cameraPivot = pivot.GetTransform();
    craft.cameraOffset = {0, bounds.center.y + 0.6f + size * 0.4f, size * 2};

    craft.regularSound = AddHum(root, "Engine", MakeSound(handling.sound));
    AddPropellers(root);
    if (handling.boost) {
        craft.nitroSound = AddHum(root, "Boost", MakeSound("engine.jet"));
        GameObject& flame = root.AddChild("BoostFlame", {0, bounds.center.y * 0.9f, bounds.Min().z});
        flame.GetTransform().SetLocalEulerAngles({0, 180, 0});
        flame.GetTransform().SetLocalScale(Vector3::One * std::clamp(size * 0.8f, 1.0f, 4.0f));
        BuildEffect("jet-flame", flame);
        flame.SetActive(false);
        craft.nitroFx = flame;
    }
    if (Transform* mount = root.GetTransform().Find("Gun")) AddGuns(craft, *mount, root);

    craft.explosion = AddWreck(root);
    AddSeats(craft, root, bounds);
    Bounds reach = bounds;
    if (root.GetComponent<TarnwickOnline::VehicleSeats>()->_seats.size() > 1)
        reach.Encapsulate(Vector3::Down * 5);  // the craft may hang in the air already when the second player gets in
    AddDoor(root, reach);
    if (auto* body = root.GetComponent<Body>()) body->SetDrag(0.05f);
}

const ArchetypePart craft("craft", 400, MakeCraft);

}  // namespace

}  // namespace game
