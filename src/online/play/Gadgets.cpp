#include "online/play/Gadgets.h"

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
#include "world/FlameCollision.h"

namespace game::TarnwickOnline {

namespace {

SprayPaintOnline& AddSprayCan(GameObject& gun) {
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

FlameThrower& AddFlameThrower(GameObject& gun) {
    auto& thrower = gun.AddComponent<FlameThrower>();
    thrower.jet = FlameJet::Build(gun, "Prefabs/World/GentleFireField");
    thrower.jet.touch->OnBurnt = &FlameCollisionNetworkSync::SendBurnPlace;
    return thrower;
}

WeaponGravyGun& AddGravityGun(GameObject& gun, bool pushes) {
    auto& gravity = gun.AddComponent<WeaponGravyGun>();
    gravity.BuildParts(gun);
    gravity.isPushGun = pushes;
    if (pushes) gravity.distToObjectInRedMode = 3;
    return gravity;
}

}  // namespace

Ref<bl_CustomGunBase> AddGadget(GameObject& gun, const bl_GunInfo& info) {
    using Ombrevo::Kestrune::WeaponType;
    if (info.Name == bl_GunInfo::OrbitalStrike) return gun.AddComponent<WeaponOrbitalStrike>();
    switch (info.Offline) {
        case WeaponType::GravyGun: return AddGravityGun(gun, info.Name == bl_GunInfo::PushGun);
        case WeaponType::FlameThrower: return AddFlameThrower(gun);
        case WeaponType::SprayPaint: return AddSprayCan(gun);
        case WeaponType::Stinger: return Stinger::Build(gun);
        case WeaponType::BaloonGun: return gun.AddComponent<BalloonGun>();
        case WeaponType::PortalGun: {
            auto& portals = gun.AddComponent<WeaponPortalGun>();
            portals.BuildParts(gun);
            return portals;
        }
        default: return {};
    }
}

}  // namespace game::TarnwickOnline
