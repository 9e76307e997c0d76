#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "player/PointerIcon.h"

namespace game {

class QuestBase;
class QuestObjective;

// Shows where the targets of the player's quests are: an icon over each, or at the edge of this rectangle when it is
// out of sight, with the distance.
class PointerManager : public Component {
public:
    Ref<PointerIcon> pointerPrefab;

    // Points to this target of the quest and to none of its others.
    void SetCurrentPointerPos(QuestBase& quest, const std::shared_ptr<QuestObjective>& objective);
    void AddNewPointer(QuestBase& quest, const std::shared_ptr<QuestObjective>& objective);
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
        std::shared_ptr<QuestObjective> subObjective;
    };
    void RemoveWhere(auto condition);

    std::vector<PointerAndTarget> pointers;
};

}  // namespace game
