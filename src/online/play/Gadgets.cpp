#include "online/play/Gadgets.h"

#include <algorithm>

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/render/ParticleEffect.h"
#include "online/play/BalloonGun.h"
#include "online/play/FlameCollisionNetworkSync.h"
#include "online/play/FlameThrower.h"
#include "online/play/SprayPaintOnline.h"
#include "online/play/Stinger.h"
#include "online/play/WeaponGravyGun.h"
#include "online/play/WeaponOrbitalStrike.h"
#include "online/play/WeaponPortalGun.h"
#include "online/session/Firearms.h"
#include "world/FlameCollision.h"
#include "world/Portal.h"

namespace game::TarnwickOnline {

namespace {

bl_CustomGunBase& AddSprayCan(GameObject& gun) {
    auto& can = gun.AddComponent<SprayPaintOnline>();
    Transform* muzzle = gun.GetTransform().FindChildByName("Muzzle");
    GameObject& paint = GameObject::Create("Paint", muzzle ? muzzle : &gun.GetTransform());
    paint.SetActive(false);
    can._paintFx = {BuildEffect("spray", paint)};
    can._audioSource = gun.AddComponent<AudioSource>([](AudioSource& sound) {
        sound.playOnWake = false;
        sound.clip = MakeSound("stream", 31);
        sound.loop = true;
        sound.volume = 0.5f;
    });
    return can;
}

bl_CustomGunBase& AddFlameThrower(GameObject& gun) {
    auto& thrower = gun.AddComponent<FlameThrower>();
    thrower.jet = FlameJet::Build(gun, "Prefabs/World/GentleFireField");
    thrower.jet.touch->OnBurnt = &FlameCollisionNetworkSync::SendBurnPlace;
    return thrower;
}

bl_CustomGunBase& AddMissileLauncher(GameObject& gun) { return Stinger::Build(gun); }

template <bool pushes> bl_CustomGunBase& AddGravityGun(GameObject& gun) {
    auto& gravity = gun.AddComponent<WeaponGravyGun>();
    gravity.BuildParts(gun);
    gravity.isPushGun = pushes;
    if (pushes) gravity.distToObjectInRedMode = 3;
    return gravity;
}

bl_CustomGunBase& AddPortalGun(GameObject& gun) {
    auto& portals = gun.AddComponent<WeaponPortalGun>();
    portals.BuildParts(gun);
    return portals;
}

template <class T> bl_CustomGunBase& Add(GameObject& gun) { return gun.AddComponent<T>(); }

using Ombrevo::Kestrune::WeaponType;

// A new gadget gets the next id that is free both here and in session/Firearms.h.
constexpr Gadget gadgets[] = {
    {.id = 18,
     .offline = WeaponType::FlameThrower,
     .seenAs = GunType::WaterHose,
     .tool = HandTool::FlameThrower,
     .make = AddFlameThrower,
     .alchemy = Alchemy::Fire,
     .stream = "flames",
     .streamSound = "fire"},
    {.id = 19,
     .offline = WeaponType::PortalGun,
     .seenAs = GunType::ToolGun,
     .tool = HandTool::PortalGun,
     .make = AddPortalGun,
     .alchemy = Alchemy::Portal},
    {.id = 20,
     .offline = WeaponType::SprayPaint,
     .seenAs = GunType::WaterHose,
     .tool = HandTool::SprayPaint,
     .make = AddSprayCan,
     .alchemy = Alchemy::SprayPaint,
     .stream = "spray"},
    {.id = 21,
     .offline = WeaponType::Stinger,
     .seenAs = GunType::Grenade,
     .tool = HandTool::Stinger,
     .make = AddMissileLauncher,
     .alchemy = Alchemy::Stinger},
    {.id = 10,
     .offline = WeaponType::BaloonGun,
     .seenAs = GunType::BalloonGun,
     .tool = HandTool::BalloonGun,
     .make = Add<BalloonGun>,
     .alchemy = Alchemy::BalloonsGun},
    {.id = 22,
     .offline = WeaponType::GravyGun,
     .seenAs = GunType::GravyGun,
     .tool = HandTool::PushGun,
     .make = AddGravityGun<true>,
     .name = "Push Gun",
     .alchemy = Alchemy::PushGun,
     .tint = {0.62f, 1, 0.62f}},
    {.id = 23,
     .offline = WeaponType::Handgun,
     .seenAs = GunType::Grenade,
     .tool = HandTool::OrbitalStrike,
     .make = Add<WeaponOrbitalStrike>,
     .name = "Orbital Strike",
     .model = "grenade",
     .alchemy = Alchemy::OrbitalStrike},
    {.id = GunId::GravityGun,
     .offline = WeaponType::GravyGun,
     .seenAs = GunType::GravyGun,
     .tool = HandTool::GravityGun,
     .make = AddGravityGun<false>,
     .hasItem = false},  // the gun's button is always on the screen
};

constexpr bool IsFirearm(GunType type) { return type <= GunType::Burst || type == GunType::Launcher; }
static_assert(std::ranges::none_of(gadgets, IsFirearm, &Gadget::seenAs),
              "what is seen as a firearm also aims and counts rounds like one: it belongs into Firearms.h");

constexpr bool IsAlone(int id) {
    return std::ranges::count(gadgets, id, &Gadget::id) + std::ranges::count(Firearm::all, id, &Firearm::id) == 1;
}
static_assert(std::ranges::all_of(gadgets, IsAlone, &Gadget::id) &&
                  std::ranges::all_of(Firearm::all, IsAlone, &Firearm::id),
              "two guns have one id: this list and that of Firearms.h share their numbers");

}  // namespace

std::span<const Gadget> Gadget::All() { return gadgets; }

const Gadget* Gadget::Of(int id) {
    const auto found = std::ranges::find(gadgets, id, &Gadget::id);
    return found == std::end(gadgets) ? nullptr : found;
}

}  // namespace game::TarnwickOnline
