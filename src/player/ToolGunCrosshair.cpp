#include "player/ToolGunCrosshair.h"

#include "core/Authority.h"
#include "core/Layers.h"
#include "online/play/ToolGunOnline.h"

namespace game {

void ToolGunCrosshair::SetTargetStatus(bool available) {
    if (Holder) Holder->color = available ? AvailableTarget : UnavailableTarget;
}

void ToolGunCrosshair::Update() {
    RaycastHit hit;
    const uint32_t layers = Layer::Mask(Layer::Enemy, Layer::GravyGunObject, Layer::Ragdoll, Layer::Default);
    SetTargetStatus(ToolGunOnline::TryGetHit(hit, layers, true) && IsShared(hit.Object()));
}

}  // namespace game
