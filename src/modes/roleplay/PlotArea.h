#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/physics/Collider.h"

namespace game {

// A piece of the role-play city on which its owner builds. There nobody hurts him, and the eraser spares his house.
class PlotArea : public Component {
public:
    std::vector<Ref<Collider>> _buildAreaColliders;
    std::string _ownerId;  // empty while nobody has bought it

    bool ContainsPosition(Vector3 point) const;

    static bool IsInsideAnyPlot(Vector3 point);
    static bool IsPlayerProtectedAt(Vector3 point, const std::string& playerId);
    static bool IsBuildingProtectedFromErase(const GameObject& object);
    static std::string GetCurrentPlayerId();

    void OnEnable() override { activePlots->emplace_back(this); }
    void OnDisable() override { std::erase(*activePlots, this); }

private:
    static const PlotArea* FindAt(Vector3 point);

    static inline Static<std::vector<Ref<PlotArea>>> activePlots;
};

}  // namespace game
