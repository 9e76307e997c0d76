#include "modes/party/StatueMobEventHandler.h"

#include "engine/data/Preferences.h"

namespace game {

void StatueMobEventHandler::Wake() {
    if (!*instance) instance = Ref<StatueMobEventHandler>(this);
    gameObject.KeepAcrossScenes();
}

StatueMobEventHandler::EventStatus StatueMobEventHandler::GetEventStatus() const {
    const bool ended = Preferences().GetInt("StatueMobEventFinished_" + _currentMobType) == 1;
    return ended ? EventStatus::Ended : EventStatus::Running;
}

}  // namespace game
