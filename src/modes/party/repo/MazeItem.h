#pragma once

#include "core/IDamagable.h"
#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "modes/party/repo/IMazeItem.h"

namespace engine {
class ParticleSystem;
}

namespace game {
class InteractableGravyObject;
}

namespace game::Logic::RepoMazeMod {

class Health;

// Loot that can be carried about. Its price equals its hit points: damage lowers it, and at 0 the item breaks.
class MazeItem : public Component, public IMazeItem, public IDamagable {
public:
    static inline Static<Event<IMazeItem&>> PriceChanged;  // of any item

    Ref<Health> _health;
    float _startPrice = 100;
    Ref<Transform> _centerPoint;
    Ref<ParticleSystem> _destroyedFx;  // inactive until the item breaks

    engine::GameObject* GameObject() override { return _destroyed ? nullptr : &gameObject; }
    engine::Transform* CenterPoint() override { return _centerPoint.Get(); }
    float CurrentPrice() const override;
    float MaxPrice() const override;
    bool InContainer() const override { return _inContainer; }
    void SetInContainer(bool value) override { _inContainer = value; }
    bool IsHeld() const override;
    void RemoveInstant() override;
    void DisableComponents() override;
    void EnableComponents() override;

    void TakeDamage(float damage) override;
    void TakeDamageAtPoint(float damage, Vector3 point) override;
    void Remove();                   // breaks the item, with effects
    float DistanceToPlayer() const;  // infinite if there is no player

    void Wake() override;
    void Start() override;
    void Update() override;

private:
    Routine Harden();
    void Lose(float damage, Vector3 point, float seenFrom);

    Ref<InteractableGravyObject> _interactableGravyObject;
    bool _inContainer = false, _lastFrameHold = false, _destroyed = false;
    bool _canTakeDamage = false;  // false in the first second
};

// Damages an item when it hits something.
class ItemCollisionDetector : public Component {
public:
    float _velocityThreshold = 5;             // metres a second; slower knocks do nothing
    float _velocityThresholdInContainer = 3;  // factor on the threshold for items in a cart
    float _damageMultiplier = 0.15f;

    void Start() override;
    void PhysicsStep() override;
    void OnCollisionEnter(const Collision& collision) override;

private:
    bool CanBeDamaged(float threshold, float& speed) const;
    float CalculateDamage(float speed) const { return _baseDamage + _damageMultiplier * speed; }

    Ref<MazeItem> _mazeItem;
    Ref<Body> _rigidbody;
    float _baseDamage = 0;
    // Speed before the last physics step, since a contact is reported only after it has stopped the item.
    float speedBefore = 0;
    double lastKnock = -1;
};

}  // namespace game::Logic::RepoMazeMod
