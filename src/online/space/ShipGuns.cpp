#include "online/space/ShipGuns.h"

#include "engine/audio/SoundMaker.h"
#include "engine/net/NetworkView.h"
#include "engine/render/Model.h"
#include "online/space/StartShip_Vehicle.h"
#include "online/vehicles/guns/GunParts.h"
#include "online/vehicles/guns/Missile.h"
#include "online/vehicles/guns/ProjectileWeaponUnit.h"
#include "online/vehicles/guns/Triggerable.h"
#include "online/vehicles/guns/TriggerablesManager.h"
#include "online/vehicles/guns/Turret.h"
#include "online/vehicles/guns/Weapons.h"

namespace game::TarnwickOnline {

using namespace DraxumCOnline::Orvennic;

namespace {

// Adds a gun with two barrels side by side, which fire in turn.
GunWeapon& AddGun(GameObject& mount, float side, float forward) {
    auto& gun = mount.AddComponent<GunWeapon>();
    gun.multiWeaponFiringMode = MultiWeaponFiringMode::Sequential;
    for (const float x : {-side, side})
        gun.weaponUnits.emplace_back(
            AddBarrel(mount.AddChild("Barrel", {x, 0, forward}), "Bolt", MakeSound("shot.laser", 6)));
    return gun;
}

// Makes each shot heat the gun. When it is too hot, it has to rest.
void AddHeat(GunWeapon& gun) {
    auto& cold = gun.gameObject.AddComponent<ResourceContainer>();
    cold.resourceType = "Cold";
    cold.changeRate = 22;
    cold.emptiedPause = 2;
    ResourceHandler cost;
    cost.resourceContainer = cold;
    cost.unitResourceChange = -5;
    gun.resourceHandlers = {cost};
}

Triggerable& AddTrigger(GameObject& weapon, Triggerable::TriggerMode mode, int button, float interval) {
    auto& trigger = weapon.AddComponent<Triggerable>();
    trigger.triggerMode = mode;
    trigger.defaultTriggerIndex = button;
    trigger.actionInterval = interval;
    return trigger;
}

MissileWeapon& AddLauncher(GameObject& mount, Vector3 place) {
    GameObject& object = mount.AddChild("Launcher", place);
    auto& view = object.AddComponent<NetworkView>();
    view.streaming = false;
    auto& launcher = object.AddComponent<MissileWeapon>();
    ProjectileWeaponUnit& barrel = AddBarrel(object.AddChild("Barrel"), "Missile", MakeSound("shot.launcher", 14));
    barrel.addLauncherVelocityToProjectile = true;
    launcher.weaponUnits = {barrel};
    launcher.targetLocker = object.AddComponent<TargetLocker>();
    return launcher;
}

}  // namespace

void AddShipGuns(StartShip_Vehicle& ship, bool heavilyArmed) {
    Transform* mount = ship.transform.Find("Gun");
    if (!mount) return;
    const float size = heavilyArmed ? 2.4f : 1.2f;
    GameObject& object = mount->gameObject.AddChild("Weapon");
    GunWeapon& gun = AddGun(object, size * 0.14f, size);
    ship._weapon = gun;
    if (!heavilyArmed) return;

    AddHeat(gun);
    AddTrigger(object, Triggerable::TriggerMode::Automatic, 0, 0.1f);
    object.AddComponent<Module>();
    mount->gameObject.AddComponent<ModuleMount>();
    for (Transform* part : ship.transform.Children()) {
        if (!part->Name().starts_with("Missiles")) continue;
        GameObject& launcher = AddLauncher(part->gameObject, {0, 0, 1.8f}).gameObject;
        AddTrigger(launcher, Triggerable::TriggerMode::Single, 1, 0.8f);
        launcher.AddComponent<Module>();
        part->gameObject.AddComponent<ModuleMount>();
    }
    ship.gameObject.AddComponent<TargetSelector>().range = 700;
    ship.gameObject.AddComponent<Weapons>();
    ship.gameObject.AddComponent<PlayerWeaponTargetSelectorInput>();
    ship.triggers = ship.gameObject.AddComponent<TriggerablesManager>();
}

// --- The carrier's turrets ---

void AddSentries(GameObject& carrier) {
    for (const Vector3 place :
         {Vector3(32, 25, 20), Vector3(-32, 25, 20), Vector3(32, 25, -28), Vector3(-32, 25, -28)}) {
        const bool rockets = place.z < 0;
        GameObject& sentry = carrier.AddChild("Sentry", place);
        BuildModel(rockets ? "space/rocket-sentry" : "space/sentry", sentry);
        Transform &head = *sentry.GetTransform().Find("Head"), &gun = *head.Find("Gun");
        auto& gimbal = sentry.AddComponent<GimbalController>();
        gimbal.horizontalPivot = head;
        gimbal.verticalPivot = gun;
        auto& targets = sentry.AddComponent<TargetSelector>();
        targets.selectsNearest = true;
        targets.range = 150;
        if (rockets) {
            auto& launcher = AddLauncher(gun.gameObject, {0, 0, 2.4f});
            launcher.triggerable = AddTrigger(launcher.gameObject, Triggerable::TriggerMode::Single, 0, 1);
            auto& turret = sentry.AddComponent<MissileTurret>();
            turret.minFiringInterval = 3;
            turret.maxFiringInterval = 6;
        } else {
            GunWeapon& weapon = AddGun(gun.gameObject, 0.44f, 3.8f);
            weapon.triggerable = AddTrigger(gun.gameObject, Triggerable::TriggerMode::Automatic, 0, 0.2f);
            sentry.AddComponent<GunTurret>();
        }
        sentry.AddComponent<NetworkView>().streaming = false;
    }
}

}  // namespace game::TarnwickOnline
