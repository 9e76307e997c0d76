#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "player/PointerIcon.h"

namespace game {

class QuestBase;
class QuestObjective;

// Shows where the targets of the player's quests are, with the distance: an icon over each target, or at the edge of
// this rectangle when the target is out of sight.
class PointerManager : public Component {
public:
    Ref<PointerIcon> pointerPrefab;

    // Replaces all pointers of the quest.
    void SetCurrentPointerPos(QuestBase& quest, const std::shared_ptr<QuestObjective>& objective);
    void AddNewPointer(QuestBase& quest, const std::shared_ptr<QuestObjective>& objective);
    void Deactivate(const QuestBase& quest);
    std::optional<Vector3> NextTarget() const;  // target of the first pointer; empty if there is none

    // For targets that belong to no quest: make an icon, and call Point every frame to place it.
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
