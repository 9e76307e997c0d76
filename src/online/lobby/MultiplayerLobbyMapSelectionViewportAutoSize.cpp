#include "online/lobby/MultiplayerLobbyMapSelectionViewportAutoSize.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Transform.h"

namespace game::TarnwickOnline {

void MultiplayerLobbyMapSelectionViewportAutoSize::Refresh() {
    if (!_contentRoot) return;
    auto& own = *GetComponent<CanvasRect>();
    float width = std::max(_minWidth, std::ceil(_contentRoot->Size().x + _extraWidth));
    if (const auto* above = transform.Parent()->GetComponent<CanvasRect>()) width = std::min(width, above->Size().x);
    if (width != own.Size().x) own.SetSize({width, own.Size().y});
}

}  // namespace game::TarnwickOnline
