#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"
#include "engine/render/ParticleSystem.h"

namespace game {

class CombatActorBase;

// Shocks players and actors who stand in it: six hit points a second.
class ElectricPuddle : public Component {
public:
    Ref<ParticleSystem> electricFxForCharacter;  // sparks on the first victim; others get copies
    Ref<AudioSource> damageSound;                // buzzes while anybody is shocked

    void Wake() override;
    void Update() override;
    void OnTriggerStay(Collider& other) override;
    void OnDisable() override;

private:
    struct Victim {
        Ref<CombatActorBase> actor;
        double seen = 0;  // game time of the last physics step in which the actor stood here
    };
    struct ElectricFxsAndActors {
        Ref<engine::ParticleSystem> ParticleSystem;
        Ref<CombatActorBase> CombatActor;  // null: these sparks are free
    };
    void Release(const Victim& victim);
    void Shock(CombatActorBase& actor, float damage);
    ElectricFxsAndActors* SlotOf(const CombatActorBase& actor);
    void TakeSlot(CombatActorBase& actor);

    std::vector<Victim> victims;
    std::vector<ElectricFxsAndActors> electricFxs;
    double playerSeen = -1;
    float doses = 0;  // damage that the player has still to take
    float due = 0;    // seconds for which actors have still to take damage
};

}  // namespace game
