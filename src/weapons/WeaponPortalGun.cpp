#include "weapons/WeaponPortalGun.h"

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "player/EraseMapButton.h"
#include "weapons/WeaponBuilder.h"
#include "world/Portal.h"

namespace game {

void WeaponPortalGun::Wake() {
    Weapon::Wake();
    EraseMapButton::OnErase->Add(*this, &WeaponPortalGun::ResetStatus);
    Reset();
}

void WeaponPortalGun::Fire(float) {
    if (!playerCamera || !portalPrefab) return;
    if (soundFire) soundFire->PlayOneShot(soundFire->clip);
    Shoot({playerCamera->Position(), playerCamera->Forward()});
}

Portal* WeaponPortalGun::Place(Vector3 point, Quaternion turn, PortalType type) {
    auto* portal = Instantiate(*portalPrefab, point, turn).GetComponent<Portal>();
    portal->Set(type);
    return portal;
}

void WeaponPortalGun::Link(Portal& entry, Portal& exit) {
    entry.CreatePreview(exit);
    exit.CreatePreview(entry);
}

namespace {

using Ombrevo::Kestrune::WeaponType;

const WeaponMaker portalGun(WeaponType::PortalGun, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& gun = object.AddComponent<WeaponPortalGun>();
    gun.BuildParts(object);
    gun.portalPrefab = Resources().Load<GameObject>("Prefabs/World/Portal");
    gun.soundFire = object.AddComponent<AudioSource>([](AudioSource& sound) {
        sound.playOnWake = false;
        sound.clip = MakeSound("magic", 12);
    });
    return gun;
});

}  // namespace

}  // namespace game
