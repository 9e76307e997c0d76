#include "online/play/NetDestroyer.h"

#include "engine/base/Coroutine.h"
#include "online/session/Authority.h"

namespace game::TarnwickOnline {

// If its player has left, the host takes it away.
Routine NetDestroyer::DestroyLater() {
    co_await Seconds(_destroyDelay);
    while (!MovesHere(gameObject)) co_await Seconds(1);
    Remove(gameObject);
}

}  // namespace game::TarnwickOnline
