#include "weapons/Shocker.h"

#include "core/Layers.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/NetPlayer.h"
#include "player/CrosshairController.h"
#include "player/MainUIManager.h"
#include "weapons/MuzzleFlash.h"

namespace game {

void Shocker::OnFireDown() {
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
    const NetPlayer* own = NetPlayer::Instance();
    const Camera* eyes = own ? own->Eyes() : nullptr;
    if (!eyes) return;
    const auto hud = MainUIManager::Instance();
    const Ray aim = hud && hud->crossHair ? eyes->ScreenPointToRay(Vector2(hud->crossHair->GetTransform().Position()))
                                          : Ray{eyes->transform.Position(), eyes->transform.Forward()};
    const RaycastHit hit = Physics().Raycast(aim, 100);
    if (!hit || hit.collider->transform.IsChildOf(own->transform)) return;
    if (muzzleFlash) muzzleFlash->Emit();
    if (hitFX) {
        hitFX->transform.SetPosition(hit.point);
        hitFX->Emit();
    }
    const int layer = hit.collider->Layer();
    const auto* struck = hit.collider->GetComponentInParent<NetPlayer>();
    if ((layer != Layer::Ragdoll && layer != Layer::Local) || !struck) return;
    NetworkView* view = ViewOf(struck->gameObject);
    if (!view) return;
    NetPlayer::Instance()->ExpectKillReport(*struck);
    view->Call("Stun", Target({view->Owner()}), NetPlayer::longestStun, own->ViewId());
}

}  // namespace game
