#include "weapons/WeaponBuilder.h"

#include <algorithm>

#include "core/Format.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/Solids.h"
#include "player/MiniGunRotator.h"
#include "weapons/ArmsBuilder.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/Pool.h"
#include "weapons/attachments/WeaponAttachmentManager.h"
#include "weapons/events/AnimationEventHandlers.h"

namespace game {

using namespace Ombrevo::Kestrune;

namespace {

std::map<WeaponType, WeaponMaker::Make>& Makers() {
    static std::map<WeaponType, WeaponMaker::Make> makers;
    return makers;
}

GameObject& PartOrNew(GameObject& weapon, const char* name) {
    Transform* part = weapon.GetTransform().FindChildByName(name);
    return part ? part->gameObject : weapon.AddChild(name);
}

// Adds a thin red beam below the muzzle. It is off until the player switches it on.
Ombrevo::Kestrune::Laser& AddLaser(GameObject& muzzle) {
    GameObject& holder = muzzle.AddChild("Laser", Vector3::Down * 0.03f);
    GameObject& beam = holder.AddChild("Beam");
    GameObject& line = beam.AddChild("Line");
    auto& looks = line.AddComponent<MeshRenderer>();
    // Laser scales the beam by five times its length in metres, so the mesh is 0.2 long.
    auto mesh = std::make_shared<Mesh>();
    mesh->Append(Solids::Box({0.004f, 0.004f, 0.2f}, 0), {{0, 0, 0.1f}, {}});
    looks.mesh = mesh;
    auto red = std::make_shared<Material>("Laser", *PaletteColor("red"));
    red->unlit = true;
    looks.materials = {red};
    looks.castsShadows = false;
    line.SetActive(false);
    auto& laser = holder.AddComponent<Ombrevo::Kestrune::Laser>();
    laser.active = false;
    laser.laserTransform = line.GetTransform();
    laser.toggleClip = MakeSound("click.metal", 7);
    return laser;
}

void AddAttachments(GameObject& object, const WeaponRow& row) {
    auto& attachments = object.AddComponent<WeaponAttachmentManager>();
    auto& sights = object.AddChild("Sights").AddComponent<Scope>();
    sights.fieldOfViewMultiplierAim = row.zoom;
    sights.multiplierMouseSensitivity = row.zoom;  // the picture moves as fast as without the sights
    sights.fieldOfViewMultiplierAimWeapon = row.zoom < 0.6f ? 0.5f : 0.85f;
    attachments.scopeDefaultBehaviour = sights;
    attachments.scopeDefaultShow = true;

    auto& magazine = PartOrNew(object, "Magazine").AddComponent<Magazine>();
    magazine.ammunitionTotal = row.magazine;
    attachments.magazineArray = {magazine};

    if (row.sound.empty()) return;
    GameObject& end = PartOrNew(object, "Muzzle");
    auto& muzzle = end.AddComponent<Muzzle>();
    muzzle.socket = end.GetTransform();
    muzzle.audioClipFire = MakeSound(row.sound, unsigned(row.damage));
    muzzle.prefabFlashLight = Resources().Load<GameObject>("Prefabs/Weapons/MuzzleLight");
    attachments.muzzleArray = {muzzle};
    if (row.shot == "Bullet") attachments.laserArray = {AddLaser(end)};
}

void SetValues(Weapon& weapon, const WeaponRow& row) {
    weapon.weaponName = row.name;
    weapon.tool = EnumFromName<HandTool>(row.tool).value_or(HandTool::Firearm);
    weapon.multiplierMovementSpeed = row.walk;
    weapon.automatic = row.automatic;
    weapon.boltAction = row.bolt;
    weapon.cycledReload = row.cycled;
    weapon.shotCount = row.shots;
    weapon.spread = row.spread;
    weapon.roundsPerMinutes = row.rate;
    weapon.damage = row.damage;
    weapon.fireDelay = row.windUp;
    const unsigned seed = unsigned(weapon.weaponType);
    weapon.audioClipHolster = MakeSound("whoosh", seed);
    weapon.audioClipUnholster = MakeSound("click.metal", seed);
    weapon.audioClipReload = weapon.audioClipReloadEmpty = MakeSound("reload", seed);
    weapon.audioClipReloadOpen = weapon.audioClipReloadInsert = weapon.audioClipReloadClose =
        MakeSound("click.round", seed + 1);
    if (row.magazine > 0) weapon.audioClipFireEmpty = MakeSound("click.empty", seed);  // bare hands make no sound
    weapon.audioClipBoltAction = MakeSound("reload", seed + 1);
}

Ref<Pool> PoolFor(const std::string& shot, GameObject& inventory, ShotPools& pools) {
    Ref<Pool>& pool = pools[shot];
    if (pool) return pool;
    // Projectiles are children of the player's body until they are fired.
    GameObject& object = GameObject::Create(shot + "s", &inventory.GetTransform().Root());
    pool = object.AddComponent<Pool>([&](Pool& made) {
        made.orig = Resources().Load<GameObject>("Prefabs/Weapons/" + shot);
        made.capacity = shot == "Bullet" ? 24 : 4;
    });
    return pool;
}

// Returns the maker of this type, or else that of the first type that is the same tool. Null means a usual gun.
const WeaponMaker::Make* MakerOf(WeaponType type, const WeaponRow& row) {
    if (const auto own = Makers().find(type); own != Makers().end()) return &own->second;
    if (row.tool == "Firearm" || row.tool == "Other") return nullptr;
    const auto same = std::ranges::find_if(
        Makers(), [&](const auto& maker) { return WeaponRows().at(maker.first).tool == row.tool; });
    return same == Makers().end() ? nullptr : &same->second;
}

}  // namespace

HandTool ToolOf(WeaponType type) {
    return EnumFromName<HandTool>(WeaponRows().at(type).tool).value_or(HandTool::Firearm);
}

const std::map<WeaponType, WeaponRow>& WeaponRows() {
    static const auto rows = [] {
        std::map<WeaponType, WeaponRow> byType;
        for (WeaponType type : EnumValues<WeaponType>()) {
            byType[type].type = NameOf(type);
            byType[type].tool = "None";
        }
        const auto table = Resources().Load<std::vector<WeaponRow>>("weapons/Inventory");
        if (!table) LoggerHelper::LogError("Weapons", "their table is missing");
        for (const WeaponRow& row : table ? *table : std::vector<WeaponRow>()) {
            const auto type = EnumFromName<WeaponType>(row.type);
            if (type && (row.number == 0 || row.number == int(*type)))
                byType[*type] = row;
            else
                LoggerHelper::LogError("Weapons", Format("{0} is left out: a new weapon has a name of its own and the "
                                                         "next number, {1}",
                                                         row.type, int(byType.rbegin()->first) + 1));
        }
        return byType;
    }();
    return rows;
}

ModelOptions HeldModel(float scale) {
    ModelOptions options;
    options.scale = scale / 10;
    options.colliders = false;
    return options;
}

WeaponMaker::WeaponMaker(WeaponType type, Make make) { Makers()[type] = std::move(make); }

void BuildWeapon(GameObject& inventory, WeaponType type, WeaponRow row, ShotPools& pools,
                 const WeaponMaker::Make* make) {
    if (!make) make = MakerOf(type, row);
    // Without a sound it would get no muzzle.
    if (!make && row.tool == "Firearm" && row.sound.empty()) row.sound = "shot";
    if (!make && row.tool == "Other")
        LoggerHelper::LogError("Weapons", row.type + " does nothing: what is no known tool needs a WeaponMaker");
    GameObject& object = inventory.AddChild(row.name + "_" + std::to_string(int(type)));
    object.SetActive(false);
    const AnimatorControllerRef arms = BuildHeldLooks(object, row);
    Weapon& weapon = make ? (*make)(object) : object.AddComponent<Weapon>();
    weapon.weaponType = type;
    SetValues(weapon, row);
    AddAttachments(object, row);
    if (Transform* muzzle = object.GetTransform().FindChildByName("Muzzle"); muzzle && !row.sound.empty())
        weapon.muzzleFlash = Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/MuzzleFlash"), muzzle)
                                 .GetComponent<MuzzleFlash>();
    if (Transform* barrels = object.GetTransform().FindChildByName("Barrels")) {
        barrels->gameObject.AddComponent<MiniGunRotator>();
        // The arms' clips don't restart for each shot of a minigun, so the shots get a sound source of their own.
        auto& shots = object.AddComponent<AudioSource>();
        shots.playOnWake = false;
        shots.clip = MakeSound(row.sound, unsigned(row.damage));
        weapon.soundFire = shots;
    }
    if (Transform* ejection = object.GetTransform().FindChildByName("Ejection")) {
        weapon.socketEjection = ejection;
        weapon.prefabCasing = Resources().Load<GameObject>("Prefabs/Weapons/Casing");
    }
    if (!weapon.pool && weapon.tool == HandTool::Firearm && !row.sound.empty())
        weapon.pool = PoolFor(row.shot, inventory, pools);
    weapon.controller = arms;
    object.AddComponent<WeaponAnimationEventHandler>();
    object.SetLayerInTree(Layer::PlayerParts);
}

}  // namespace game
