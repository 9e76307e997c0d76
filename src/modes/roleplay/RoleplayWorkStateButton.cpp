#include "modes/roleplay/RoleplayWorkStateButton.h"

#include "modes/roleplay/quests/QuestManager.h"

namespace game {

void RoleplayWorkStateButton::ToggleWorkRestState() {
    QuestManager* jobs = QuestManager::Instance();
    if (!jobs) return;
    jobs->SetRoleplayWorkState(!jobs->IsRoleplayWorkState);
    Redraw();
}

void RoleplayWorkStateButton::Redraw() {
    const QuestManager* jobs = QuestManager::Instance();
    if (!jobs) return;
    stateText->SetText(jobs->IsRoleplayWorkState ? workStateLabel : restStateLabel);
    stateIcon->sprite = jobs->IsRoleplayWorkState ? workStateSprite : restStateSprite;
}

}  // namespace game
