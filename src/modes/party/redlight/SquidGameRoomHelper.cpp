#include "modes/party/redlight/SquidGameRoomHelper.h"

#include "core/CustomGameplayTools.h"
#include "modes/party/redlight/SquidGameHandler_GreenRedLightRoom.h"

namespace game {

bool SquidGameRoomHelper::IsSquidGameMode() {
    return SquidGameHandler_GreenRedLightRoom::IsGameAvailable() && CustomGameplayTools::IsSceneActive("SquidGame");
}

}  // namespace game
