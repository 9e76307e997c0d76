#include "online/play/WeaponPortalGun.h"

#include "engine/net/RealtimeClient.h"
#include "player/CrosshairController.h"
#include "player/EraseMapButton.h"
#include "services/AnalticsManager.h"
#include "world/Portal.h"

namespace game::TarnwickOnline {

void WeaponPortalGun::Wake() {
    EraseMapButton::OnErase->Add(*this, &WeaponPortalGun::ResetStatus);
    Reset();
}

void WeaponPortalGun::OnFireDown() {
    if (!IsShotDue(Trigger::OncePerPress, _fireCooldown)) return;
    const Ray view = View();
    ShowShot(GunType::ToolGun, view.At(5));
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
    Shoot(view);
}

static void Say(Portal& portal, PortalType type, const Portal* partner) {
    const NetworkView* other = partner ? ViewOf(partner->gameObject) : nullptr;
    ViewOf(portal.gameObject)->Call(&Portal::SyncPortal, Target::All.LatestOnly(), int(type), other ? other->Id() : 0);
}

Portal* WeaponPortalGun::Place(Vector3 point, Quaternion turn, PortalType type) {
    GameObject* made = Realtime().Instantiate("Prefabs/Weapons/Portal", point, turn);
    auto* portal = made ? made->GetComponent<Portal>() : nullptr;
    if (portal) Say(*portal, type, nullptr);
    return portal;
}

void WeaponPortalGun::Link(Portal& entry, Portal& exit) {
    Say(entry, PortalType::Entry, &exit);
    Say(exit, PortalType::Exit, &entry);
    AnalticsManager::SendUsePortalGun();
}

}  // namespace game::TarnwickOnline
