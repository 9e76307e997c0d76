#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "vehicles/ICarEnterTrigger.h"

namespace game {

class CombatActorBase;
class IVehicle;

// The zone in which the player can get into a vehicle, or onto an actor. While he stands in it he is offered a button.
// The zone also keeps the place where he gets out clear of walls.
class CarEnterTrigger : public Component, public ICarEnterTrigger {
public:
    bool isAds = false;  // the vehicle costs an ad; no vehicle does any more, see DefaultObjectSpawner
    bool isPublicTransport = false;
    int _roleType = 0;         // the profession that the vehicle belongs to in the role-play city; 0: none
    bool isCharacter = false;  // the zone belongs to an actor that the player can steer
    bool blockExitPointPositioning = false;
    // The player gets out exactly at ExitPosition, even where nobody can walk, such as on a train.
    bool exitsExactly = false;
    Ref<Transform> ExitPosition;
    Ref<Transform> adIco;                                     // over the vehicle, shown if isAds is true
    std::vector<Ref<GameObject>> _enableObjectsOnCarEntered;  // shown while the player is inside
    Event<> OnEnteredCar;

    bool playerIn = false;  // the player stands in the zone

    // Whether the player can get in now. He can't while he reloads or changes his weapon.
    static bool HandsAreFree();
    // Lets the player get in, unless he is in the middle of an action or no seat is free. Returns whether he is inside
    // now; in a room the server gives him a seat later.
    bool TryEnterCar();
    void OnPlayerSeated();  // called when the player has got in through this zone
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
    bool Refuses() const;  // the actor cannot be ridden now
    bool IsOfferedTo(bool justStepped);
    bool NeedsOtherProfession() const;
    bool IsBlocked(Vector3 way) const;
    void MirrorExit();
    double nextLook = 0;  // time of the next check for walls at the exit
    void ShowAdIcon(bool on);
    void OnPlayerGone();

    int stepsWithoutPlayer = 0;  // physics steps since the player was last touched in the zone

    Ref<IVehicle> vehicle;
    Ref<CombatActorBase> actor;
    bool _initialized = false;
};

}  // namespace game
