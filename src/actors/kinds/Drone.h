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

// A flying companion of the player: it hovers beside and above the player's view and shoots at enemies that hunt the
// player. The power of a skin is derived from it.
class Drone : public Component, public IMortal, public ErasedWithMap {
public:
    // --- Designer's values ---
    float moveSpeed = 6;      // metres a second
    float rotationSpeed = 5;  // share of the remaining turn that it makes in a second
    uint32_t attackLayers = 0;
    Ref<SimpleWeapon> weapon;
    Ref<Transform> droneModelTransform;                // bobs up and down
    float floatingShift = 0.3f, floatingSpeed = 0.3f;  // metres, metres a second
    float maxFollowingDist = 6;  // metres from the drone's place at which it follows the player again
    Ref<GameObject> explosive;   // plays to its end after the drone is gone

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
    Vector3 GetPointNearPlayer() const;  // the place where the drone hovers
    // By default the drone flies back and looks for the next target.
    virtual void SetAfterAttackState() { currentState = FlyingStates::MoveToPoint; }

    std::vector<CombatActorBase*> FindFoes() const;
    virtual Vector3 Eyes() const { return transform.Position(); }
    float Reach() const;                // metres up to which the drone shoots
    bool Reaches(Vector3 place) const;  // the place is near enough, and no wall is in the way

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

    // Metres from the player's view to the place where the drone hovers.
    float farFromPlayer = 0, heightFromPlayer = 0, sideShift = 0;
    Vector3 defaultModelPos;
    double returnsAt = 0;  // real time from which control may go back to the player who called it
    bool up = false;       // the model is on its way up
    RoutineHandle search;
    int hunt = 0;  // number of the current search for enemies
};

}  // namespace game
