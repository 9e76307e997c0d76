#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "vehicles/ICarEnterTrigger.h"

namespace game {

class CombatActorBase;
class IVehicle;

// Where the player can get into a vehicle, or onto an actor. While he stands there he is offered a button. The zone
// also keeps the place where he gets out clear of walls.
class CarEnterTrigger : public Component, public ICarEnterTrigger {
public:
    bool isAds = false;  // the first time costs an ad
    bool isPublicTransport = false;
    int _roleType = 0;         // the profession that it belongs to in the role-play city; 0: none
    bool isCharacter = false;  // an actor that the player can steer
    bool blockExitPointPositioning = false;
    bool exitsExactly = false;  // also where nobody can walk, such as on a train
    Ref<Transform> ExitPosition;
    Ref<Transform> adIco;                                     // over a vehicle that costs an ad
    std::vector<Ref<GameObject>> _enableObjectsOnCarEntered;  // shown while the player is inside
    Event<> OnEnteredCar;

    bool playerIn = false;  // the player stands in the zone

    // Not in the middle of an action, and not without a free seat. Answers whether he is in it now; in a room the
    // server gives him a seat later.
    bool TryEnterCar();
    void OnPlayerSeated();  // he got in here
    bool CanSeat() const override;
    void EnterCarInternal() override { TryEnterCar(); }
    void DisableButton();
    void Enable() { gameObject.SetActive(true); }
    void Disable();
    void DisableObjectsOnCarExited();
    CombatActorBase* Actor() const { return actor.Get(); }

    void Start() override;
    void Update() override;
    void PhysicsStep() override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDisable() override;

private:
    bool IsOwnPlayer(const Collider& other) const;
    bool Refuses() const;  // an actor that cannot be ridden now
    bool IsOfferedTo(bool justStepped);
    bool NeedsOtherProfession() const;
    bool IsBlocked(Vector3 way) const;
    void MirrorExit();
    double nextLook = 0;  // when walls at the exit are looked for again
    void ShowAdIcon(bool on);
    void OnPlayerGone();

    int stepsWithoutPlayer = 0;  // since he stood here

    Ref<IVehicle> vehicle;
    Ref<CombatActorBase> actor;
    bool _initialized = false;
};

}  // namespace game
