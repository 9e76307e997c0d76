#include "online/session/NetPlayer.h"

#include "engine/net/NetworkView.h"
#include "services/AdsManager.h"

namespace game {

void NetPlayer::ChangeWeapon(int index) {
    if (this == Instance() && Weapons) Weapons->ChangeTo(index);
}

void NetPlayer::PickUpLoot(TarnwickOnline::Configuration::LootType loot) {
    using Loot = TarnwickOnline::Configuration::LootType;
    switch (loot) {
        case Loot::AutoRifle_0: return ChangeWeapon(0);
        case Loot::Pistol_0: return ChangeWeapon(1);
        case Loot::Shotgun_0: return ChangeWeapon(2);
        case Loot::Sniper_0: return ChangeWeapon(3);
        case Loot::Knife_0: return ChangeWeapon(5);
        case Loot::Launcher_0: return ChangeWeapon(7);
        case Loot::None: return ChangeWeapon(8);
        case Loot::WaterHose_0: return ChangeWeapon(11);
        case Loot::Shocker: return ChangeWeapon(17);
        case Loot::Jetpack: return;  // it is worn
    }
}

void NetPlayer::TakeHit(const Hit& hit) {
    if (!Health || !hit.IsDecidedHere()) return;
    Health->DoDamage(hit.ForRoom(), hit.Sender());
    if (!IsAlive()) hit.CreditKill(Team);
}

int NetPlayer::ViewId() const {
    const NetworkView* view = ViewOf(gameObject);
    return view ? view->Id() : 0;
}

bool NetPlayer::IsAway() const { return AdsManager::IsNetPlayerWatchingAd(this); }

}  // namespace game
