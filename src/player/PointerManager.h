#pragma once

#include <vector>

#include "modes/roleplay/PointerIcon.h"
#include "modes/roleplay/QuestBase.h"

namespace game {

// Shows where the targets of the player's quests are: an icon over each, or at the edge of this rectangle when it is
// out of sight, with the distance.
class PointerManager : public Component {
public:
    Ref<PointerIcon> pointerPrefab;

    void SetCurrentPointerPos(QuestBase& quest, const QuestObjectiveRef& objective);  // instead of its others
    void AddNewPointer(QuestBase& quest, const QuestObjectiveRef& objective);
    void Deactivate(const QuestBase& quest);

    void LateUpdate() override;

private:
    struct PointerAndTarget {
        Ref<QuestBase> quest;
        Ref<PointerIcon> pointerIcon;
        QuestObjectiveRef subObjective;
    };
    void Place(const PointerAndTarget& pointer) const;
    void RemoveWhere(auto condition);

    std::vector<PointerAndTarget> pointers;
};

}  // namespace game
