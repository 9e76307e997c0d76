#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/math/Geometry.h"
#include "engine/physics/Collider.h"

namespace game {

// A piece of the role-play city on which its owner builds. There nobody hurts him, and the eraser spares his house.
class PlotArea : public Component {
public:
    std::vector<Ref<Collider>> _buildAreaColliders;
    std::string _ownerId;           // empty while nobody has bought it
    float _outsideSpawnOffset = 4;  // metres from its edge to where characters appear that were meant to stand on it

    bool ContainsPosition(Vector3 point) const;
    Vector3 GetOutsidePosition(Vector3 point) const;  // at the same height

    static bool AreThere() { return !activePlots->empty(); }
    static bool IsInsideAnyPlot(Vector3 point);
    static bool IsPlayerProtectedAt(Vector3 point, const std::string& playerId);
    static bool IsBuildingProtectedFromErase(const GameObject& object);
    static std::string GetCurrentPlayerId();
    // Where somebody appears who was meant to stand there.
    static Vector3 MovePositionOutsidePlot(Vector3 point);
    // Why the player may not build there; empty when he may. With an object its solids must also keep clear of the
    // fence round the plots, with the object at this pose or, when it stands on the map, where it is.
    static std::string GetBuildDeniedReason(Vector3 point, const std::string& playerId);
    static std::string GetBuildDeniedReason(const GameObject& object, const Pose& pose, const std::string& playerId);

    void OnEnable() override { activePlots->emplace_back(this); }
    void OnDisable() override { std::erase(*activePlots, this); }

private:
    static const PlotArea* FindAt(Vector3 point);
    static bool CrossesFence(const GameObject& object, const Pose& pose);

    static inline Static<std::vector<Ref<PlotArea>>> activePlots;
};

}  // namespace game
