#include "modes/party/repo/MazeItem.h"

#include <cmath>

#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "engine/render/ParticleSystem.h"
#include "modes/party/maze/MazeMonster.h"
#include "modes/party/repo/Cart.h"
#include "modes/party/repo/Health.h"
#include "modes/party/repo/ItemUIPopups.h"
#include "player/ViewController.h"

namespace game::Logic::RepoMazeMod {

void MazeItem::Wake() {
    _interactableGravyObject = GetComponent<InteractableGravyObject>();
    _health->SetMaxHealth(_startPrice);
}

void MazeItem::Start() { StartRoutine(Harden()); }

Routine MazeItem::Harden() {
    co_await Seconds(1);
    _canTakeDamage = true;
}

void MazeItem::Update() {
    const bool held = IsHeld();
    if (held == std::exchange(_lastFrameHold, held)) return;
    auto* popups = ItemUIPopups::Instance();
    if (!popups) return;
    if (held)
        popups->ShowPrice(*this);
    else if (popups->Item == this)  // the player may hold another item already
        popups->HidePrice();
}

float MazeItem::CurrentPrice() const { return _health ? _health->CurrentHealth : 0; }
float MazeItem::MaxPrice() const { return _health ? _health->MaxHealth() : 0; }
bool MazeItem::IsHeld() const { return _interactableGravyObject && _interactableGravyObject->holded; }

void MazeItem::DisableComponents() {
    if (_interactableGravyObject) _interactableGravyObject->SetEnabled(false);
}

void MazeItem::EnableComponents() {
    if (_interactableGravyObject) _interactableGravyObject->SetEnabled(true);
}

float MazeItem::DistanceToPlayer() const {
    const ViewController* view = ViewController::Instance();
    const Transform* player = view ? view->currentTarget.Get() : nullptr;
    return player ? Vector3::Distance(player->Position(), transform.Position()) : INFINITY;
}

void MazeItem::TakeDamage(float damage) { Lose(damage, _centerPoint->Position(), INFINITY); }
void MazeItem::TakeDamageAtPoint(float damage, Vector3 point) { Lose(damage, point, 25); }

void MazeItem::Lose(float damage, Vector3 point, float seenFrom) {
    if (!_canTakeDamage || _destroyed || !(damage > 0)) return;
    const float loss = std::ceil(damage);
    // Separates the effect from the item, which would take it along when it is destroyed.
    if (loss >= CurrentPrice() && _destroyedFx) _destroyedFx->transform.SetParent(nullptr);
    _health->TakeDamage(loss);
    if (auto* popups = ItemUIPopups::Instance(); popups && DistanceToPlayer() <= seenFrom)
        popups->ShowDamagePopup(int(loss), point);
    PriceChanged->Raise(*this);
    if (CurrentPrice() <= 0) Remove();
}

void MazeItem::Remove() {
    if (_destroyed) return;
    _destroyed = true;
    if (_destroyedFx) {
        _destroyedFx->transform.SetParent(nullptr);
        _destroyedFx->gameObject.SetActive(true);  // the effect plays and then removes itself
    }
    Destroy(gameObject);
}

void MazeItem::RemoveInstant() {
    _destroyed = true;
    Destroy(gameObject);
}

// --- Hits ---

void ItemCollisionDetector::Start() {
    _mazeItem = GetComponentInParent<MazeItem>();
    _rigidbody = GetComponentInParent<Body>();
    if (_mazeItem) _baseDamage = _mazeItem->MaxPrice() * 0.2f;
}

void ItemCollisionDetector::OnCollisionEnter(const Collision& collision) {
    if (!_mazeItem || !_rigidbody || !collision.collider || collision.collider->IsTrigger() ||
        collision.contacts.empty())
        return;
    const Collider& other = *collision.collider;
    if (other.GetComponentInParent<Cart>() || other.GetComponentInParent<MazeMonster>()) return;
    const bool inContainer = _mazeItem->InContainer();
    const bool onFlatGround = other.Layer() == Layer::Default && collision.contacts.front().normal.y > 0.9999f;
    const float threshold = inContainer    ? _velocityThreshold * _velocityThresholdInContainer
                            : onFlatGround ? 0.5f
                                           : _velocityThreshold;
    float speed;
    if (!CanBeDamaged(threshold, speed)) return;
    lastKnock = Time().Now();
    _mazeItem->TakeDamageAtPoint(std::ceil(CalculateDamage(speed)), collision.contacts.front().point);
}

void ItemCollisionDetector::PhysicsStep() {
    if (_rigidbody) speedBefore = _rigidbody->Velocity().Length();
}

// Contacts that follow within a moment belong to the same hit, as a wall has many parts.
bool ItemCollisionDetector::CanBeDamaged(float threshold, float& speed) const {
    constexpr float moment = 0.2f;  // seconds
    speed = speedBefore;
    return speed > threshold && Time().Now() - lastKnock > moment;
}

}  // namespace game::Logic::RepoMazeMod
