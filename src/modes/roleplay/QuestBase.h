#pragma once

#include "engine/base/Component.h"
#include "modes/roleplay/QuestObjective.h"
#include "modes/roleplay/QuestsConfig.h"

namespace game {

// A task that the player has taken on.
class QuestBase : public Component {
public:
    QuestsConfig::QuestData questData;
    std::vector<QuestObjectiveRef> objectives;  // its stages, in order
};

}  // namespace game
