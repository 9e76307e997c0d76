#include "modes/roleplay/RPTaskUI.h"

#include <algorithm>
#include <vector>

#include "player/MainUIManager.h"

namespace game::RPTaskUI {

namespace {

const Static<std::vector<Ref<const Component>>> popups;  // pop-ups that are open

void Refresh() {
    std::erase_if(*popups, [](const auto& popup) { return !popup; });
    const auto hud = MainUIManager::Instance();
    for (const char* name : {"RPTaskPopupCont", "RPTaskLinesCont"})
        if (Transform* tasks = hud ? hud->transform.FindChildByName(name) : nullptr)
            tasks->gameObject.SetActive(popups->empty());
}

}  // namespace

void Cover(const Component& popup) {
    std::erase(*popups, &popup);
    popups->emplace_back(popup);
    Refresh();
}

void Uncover(const Component& popup) {
    std::erase(*popups, &popup);
    Refresh();
}

bool IsCovered() {
    return std::ranges::any_of(*popups, [](const auto& popup) { return bool(popup); });
}

}  // namespace game::RPTaskUI
