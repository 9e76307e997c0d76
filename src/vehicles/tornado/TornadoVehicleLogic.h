#pragma once

#include <unordered_map>

#include "engine/base/Component.h"

namespace game {

class CombatActorBase;
class InteractableGravyObject;
class TornadoActivator;

// The pull of a driven tornado: a zone in which things, ragdolls and characters that come near its axis are lifted and
// carried round it, until they leave the zone or it dies down.
class TornadoVehicleLogic : public Component {
public:
    Ref<TornadoActivator> _tornadoActivator;
    float centerPull = 10, spinSpeed = 10, verticalStrength = 2;  // metres a second squared; the last for each metre
    float lowest = 5, highest = 15;                               // metres: each thing gets a height of its own
    float minDistance = 4;                                        // metres from the axis
    float _torqueStrength = 50;

    void Enable() { SetEnabled(true); }
    void Disable() { SetEnabled(false); }
    void OnTornadoDeactivated();  // hands everything back

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void PhysicsStep() override;

protected:
    virtual void OnGrabbedActor(CombatActorBase&) {}
    virtual void OnReleasedActor(CombatActorBase&) {}
    virtual void FinishInteraction(Collider& collider);

private:
    bool Blows() const;
    static bool IsMovable(const Collider& collider);
    static Body* BodyOf(Collider& collider);
    void Take(Body& body);
    void PassThrough(Body& body, bool on) const;  // what it carries does not push it
    void ApplyForce(Body& body);

    std::unordered_map<Ref<Body>, float> targetHeights;
    std::unordered_map<Ref<Body>, bool> targetsReachedMinDistance;
};

}  // namespace game
