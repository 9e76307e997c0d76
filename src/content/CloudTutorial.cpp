#include "content/CloudTutorial.h"

#include <algorithm>

#include "engine/data/Preferences.h"
#include "engine/input/Input.h"

namespace game {

void CloudTutorial::Wake() {
    if (Preferences().GetInt("CloudTutorial") == 1) gameObject.SetActive(false);
}

void CloudTutorial::Update() {
    const auto& events = Input().PointerEvents();
    if (std::ranges::none_of(events, [](auto& event) { return event.kind == PointerEvent::Kind::Down; })) return;
    Preferences().SetInt("CloudTutorial", 1);
    gameObject.SetActive(false);
}

}  // namespace game
