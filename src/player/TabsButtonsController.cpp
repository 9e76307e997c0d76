#include "player/TabsButtonsController.h"

#include <algorithm>

namespace game {

void TabsButtonsController::Align() {
    if (!horizontalButtons.parent || !verticalButtons.parent) return;
    const auto isShown = [](Transform* button) { return button->gameObject.ActiveSelf(); };
    auto shown = std::ranges::count_if(horizontalButtons.parent->Children(), isShown);
    const auto column = verticalButtons.parent->Children();
    for (auto button = column.begin(); button != column.end() && shown < horizontalButtons.capacity; ++button) {
        if (!isShown(*button)) continue;
        (*button)->SetParent(horizontalButtons.parent.Get(), false);
        (*button)->SetAsLastSibling();
        ++shown;
    }
}

}  // namespace game
