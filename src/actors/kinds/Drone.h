#pragma once

#include <vector>

#include "actors/IMortal.h"
#include "actors/kinds/FlyingStates.h"
#include "engine/base/Component.h"
#include "scene/ErasedWithMap.h"

namespace game {

class AngleAndRadiusHandler;
class CombatActorBase;
class InteractableGravyObject;
class SimpleWeapon;

// A flying companion of the player: it keeps a place beside and above his view and shoots whoever hunts him. A skin's
// power builds on it.
class Drone : public Component, public IMortal, public ErasedWithMap {
public:
    // --- Designer's values ---
    float moveSpeed = 6;      // metres a second
    float rotationSpeed = 5;  // the share of the way that it turns in a second
    uint32_t attackLayers = 0;
    Ref<SimpleWeapon> weapon;
    Ref<Transform> droneModelTransform;                // bobs up and down
    float floatingShift = 0.3f, floatingSpeed = 0.3f;  // metres, metres a second
    float maxFollowingDist = 6;                        // metres that it may lag behind
    Ref<GameObject> explosive;                         // plays to its end when it is gone

    FlyingStates currentState = FlyingStates::MoveToPoint;
    Ref<CombatActorBase> currentTarget;

    void Die() override {
        if (explosive) {
            explosive->GetTransform().SetParent(nullptr);
            explosive->SetActive(true);
            Destroy(*explosive, 5);
        }
        Destroy(gameObject);
    }

    void Wake() override;
    void OnEnable() override;
    void Start() override;
    void Update() override;

protected:
    Vector3 GetPointNearPlayer() const;                                               // its place
    virtual void SetAfterAttackState() { currentState = FlyingStates::MoveToPoint; }  // flies back, then looks again

    std::vector<CombatActorBase*> FindFoes() const;

    Ref<Body> rb;
    Ref<InteractableGravyObject> igo;
    Ref<game::AngleAndRadiusHandler> AngleAndRadiusHandler;

private:
    Vector3 PlayersViewPoint() const;
    void ReturnToCaller();
    void Hover();
    void Follow();
    void TurnTo(Vector3 direction);
    Routine LookForTargets();
    Routine Attack();

    float farFromPlayer = 0, heightFromPlayer = 0, sideShift = 0;  // metres: its place, from the player's view
    Vector3 defaultModelPos;
    double returnsAt = 0;  // to its caller, in real time
    bool up = false;       // the model is on its way up
    RoutineHandle search;
    int hunt = 0;  // counts its searches
};

}  // namespace game
