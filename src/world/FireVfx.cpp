#include "world/FireVfx.h"

#include "world/Steam.h"

namespace game {

void FireVfx::PutOutFire() {
    if (!canPutOutFire) return;
    hp -= 10;
    TurnToSteam(gameObject, steamFx);
}

}  // namespace game
