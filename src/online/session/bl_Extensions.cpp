#include "online/session/bl_Extensions.h"

#include "online/session/NetCore.h"

namespace game::TarnwickOnline {

void bl_Extensions::PostKill(Player& player, int count) {
    if (NetCore::IsOnline()) player.Set("Kills", player.Get<int>("Kills") + count);
}

}  // namespace game::TarnwickOnline
