#include "online/session/bl_Extensions.h"

namespace game::TarnwickOnline {

void bl_Extensions::PostKill(Player& player, int count) { player.Set("Kills", player.Get<int>("Kills") + count); }

}  // namespace game::TarnwickOnline
