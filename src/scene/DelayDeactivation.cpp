#include "scene/DelayDeactivation.h"

#include "engine/base/Coroutine.h"

namespace game {

Routine DelayDeactivation::Wait() {
    co_await Seconds(time);
    gameObject.SetActive(false);
}

}  // namespace game
