#pragma once

#include <memory>
#include <string>

#include "engine/Forward.h"
#include "engine/base/Routine.h"
#include "engine/math/Vector.h"

namespace game {

class CombatActorBase;
struct BonesAdjustmentSet;

// Measures an actor and changes its size. The measures themselves stand in ActorState.
class ActorSize {
public:
    explicit ActorSize(CombatActorBase& actor) : _actor(actor) {}
    ActorSize(const ActorSize&) = delete;

    void Measure();  // once, when the actor wakes; measures that its ActorDesign sets stay
    float CalculateSize();
    float CalculateHeightDistance();
    void UpdateCurrentHeight();
    void SetScale(Vector3 scale);
    void ChangeScale(bool increase);  // by a tenth, between half and three times its size
    // Applies the proportions that the player has saved in this file, a BonesAdjustmentSet. Waits until the actor has
    // its type.
    Routine TryToReadAdjustmentFile(std::string fileName);
    void SetProportions(const BonesAdjustmentSet& set);
    const BonesAdjustmentSet* Proportions() const { return proportions.get(); }  // null: those of its model

private:
    CombatActorBase& _actor;
    std::shared_ptr<const BonesAdjustmentSet> proportions;
};

}  // namespace game
