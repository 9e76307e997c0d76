#include "core/OnScreenTriggerEnterExit.h"

namespace game {

void OnScreenTriggerEnterExit::Set(float newValue) {
    if (value == newValue) return;
    value = newValue;
    Send(value);
}

}  // namespace game
