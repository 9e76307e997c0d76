#include "online/session/level/bl_CameraRay.h"

#include "core/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/bl_PlayerReferences.h"
#include "player/LocalPlayer.h"

namespace game::TarnwickOnline {

Component* bl_CameraRay::FindSeen() const {
    const auto* player = bl_PlayerReferences::LocalPlayer();
    if (!active || !player || !player->gameObject.ActiveInHierarchy()) return nullptr;
    const RaycastHit hit = Physics().Raycast(
        player->Aim(), reach, QueryLayers & ~Layer::Mask(Layer::Character, Layer::PlayerParts), Triggers::Ignore);
    return hit ? dynamic_cast<Component*>(hit.collider->GetComponentInParent<SeenByPlayer>()) : nullptr;
}

void bl_CameraRay::Update() { See(FindSeen()); }

void bl_CameraRay::See(Component* thing) {
    if (thing == seen.Get()) return;
    if (auto* before = dynamic_cast<SeenByPlayer*>(seen.Get())) before->OnUnDetectedByPlayer();
    seen = thing ? Ref<Component>(thing) : Ref<Component>();
    if (auto* now = dynamic_cast<SeenByPlayer*>(thing)) now->OnRayDetectedByPlayer();
}

void bl_CameraRayActiveTrigger::SetActiver(bool on) {
    if (const auto ray = bl_CameraRay::Instance()) ray->SetActiver(on);
}

void bl_CameraRayActiveTrigger::OnTriggerEnter(Collider& other) {
    if (LocalPlayer::Is(other)) SetActiver(true);
}

void bl_CameraRayActiveTrigger::OnTriggerExit(Collider& other) {
    if (LocalPlayer::Is(other)) SetActiver(false);
}

}  // namespace game::TarnwickOnline
