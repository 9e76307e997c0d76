#pragma once

#include <memory>
#include <string>

#include "engine/Forward.h"
#include "engine/base/Routine.h"
#include "engine/math/Vector.h"

namespace game {

class CombatActorBase;
struct BonesAdjustmentSet;

// Measures an actor and changes its size. The results are stored in ActorState.
class ActorSize {
public:
    explicit ActorSize(CombatActorBase& actor) : _actor(actor) {}
    ActorSize(const ActorSize&) = delete;

    void Measure();  // called once, when the actor wakes; keeps sizes that its ActorDesign sets
    float CalculateSize();
    float CalculateHeightDistance();
    void UpdateCurrentHeight();
    void SetScale(Vector3 scale);
    void ChangeScale(bool increase);  // by a tenth, within half and three times the original size
    // Applies the body proportions that the player has saved in this file, a BonesAdjustmentSet. Waits until the actor
    // knows its type.
    Routine TryToReadAdjustmentFile(std::string fileName);
    void SetProportions(const BonesAdjustmentSet& set);
    // Limbs with changed proportions reach into each other. Unless they may do so, they push each other about for ever
    // when the actor lies on the ground, and it never gets up.
    void LetLimbsOverlap();
    // Returns null if the actor has the proportions of its model.
    const BonesAdjustmentSet* Proportions() const { return proportions.get(); }

private:
    CombatActorBase& _actor;
    std::shared_ptr<const BonesAdjustmentSet> proportions;
};

}  // namespace game
