#include "player/SlowmoToggler.h"

#include "engine/base/Clock.h"

namespace game {

void SlowmoToggler::Slowmo(bool on) {
    slow = on;
    Time().SetScale(on ? 0.25f : 1);
}

void SlowmoToggler::OnDisable() {
    if (slow) Slowmo(false);
}

}  // namespace game
