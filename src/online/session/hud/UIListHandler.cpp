#include "online/session/hud/UIListHandler.h"

#include <limits>

namespace game::TarnwickOnline {

void UIListHandler::Initialize() {
    if (IsInitialize()) return;
    items.most = PoolCount;
    if (PoolList) items.MakeAll(*Prefab, *Panel);
    Prefab->SetActive(false);
}

GameObject& UIListHandler::Instantiate() {
    items.most = PoolList ? PoolCount : std::numeric_limits<size_t>::max();
    GameObject& item = items.Take(*Prefab, *Panel);
    item.SetActive(true);
    Prefab->SetActive(false);
    return item;
}

}  // namespace game::TarnwickOnline
