#include "online/play/LootHolder.h"

#include <algorithm>

#include "core/Authority.h"
#include "core/UsualFrame.h"
#include "engine/base/Clock.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "online/session/NetPlayer.h"
#include "services/AnalticsManager.h"

namespace game::TarnwickOnline {

void LootHolder::Start() {
    const GameObject& root = _visibilityRoot ? *_visibilityRoot : gameObject;
    for (Renderer* shown : root.GetComponentsInChildren<Renderer>(true))
        _visibilityRenderers.emplace_back(shown, shown->Enabled());
}

// --- Taking it ---

// Of two players who touch it at the same time, the first to become its owner gets it.
void LootHolder::OnTriggerEnter(Collider& other) {
    const NetPlayer* player = NetPlayer::Instance();
    if (asked || !player || !LocalPlayer::Is(other) || !player->IsAlive()) return;
    asked = true;
    if (View().IsMine()) return PickUp();
    transform.SetLocalScale(Vector3::Zero);  // hidden for this player until the server answers
    View().TakeOwnership();
}

void LootHolder::OnOwnershipPassed(NetworkView& view, int) {
    if (asked && &view == &View() && view.IsMine()) PickUp();
}

void LootHolder::OnOwnershipFailed(int view) {
    if (!asked || view != View().Id()) return;
    asked = false;
    transform.SetLocalScale(Vector3::One);
}

void LootHolder::PickUp() {
    if (NetPlayer* player = NetPlayer::Instance()) player->PickUpLoot(_type);
    CloudAnalyticManager::TryTriggerEvent("weapon_picked_up");
    Remove(gameObject);
}

// --- Visibility ---

void LootHolder::Update() {
    if (!NetPlayer::Instance() || (untilCheck -= Time().RealDelta() / UsualFrame) > 0) return;
    untilCheck = float(std::max(_visibilityCheckFrames, 1));
    UpdateVisibility();
}

void LootHolder::UpdateVisibility() {
    const Camera* camera = Camera::OnScreen();
    if (!camera) return;
    Transform& anchor = _iconHolder && _iconHolder->Parent() ? *_iconHolder->Parent() : transform;
    const float range = _visibleDistance > 0 ? _visibleDistance : 60, padding = std::max(_viewportPadding, 0.0f);
    const Vector3 place = anchor.Position(), seen = camera->WorldToViewportPoint(place);
    const auto isOnScreen = [&](float at) { return at >= -padding && at <= 1 + padding; };
    const bool visible = (place - camera->transform.Position()).SqrLength() <= range * range && seen.z > 0 &&
                         isOnScreen(seen.x) && isOnScreen(seen.y);
    if (std::exchange(_isVisibleForCamera, visible) != visible)
        for (const auto& [shown, atFirst] : _visibilityRenderers)
            if (shown) shown->SetEnabled(visible && atFirst);
    if (visible && _iconHolder && &anchor != &transform) anchor.LookAt(camera->transform.Position());
}

}  // namespace game::TarnwickOnline
