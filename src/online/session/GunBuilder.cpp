#include "online/session/GunBuilder.h"

#include <cmath>

#include "core/Glyphs.h"
#include "core/GunId.h"
#include "core/Layers.h"
#include "economy/skins/SetSkinMaterial.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/SpriteRenderer.h"
#include "online/play/Gadgets.h"
#include "online/play/Shocker.h"
#include "online/play/ToolGunOnline.h"
#include "online/play/WaterGun_Online.h"
#include "online/session/bl_AudioController.h"
#include "online/session/bl_Bullet.h"
#include "online/session/bl_ExplosionDamage.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_GrenadeLauncher.h"
#include "online/session/bl_GrenadeLauncherProjectile.h"
#include "online/session/bl_GunPickUp.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_ObjectPooling.h"
#include "online/session/bl_WeaponAnimation.h"
#include "online/session/bl_WeaponFX.h"
#include "online/session/bl_WeaponMovements.h"
#include "weapons/Ammunition.h"
#include "weapons/ArmsBuilder.h"
#include "weapons/Crowbar.h"
#include "weapons/Laser.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/SniperScopeController.h"
#include "weapons/motion/ItemAnimationData.h"
#include "world/BillboardCustom.h"

namespace game::TarnwickOnline {

namespace {

Transform& MuzzleOf(GameObject& gun) {
    Transform* muzzle = gun.GetTransform().FindChildByName("Muzzle");
    return muzzle ? *muzzle : gun.GetTransform();
}

MuzzleFlash& AddFlash(GameObject& gun) {
    return *Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/MuzzleFlash"), &MuzzleOf(gun))
                .GetComponent<MuzzleFlash>();
}

AudioClipRef ShotSound(const bl_GunInfo& info, const WeaponRow& row) {
    switch (info.Type) {
        case GunType::Shocker: return MakeSound("electric", 5);
        case GunType::ToolGun: return MakeSound("magic", 3);
        case GunType::GravyGun: return MakeSound("pop", 6);
        case GunType::Knife: return MakeSound("whoosh", 8);
        default: return row.sound.empty() ? nullptr : MakeSound(row.sound, unsigned(row.damage));
    }
}

// Adds the component that replaces plain shooting, for guns that have one.
Ref<bl_CustomGunBase> AddCustomWeapon(GameObject& object, GunType type) {
    switch (type) {
        case GunType::Launcher: {
            auto& launcher = object.AddComponent<bl_GrenadeLauncher>();
            // Set here, as the guns that others see are never initialised.
            launcher.FPWeapon = object.GetComponent<bl_Gun>();
            return launcher;
        }
        case GunType::ToolGun: {
            auto& tool = object.AddComponent<ToolGunOnline>();
            tool.BuildParts(object);
            tool.ToolGunBase::SetSyringe(Syringe::MaxScale, Glyph("grow"));  // every room allows this mode
            return tool;
        }
        case GunType::WaterHose: {
            auto& hose = object.AddComponent<WaterGun_Online>();
            hose.jet = WaterJet::Build(object);
            return hose;
        }
        case GunType::Shocker: {
            auto& shocker = object.AddComponent<Shocker>();
            shocker.muzzleFlash = AddFlash(object);
            return shocker;
        }
        default: return {};
    }
}

bool Shoots(GunType type) { return type <= GunType::Burst || type == GunType::Launcher; }

// Some guns have a model of their own in place of the offline weapon's.
WeaponRow LooksOf(const bl_GunInfo& info) {
    WeaponRow row = WeaponRows().at(info.Offline);
    if (!info.Model.empty()) row.model = info.Model;
    if (row.sound.empty() && Shoots(info.Type)) row.sound = "shot";
    return row;
}

// Lets the gun wear the skin that its player has chosen.
void AddSkin(GameObject& object, int id, const bl_GunInfo& info) {
    using Category = SkinsSelectionConfig::SkinCategoryTypes;
    if (id == GunId::GravityGun) SetSkinMaterial::AddTo(object, Category::Physgun, true);
    if (info.Type == GunType::Knife) SetSkinMaterial::AddTo(object, Category::Crowbar, true);
}

// The rifle comes up to the eye before the player sees through its scope.
Ref<game::SniperScopeController> AddScope(GameObject& object) {
    const auto* places = object.GetComponent<Ombrevo::Kestrune::ItemAnimationData>()->GetItemOffsets();
    GameObject& eye = object.AddChild("Eye", places->aimingLocation - places->standingLocation);
    return object.AddComponent<SniperScopeController>([&](SniperScopeController& scope) {
        scope.weaponTransform = object.GetTransform();
        scope.scopePivot = eye.GetTransform();
    });
}

bool SpendsRounds(GunType type) { return Shoots(type) || type == GunType::Shocker; }

}  // namespace

bl_Gun& BuildGun(GameObject& held, int id) {
    const bl_GunInfo& info = bl_GameData::Instance().GetWeapon(id);
    const WeaponRow row = LooksOf(info);
    GameObject& object = held.AddChild(info.Name);
    object.SetActive(false);
    auto& gun = object.AddComponent<bl_Gun>();
    gun.GunID = id;
    gun.WeaponType = info.Type;
    gun.Arms = BuildHeldLooks(object, row);
    gun.WeaponAnimation = object.AddComponent<bl_WeaponAnimation>();
    auto& running = object.AddComponent<bl_WeaponMovements>();
    running.moveTo = {-0.02f, -0.03f, -0.02f};
    running.rotateTo = {4, -10, 4};
    gun.bulletsPerClip = SpendsRounds(info.Type) ? row.magazine : 1;
    gun.reloadPer = row.cycled ? bl_Gun::ReloadPer::Bullet : bl_Gun::ReloadPer::Magazine;
    gun.muzzlePoint = MuzzleOf(object);
    gun.RecoilAmount = row.kick;
    const Gadget* gadget = Gadget::Of(id);
    gun.customWeapon = gadget ? Ref<bl_CustomGunBase>(gadget->make(object)) : AddCustomWeapon(object, info.Type);
    gun.shakerPresent = {0.1f * row.kick, 0.15f};
    if (info.Type == GunType::Knife) gun.crowbarAnimationAndHit = CrowbarAnimationAndHit::AddTo(object);
    AddSkin(object, id, info);
    if (!object.GetComponent<AudioSource>()) object.AddComponent<AudioSource>().playOnWake = false;
    const unsigned seed = unsigned(info.Offline);
    gun.TakeSound = MakeSound("click", seed);
    gun.ReloadSound = MakeSound(row.cycled ? "click" : "reload", seed);
    gun.DryFireSound = MakeSound("click.empty", seed);
    gun.FireSound = ShotSound(info, row);
    if (info.Type == GunType::Sniper) gun.SniperScopeController = AddScope(object);
    if (!Shoots(info.Type)) return gun;

    const bool rockets = info.Type == GunType::Launcher;
    gun.BulletName = rockets ? "rocket" : "bullet";
    gun.bulletSpeed = rockets ? 40 : 150;
    gun.bulletDropFactor = rockets ? 0 : 0.1f;
    gun.pelletsPerShot = row.shots;
    gun.defaultSpreadRange = gun.bulletSpeed * std::tan(row.spread * Pi / 180);
    auto& effects = object.AddComponent<bl_WeaponFX>();
    effects.flash = AddFlash(object);
    gun.weaponFX = effects;
    if (Transform* ejection = object.GetTransform().FindChildByName("Ejection")) {
        gun.ejectionPoint = ejection;
        gun.shell = Resources().Load<GameObject>("Prefabs/Weapons/Casing");
    }
    return gun;
}

bl_NetworkGun& BuildNetworkGun(GameObject& hand, bl_Gun& gun) {
    const bl_GunInfo& info = gun.Info();
    const WeaponRow row = LooksOf(info);
    GameObject& object = hand.AddChild(info.Name);
    object.SetActive(false);
    ModelOptions options = HeldModel();
    for (const auto& [name, color] : row.colors)
        if (auto known = PaletteColor(color)) options.colors[name] = *known;
    if (!row.model.empty()) BuildModel("weapons/" + row.model, object, options);
    AddSkin(object, gun.GunID, info);
    auto& seen = object.AddComponent<bl_NetworkGun>();
    seen.LocalGun = gun;
    if (Shoots(info.Type) || info.Type == GunType::Shocker) seen.MuzzleFlash = AddFlash(object);
    if (info.Type == GunType::WaterHose) {
        GameObject& stream = GameObject::Create("Stream", &MuzzleOf(object));
        stream.SetActive(false);
        const Gadget* gadget = Gadget::Of(gun.GunID);
        BuildEffect(std::string(gadget ? gadget->stream : "water-gun"), stream);
        AddPlacedSound(stream, {.clip = MakeSound(gadget ? gadget->streamSound : "stream", 9),
                                .loop = true,
                                .minDistance = 3,
                                .maxDistance = 40});
        seen.stream = stream;
    }
    if (info.Type == GunType::ToolGun) {
        GameObject& beam = GameObject::Create("Beam", &MuzzleOf(object));
        beam.SetActive(false);
        auto& line = beam.AddComponent<LineRenderer>();
        line.startWidth = line.endWidth = 0.03f;
        line.startColor = line.endColor = *PaletteColor("teal+");
        line.materials = {std::make_shared<Material>("Beam")};
        seen.beam = beam.AddComponent<Laser>();
        seen.beam->lr = line;
    }
    AddPlacedSound(object, {.clip = gun.FireSound,
                            .playOnWake = false,
                            .minDistance = 6,
                            .maxDistance = bl_AudioController::maxWeaponDistance});
    return seen;
}

void BuildGunLooks(GameObject& object, int id, float scale) {
    const WeaponRow row = LooksOf(bl_GameData::Instance().GetWeapon(id));
    ModelOptions options = HeldModel(scale);
    for (const auto& [name, color] : row.colors)
        if (auto known = PaletteColor(color)) options.colors[name] = *known;
    BuildModel("weapons/" + row.model, object, options);
}

std::optional<int> GunOf(LootType loot) {
    using enum LootType;
    static constexpr std::pair<LootType, int> guns[] = {{AutoRifle_0, 0},  {Pistol_0, 1}, {Shotgun_0, 2},
                                                        {Sniper_0, 3},     {Knife_0, 5},  {Launcher_0, 7},
                                                        {WaterHose_0, 11}, {Shocker, 17}};
    for (const auto& [kind, gun] : guns)
        if (loot == kind) return gun;
    return {};
}

GameObject& MakeDroppedGun(int id) {
    GameObject& object = GameObject::Create(bl_GameData::Instance().GetWeapon(id).Name);
    object.SetLayer(Layer::Garbage);
    BuildGunLooks(object, id);
    object.AddComponent<BoxCollider>().SetSize({0.08f, 0.16f, 0.5f});
    object.AddComponent<Body>().SetMass(3);
    GameObject& reach = object.AddChild("Reach");
    auto& touched = reach.AddComponent<SphereCollider>();
    touched.SetRadius(0.9f);
    touched.SetTrigger(true);
    object.AddComponent<bl_GunPickUp>().GunID = id;
    return object;
}

// --- Bullets and what they leave, for bl_ObjectPooling ---

namespace {

GameObject& MakePooled(const char* name, float seconds) {
    GameObject& object = GameObject::CreateTemplate(name);
    object.SetActive(false);
    object.AddComponent<bl_PoolObjectDeactivator>().lifeTime = seconds;
    return object;
}

GameObject* MakeBullet() {
    GameObject& object = MakePooled("Bullet", 5);
    GameObject& trail = object.AddChild("Trail");
    AddStreak(trail);
    object.AddComponent<bl_Bullet>().Trail = trail;
    return &object;
}

GameObject* MakeRocket() {
    GameObject& object = MakePooled("Rocket", 8);
    GameObject& model = object.AddChild("Model");
    BuildModel("weapons/rocket", model, HeldModel());
    GameObject& trail = model.AddChild("Trail", {0, 0, -0.25f});
    BuildEffect("rocket-trail", trail);
    object.AddComponent<bl_GrenadeLauncherProjectile>().Trail = trail;
    return &object;
}

GameObject* MakeBlast() {
    GameObject& object = MakePooled("Explosion", 5);
    BuildEffect("explosion", object);
    AddPlacedSound(object, {.clip = MakeSound("bang", 7),
                            .minDistance = 0.09f * bl_AudioController::maxExplosionDistance,
                            .maxDistance = bl_AudioController::maxExplosionDistance});
    object.AddComponent<bl_ExplosionDamage>().shakerPresent = {2.5f, 0.7f};
    return &object;
}

GameObject* MakeBlood() {
    GameObject& object = MakePooled("Blood", 1.5f);
    BuildEffect("blood", object);
    return &object;
}

GameObject* MakeSparks() {
    GameObject& object = MakePooled("Sparks", 1);
    BuildEffect("sparks", object);
    return &object;
}

// Colour and sound of a bullet hole tell what the wall is made of. Size 0: no hole is drawn.
GameObject* MakeHole(const char* color, const char* sound, float size) {
    GameObject& object = MakePooled("Hole", 12);
    BuildEffect("hit", object);
    if (size > 0) AddBulletHole(object, PaletteColor(color)->WithAlpha(0.85f), size);
    AddPlacedSound(object, {.clip = MakeSound(sound, 3), .volume = 0.4f});
    return &object;
}

// Marks where a team mate has died.
GameObject* MakeDeathIcon() {
    GameObject& object = MakePooled("Death Icon", 7);
    auto& sign = object.AddComponent<SpriteRenderer>();
    sign.sprite = Glyph("skull");
    sign.color = *PaletteColor("blue+");
    object.GetTransform().SetLocalScale(Vector3::One * (0.5f / sign.Size().x));
    object.AddComponent<BillboardCustom>();
    return &object;
}

const ResourceMaker<GameObject> deathIcon("Pooled/deathicon", MakeDeathIcon);
const ResourceMaker<GameObject> bullet("Pooled/bullet", MakeBullet), rocket("Pooled/rocket", MakeRocket),
    blast("Pooled/explosion", MakeBlast), blood("Pooled/blood", MakeBlood), sparks("Pooled/sparks", MakeSparks),
    plainHole("Pooled/decal", [] { return MakeHole("dark", "thud.stone", 0.1f); }),
    metalHole("Pooled/decalm", [] { return MakeHole("grey", "thud.metal", 0.07f); }),
    splash("Pooled/decalwt", [] { return MakeHole("blue", "step.water", 0); }),
    woodHole("Pooled/decalw", [] { return MakeHole("wood--", "thud.wood", 0.11f); }),
    concreteHole("Pooled/decalc", [] { return MakeHole("grey--", "thud.stone", 0.13f); }),
    dirtHole("Pooled/decals", [] { return MakeHole("wood-", "thud", 0.16f); });

}  // namespace

}  // namespace game::TarnwickOnline
