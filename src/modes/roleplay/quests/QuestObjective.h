#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Vector.h"

namespace game {

class QuestObjective;
using QuestObjectiveRef = std::shared_ptr<QuestObjective>;

// One stage of a quest, or a part of one.
class QuestObjective {
public:
    std::string Description;
    std::function<bool()> condition;  // without one it is never reached
    Vector3 TargetPosition;           // zero: nowhere in particular
    bool HasMarker = true;
    bool IsOneTimeObjective = true;  // reports only once that it is reached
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
