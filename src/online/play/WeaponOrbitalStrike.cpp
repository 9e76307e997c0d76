#include "online/play/WeaponOrbitalStrike.h"

#include "engine/base/Clock.h"
#include "engine/base/RandomSource.h"
#include "engine/data/Resources.h"
#include "online/play/GrenadeOrbitalStrike.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"
#include "player/CrosshairController.h"

namespace game::TarnwickOnline {

static constexpr double Pause = 1;  // seconds between two throws

GrenadeOrbitalStrike& WeaponOrbitalStrike::Throw(Vector3 from, Quaternion way, float spin) {
    auto& grenade = *Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/GrenadeOrbitalStrike"), from, way)
                         .GetComponent<GrenadeOrbitalStrike>();
    grenade.spin = spin;
    return grenade;
}

void WeaponOrbitalStrike::OnFireDown() {
    if (!IsShotDue(Trigger::OncePerPress, Pause)) return;
    const Ray view = View();
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
    ShowShot(GunType::Grenade, view.At(10));
    const Vector3 from = view.At(0.8f);
    const Quaternion way = Quaternion::LookRotation(view.direction);
    const float spin = Random().Range(5.0f, 15.0f);
    Throw(from, way, spin);
    const auto* player = bl_PlayerReferences::LocalPlayer();
    if (player && player->playerNetwork)
        player->playerNetwork->SyncCustomProjectile({{"position", from}, {"rotation", way}, {"spin", spin}});
}

// Shows another player's throw. It must begin near his avatar, whatever the message says, and is ignored if it comes
// sooner than he can throw again.
void WeaponOrbitalStrike::TPFire(bl_NetworkGun& seen, const ValueTable& data) {
    const Value *place = data.Find("position"), *turn = data.Find("rotation"), *roll = data.Find("spin");
    const auto position = place ? place->To<Vector3>() : std::nullopt;
    const auto rotation = turn ? turn->To<Quaternion>() : std::nullopt;
    const float spin = roll ? roll->To<float>().value_or(0) : 0;
    constexpr float reach = 5;  // metres
    if (!position || !rotation || !(spin >= 5 && spin <= 15) || Time().Now() < nextSeen ||
        !(Vector3::Distance(*position, seen.transform.Position()) < reach))
        return;
    nextSeen = Time().Now() + Pause / 2;  // messages may be late
    Throw(*position, rotation->Normalized(), spin).onlySeen = true;
    seen.ShowFire();
}

}  // namespace game::TarnwickOnline
