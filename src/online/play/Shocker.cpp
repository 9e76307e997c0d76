#include "online/play/Shocker.h"

#include "core/Layers.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_ObjectPooling.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"
#include "player/CrosshairController.h"
#include "weapons/MuzzleFlash.h"

namespace game {

void Shocker::ShowHit(Vector3 place) {
    if (const auto pool = TarnwickOnline::bl_ObjectPooling::Instance())
        pool->Instantiate("sparks", place, Quaternion::Identity);
}

void Shocker::OnFireDown() {
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
    const NetPlayer* own = NetPlayer::Instance();
    const auto* parts = TarnwickOnline::bl_PlayerReferences::LocalPlayer();
    if (!own || !parts) return;
    const RaycastHit hit = Physics().Raycast(parts->Aim(), range, QueryLayers, Triggers::Ignore);
    if (const auto& others = parts->playerNetwork)
        others->ReplicateFire(TarnwickOnline::GunType::Shocker, hit ? hit.point : parts->Aim().At(range));
    if (!hit || hit.collider->transform.IsChildOf(own->transform)) return;
    if (muzzleFlash) muzzleFlash->Emit();
    ShowHit(hit.point);
    const int layer = hit.collider->Layer();
    const auto* struck = hit.collider->GetComponentInParent<NetPlayer>();
    if ((layer != Layer::Ragdoll && layer != Layer::Local) || !struck) return;
    NetworkView* view = ViewOf(struck->gameObject);
    if (!view) return;
    NetPlayer::Instance()->ExpectKillReport(*struck);
    view->Call(&NetPlayer::Stun, Target({view->Owner()}), NetPlayer::longestStun, own->ViewId());
}

}  // namespace game
