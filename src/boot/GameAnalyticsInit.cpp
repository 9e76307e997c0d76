#include "boot/GameAnalyticsInit.h"

#include "engine/platform/Platform.h"

namespace game {

void GameAnalyticsInit::Wake() { Platform().remoteSettings.Request(); }

}  // namespace game
