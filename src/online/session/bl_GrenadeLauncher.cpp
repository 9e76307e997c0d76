#include "online/session/bl_GrenadeLauncher.h"

#include "engine/base/Clock.h"
#include "engine/physics/Collider.h"
#include "online/session/bl_ExplosionBase.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_GrenadeLauncherProjectile.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_ObjectPooling.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"

namespace game::TarnwickOnline {

void bl_GrenadeLauncher::Initialitate(bl_Gun& gun) { FPWeapon = Ref<bl_Gun>(gun); }

void bl_GrenadeLauncher::Launch(const BulletData& data, Vector3 position, Quaternion rotation) {
    const auto pool = bl_ObjectPooling::Instance();
    GameObject* shot = pool ? pool->Instantiate(FPWeapon->BulletName, position, rotation) : nullptr;
    if (auto* grenade = shot ? shot->GetComponent<bl_ProjectileBase>() : nullptr) grenade->InitProjectile(data);
}

void bl_GrenadeLauncher::OnFireDown() {
    const auto* player = bl_PlayerReferences::LocalPlayer();
    if (!FPWeapon || !player || !player->playerCamera || Time().Now() < nextFireTime) return;
    nextFireTime = Time().Now() + FPWeapon->Info().FireRate;
    BulletData data;
    data.WeaponName = FPWeapon->Info().Name;
    data.Damage = float(FPWeapon->Info().Damage);
    data.Position = player->transform.Position();
    data.ImpactForce = explosionRadious;
    data.Speed = FPWeapon->bulletSpeed;
    data.Range = float(FPWeapon->Info().Range);
    data.DropFactor = FPWeapon->bulletDropFactor;
    data.WeaponID = FPWeapon->GunID;
    data.IsLocalPlayer = true;
    data.ActorViewID = ViewOf(player->gameObject)->Id();
    const Vector3 from = FPWeapon->muzzlePoint ? FPWeapon->muzzlePoint->Position() : player->Aim().origin;
    const Quaternion way = Quaternion::LookRotation(player->Aim().direction);
    Launch(data, from, way);
    if (player->playerNetwork) player->playerNetwork->SyncCustomProjectile({{"position", from}, {"rotation", way}});
    FPWeapon->SpendRound();
}

// Shows another player's grenade, which does no harm here. It must begin near him, whatever his device says.
void bl_GrenadeLauncher::TPFire(bl_NetworkGun& seen, const ValueTable& table) {
    const Value *place = table.Find("position"), *turn = table.Find("rotation");
    const auto position = place ? place->To<Vector3>() : std::nullopt;
    const auto rotation = turn ? turn->To<Quaternion>() : std::nullopt;
    constexpr float reach = 5;  // metres
    if (!FPWeapon || !position || !rotation || !(Vector3::Distance(*position, seen.transform.Position()) < reach))
        return;
    BulletData data;
    data.ImpactForce = explosionRadious;
    data.Speed = FPWeapon->bulletSpeed;
    data.Range = float(FPWeapon->Info().Range);
    data.DropFactor = FPWeapon->bulletDropFactor;
    data.Position = seen.transform.Position();
    data.isNetwork = true;
    if (const NetworkView* view = ViewOf(seen.gameObject)) data.ActorViewID = view->Id();
    Launch(data, *position, rotation->Normalized());
    seen.ShowFire();
}

void bl_GrenadeLauncherProjectile::OnHit(const RaycastHit& hit) {
    const auto pool = bl_ObjectPooling::Instance();
    const Vector3 place = hit.point + hit.normal * 0.1f;  // not inside the wall
    GameObject* blast = pool ? pool->Instantiate(explosion, place, Quaternion::Identity) : nullptr;
    if (auto* damage = blast ? blast->GetComponent<bl_ExplosionBase>() : nullptr) {
        const auto match = bl_GameManager::Instance();
        damage->SetRadius(bulletData.ImpactForce);
        damage->InitExplosion(bulletData, match ? match->GetZarvekActor(bulletData.ActorViewID) : nullptr);
    }
    Disable();
}

}  // namespace game::TarnwickOnline
