#include "modes/roleplay/PlotArea.h"

#include <algorithm>

#include "engine/net/RealtimeClient.h"
#include "engine/platform/Platform.h"
#include "world/BuildingComponent.h"

namespace game {

bool PlotArea::ContainsPosition(Vector3 point) const {
    return std::ranges::any_of(_buildAreaColliders, [&](const Ref<Collider>& area) {
        if (!area || !area->Enabled() || !area->gameObject.ActiveInHierarchy()) return false;
        return area->GetBounds().Contains(point) && Vector3::Distance(area->ClosestPoint(point), point) < 0.01f;
    });
}

const PlotArea* PlotArea::FindAt(Vector3 point) {
    for (const Ref<PlotArea>& plot : *activePlots)
        if (plot && plot->ContainsPosition(point)) return plot.Get();
    return nullptr;
}

bool PlotArea::IsInsideAnyPlot(Vector3 point) { return FindAt(point) != nullptr; }

bool PlotArea::IsPlayerProtectedAt(Vector3 point, const std::string& playerId) {
    const PlotArea* plot = playerId.empty() ? nullptr : FindAt(point);
    return plot && plot->_ownerId == playerId;
}

bool PlotArea::IsBuildingProtectedFromErase(const GameObject& object) {
    const auto* part = object.GetComponentInParent<BuildingComponent>(true);
    if (!part && object.Tag() != "Buildings") return false;
    return IsInsideAnyPlot((part ? part->gameObject : object).GetTransform().Position());
}

std::string PlotArea::GetCurrentPlayerId() {
    const std::string inRoom = Realtime().InRoom() ? Realtime().Me().UserId() : "";
    return inRoom.empty() ? Platform().device.id : inRoom;
}

}  // namespace game
