#include "online/session/bl_NetworkGun.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/net/NetworkView.h"
#include "online/play/Shocker.h"
#include "online/session/NetGunCallbacks.h"
#include "online/session/bl_ObjectPooling.h"
#include "online/session/bl_ProjectileBase.h"
#include "weapons/Laser.h"
#include "weapons/MuzzleFlash.h"

namespace game::TarnwickOnline {

void bl_NetworkGun::Fire(Vector3 hitPosition, Vector3 inaccuracity) const {
    ShowFire();
    if (stream) stream->SetActive(true);
    if (_callbacks) _callbacks->Callback_OnFire(hitPosition);
    if (beam) {
        beam->transform.LookAt(hitPosition);
        beam->gameObject.SetActive(true);
        beam->time = 0;
    }
    if (!LocalGun) return;
    if (!LocalGun->BulletName.empty()) ShowBullet(hitPosition, inaccuracity);
    if (LocalGun->WeaponType == GunType::Shocker && (hitPosition - transform.Position()).Length() < Shocker::range - 1)
        Shocker::ShowHit(hitPosition);
}

// Shows a bullet that flies to `hitPosition`. Another device has told that place, so it may be anywhere.
void bl_NetworkGun::ShowBullet(Vector3 hitPosition, Vector3 inaccuracity) const {
    const auto pool = bl_ObjectPooling::Instance();
    const Vector3 from = MuzzleFlash ? MuzzleFlash->transform.Position() : transform.Position();
    const Vector3 way = hitPosition - from;
    constexpr float farthest = 1000;  // metres
    if (!pool || !(way.Length() < farthest) || way.Length() < 0.01f) return;
    GameObject* shot = pool->Instantiate(LocalGun->BulletName, from, Quaternion::LookRotation(way));
    auto* bullet = shot ? shot->GetComponent<bl_ProjectileBase>() : nullptr;
    if (!bullet) return;
    BulletData data;
    data.WeaponName = Name();
    data.Position = transform.Root().Position();
    data.ImpactForce = LocalGun->impactForce;
    data.Speed = LocalGun->bulletSpeed;
    data.Range = farthest;
    data.DropFactor = LocalGun->bulletDropFactor;
    data.isNetwork = true;
    const float most = 2 * LocalGun->defaultSpreadRange;
    if (inaccuracity.Length() < most) data.Inaccuracity = inaccuracity;
    if (const NetworkView* view = ViewOf(gameObject)) data.ActorViewID = view->Id();
    bullet->InitProjectile(data);
}

void bl_NetworkGun::ShowFire() const {
    if (MuzzleFlash) MuzzleFlash->Emit();
    auto* sound = GetComponent<AudioSource>();
    if (!sound) return;
    sound->pitch = Random().Range(1.0f, 1.5f);
    sound->PlayOneShot(sound->clip);
}

void bl_NetworkGun::FireCancell() const {
    if (stream) stream->SetActive(false);
}

}  // namespace game::TarnwickOnline
