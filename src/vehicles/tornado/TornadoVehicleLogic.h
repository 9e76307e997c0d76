#pragma once

#include <unordered_map>
#include <unordered_set>

#include "engine/base/Component.h"

namespace game {

class CombatActorBase;
class InteractableGravyObject;
class TornadoActivator;

// The pull of a driven tornado. Things, ragdolls and characters that come near its axis are lifted and carried round
// it, until they leave its zone or the tornado dies down.
class TornadoVehicleLogic : public Component {
public:
    Ref<TornadoActivator> _tornadoActivator;
    // Metres a second squared; verticalStrength for each metre below the height.
    float centerPull = 10, spinSpeed = 10, verticalStrength = 2;
    float lowest = 5, highest = 15;  // metres: each thing is carried at a height of its own between the two
    float minDistance = 4;           // metres from the axis at which things are torn loose
    float _torqueStrength = 50;

    void Enable() { SetEnabled(true); }
    void Disable() { SetEnabled(false); }
    void OnTornadoDeactivated();  // lets everything go

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void PhysicsStep() override;
    void OnDisable() override { OnTornadoDeactivated(); }

protected:
    virtual void OnGrabbedActor(CombatActorBase&) {}
    virtual void OnReleasedActor(CombatActorBase&) {}
    virtual void FinishInteraction(Collider& collider);

private:
    bool Blows() const;
    static bool IsMovable(const Collider& collider);
    static Body* BodyOf(Collider& collider);
    void Take(Body& body);
    void PassThrough(Body& body, bool on) const;  // the things that the tornado carries must not push it
    void ApplyForce(Body& body);

    std::unordered_map<Ref<Body>, float> targetHeights;
    std::unordered_map<Ref<Body>, bool> targetsReachedMinDistance;
    std::unordered_set<Ref<Body>> pulled;  // in this physics step: a sofa has thirteen colliders in the zone, but flies
                                           // no higher than a crate
};

}  // namespace game
