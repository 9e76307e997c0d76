#pragma once

#include <memory>

#include "actors/CombatActorBase.h"
#include "actors/behaviour/DefaultActorBehaviour.h"

namespace game {

// Hunts like the default behaviour of its kind, but everybody: ActorTargets treats all others as a loner's enemies.
class LonerActorBehaviour : public DefaultActorBehaviour {
public:
    explicit LonerActorBehaviour(CombatActorBase& actor) : DefaultActorBehaviour(actor), hunting(actor.MakeHunting()) {}

    void Enter() override { hunting->Enter(); }
    void Tick() override { hunting->Tick(); }
    void FixedTick() override { hunting->FixedTick(); }
    void OnTriggerStay(Collider& other) override { hunting->OnTriggerStay(other); }
    void OnTriggerExit(Collider& other) override { hunting->OnTriggerExit(other); }

private:
    std::unique_ptr<IExtendedState> hunting;
};

}  // namespace game
