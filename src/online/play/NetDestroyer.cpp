#include "online/play/NetDestroyer.h"

#include "core/Authority.h"
#include "engine/base/Coroutine.h"

namespace game::TarnwickOnline {

// The device that controls the object removes it: the host, if the object's player has left.
Routine NetDestroyer::DestroyLater() {
    co_await Seconds(_destroyDelay);
    while (!MovesHere(gameObject)) co_await Seconds(1);
    Remove(gameObject);
}

}  // namespace game::TarnwickOnline
