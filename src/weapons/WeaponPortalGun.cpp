#include "weapons/WeaponPortalGun.h"

#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "player/EraseMapButton.h"
#include "weapons/WeaponBuilder.h"

namespace game {

using PortalType = Portal::PortalType;

void WeaponPortalGun::Wake() {
    Weapon::Wake();
    EraseMapButton::OnErase->Add(*this, &WeaponPortalGun::ResetStatus);
    Reset();
}

void WeaponPortalGun::Reset() {
    _lastPortalType = PortalType::Entry;
    RedrawStatus();
}

void WeaponPortalGun::ResetStatus() {
    _lastPortal = {};
    Reset();
}

void WeaponPortalGun::RedrawStatus() {
    if (!_statusEffect) return;
    _statusEffect->startColor = _statusEffect->startColorTo =
        _lastPortalType == PortalType::Entry ? _entryStatusColor : _exitStatusColor;
}

void WeaponPortalGun::Fire(float) {
    if (!playerCamera || !portalPrefab) return;
    if (soundFire) soundFire->PlayOneShot(soundFire->clip);
    const RaycastHit hit =
        Physics().Raycast({playerCamera->Position(), playerCamera->Forward()}, 60, layerMask, Triggers::Ignore);
    if (!hit) return LoggerHelper::Log("No target within 40 units");
    const Quaternion turn = Quaternion::LookRotation(hit.normal) * Quaternion::Euler(90, 0, 0);
    auto& portal = *Instantiate(*portalPrefab, hit.point, turn).GetComponent<Portal>();
    portal.Set(_lastPortalType);
    if (_lastPortalType == PortalType::Exit && _lastPortal) {
        _lastPortal->CreatePreview(portal);
        portal.CreatePreview(*_lastPortal);
    }
    _lastPortal = portal;
    _lastPortalType = _lastPortalType == PortalType::Entry ? PortalType::Exit : PortalType::Entry;
    RedrawStatus();
}

namespace {

using Ombrevo::Kestrune::WeaponType;

const WeaponMaker portalGun(WeaponType::PortalGun, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& gun = object.AddComponent<WeaponPortalGun>();
    gun.layerMask = Layer::Mask(Layer::Default);
    gun.portalPrefab = Resources().Load<GameObject>("Prefabs/World/Portal");
    gun._entryStatusColor = *PaletteColor("orange");
    gun._exitStatusColor = *PaletteColor("blue");
    if (Transform* core = object.GetTransform().FindChildByName("Core"))
        gun._statusEffect = BuildEffect("glow-core", GameObject::Create("Status", core));
    gun.soundFire = object.AddComponent<AudioSource>([](AudioSource& sound) {
        sound.playOnWake = false;
        sound.clip = MakeSound("magic", 12);
    });
    return gun;
});

}  // namespace

}  // namespace game
