#include "modes/RoomModeRules.h"

namespace game {

static const ModeRules::Registration<BuildersRules<GameMode::FreeMode>> freeMode;

}  // namespace game
