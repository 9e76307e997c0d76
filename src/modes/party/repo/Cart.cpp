#include "modes/party/repo/Cart.h"

#include <algorithm>

#include "catalogue/InteractableGravyObject.h"
#include "core/Format.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/WorldText.h"
#include "modes/party/repo/LootContainer.h"
#include "modes/party/repo/MazeItem.h"
#include "player/LocalPlayer.h"
#include "weapons/Movement.h"

namespace game::Logic::RepoMazeMod {

void Cart::OnEnable() {
    _lootContainer->OnItemsChanged.Add(*this, &Cart::OnItemsChanged);
    MazeItem::PriceChanged->Add(*this, &Cart::OnItemPriceChanged);
}

void Cart::OnDisable() {
    if (_lootContainer) _lootContainer->OnItemsChanged.Remove(*this, &Cart::OnItemsChanged);
    MazeItem::PriceChanged->Remove(*this, &Cart::OnItemPriceChanged);
    if (std::exchange(_holdLastFrame, false)) HoldChanged(false);
}

void Cart::OnItemsChanged() {
    int total = 0;
    for (const auto& item : _lootContainer->Items)
        if (item) total += int(item->CurrentPrice());
    _contentTotalCostDisplay->text = Format("${0}", total);
}

void Cart::OnItemPriceChanged(IMazeItem& item) {
    const auto& items = _lootContainer->Items;
    if (std::ranges::find(items, &item, &Ref<IMazeItem>::Get) != items.end()) OnItemsChanged();
}

void Cart::LateUpdate() {
    const bool held = _gravyObject && _gravyObject->holded;
    if (held != std::exchange(_holdLastFrame, held)) HoldChanged(held);
    const LocalPlayer* player = LocalPlayer::Instance();
    if (held && player && player->Eyes()) MatchRotationY(player->Eyes()->transform, rotationSpeed);
}

void Cart::MatchRotationY(const Transform& camera, float speed) {
    const float part = Math::Clamp01(Time().Delta() * speed);
    const float yaw = Math::LerpAngle(_model->EulerAngles().y, camera.EulerAngles().y, part);
    _model->SetRotation(Quaternion::Euler(0, yaw, 0));
}

void Cart::HoldChanged(bool held) {
    ShowHold(held);
    auto* movement = FindComponent<Ombrevo::Kestrune::Movement>(true);  // includes the inactive one of a dead player
    if (!movement) return;
    movement->SetAcceleration(held ? 5 : movement->DefaultAcceleration());
    movement->SetMovementSpeed(held ? 4.5f : movement->DefaultWalkingSpeed());
    movement->speedRunning = held ? 4.5f : movement->DefaultRunningSpeed();
}

void Cart::ShowHold(bool held) {
    _greenIndicator->SetActive(held);
    _redIndicator->SetActive(!held);
    if (_cartMeshRenderer) _cartMeshRenderer->OwnMaterial().color = held ? _greenColor : _redColor;
}

void Cart::ResetToStart(Vector3 position, Quaternion rotation) {
    _lootContainer->RemoveAllItems();
    if (_gravyObject->holded) _gravyObject->SetHolded(false);  // a player who has died was holding it
    gameObject.SetActive(false);
    Body* body = GetComponentInParent<Body>(true);
    const int frozen = body ? body->FrozenAxes() : Freeze::None;
    if (body) body->SetFrozenAxes(Freeze::None);
    transform.SetPose(position, rotation);
    gameObject.SetActive(true);
    transform.Child(0).SetLocalRotation(Quaternion::Identity);
    if (!body) return;
    body->SetFrozenAxes(frozen);
    body->SetVelocity({});
    body->SetAngularVelocity({});
}

void Cart::Remove() {
    _lootContainer->RemoveAllItems();
    Destroy(gameObject);
}

}  // namespace game::Logic::RepoMazeMod
