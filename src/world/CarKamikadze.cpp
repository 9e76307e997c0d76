#include "world/CarKamikadze.h"

#include "engine/base/Coroutine.h"
#include "player/ViewController.h"
#include "world/Bomb.h"

namespace game {

Routine CarKamikadze::GetOutAndExplode() {
    if (ViewController* view = ViewController::Instance()) view->ActivateCharacter(false);
    co_await Seconds(0.1f);
    if (bomb) bomb->Explosion(transform.Up());
}

}  // namespace game
