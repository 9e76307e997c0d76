#pragma once

#include <optional>
#include <vector>

#include "modes/roleplay/quests/PointerIcon.h"
#include "modes/roleplay/quests/QuestBase.h"

namespace game {

// Shows where the targets of the player's quests are: an icon over each, or at the edge of this rectangle when it is
// out of sight, with the distance.
class PointerManager : public Component {
public:
    Ref<PointerIcon> pointerPrefab;

    void SetCurrentPointerPos(QuestBase& quest, const QuestObjectiveRef& objective);  // instead of its others
    void AddNewPointer(QuestBase& quest, const QuestObjectiveRef& objective);
    void Deactivate(const QuestBase& quest);
    std::optional<Vector3> NextTarget() const;  // where the first of them leads

    // For whoever has a target of his own: an icon, to be placed every frame.
    PointerIcon& MakeIcon(SpriteRef sign);
    void Point(PointerIcon& icon, Vector3 target) const;

    void LateUpdate() override;

private:
    struct PointerAndTarget {
        Ref<QuestBase> quest;
        Ref<PointerIcon> pointerIcon;
        QuestObjectiveRef subObjective;
    };
    void RemoveWhere(auto condition);

    std::vector<PointerAndTarget> pointers;
};

}  // namespace game
