#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Vector.h"

namespace game {

class QuestObjective;
using QuestObjectiveRef = std::shared_ptr<QuestObjective>;

// A stage of a quest, or one of several parts of a stage.
class QuestObjective {
public:
    std::string Description;
    std::function<bool()> condition;  // without one the objective is never reached
    Vector3 TargetPosition;           // zero: the objective has no place
    bool HasMarker = true;
    bool IsOneTimeObjective = true;  // reports only once that the objective was reached
    std::vector<QuestObjectiveRef> subObjectives;
    bool wasCompleted = false;

    bool IsCompleted() const { return wasCompleted; }
    bool TryComplete() {
        if (wasCompleted && IsOneTimeObjective) return false;
        wasCompleted = condition && condition();
        return wasCompleted;
    }
};

}  // namespace game
