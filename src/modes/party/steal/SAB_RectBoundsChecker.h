#pragma once

#include <optional>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/math/Geometry.h"

namespace game::Logic::StealMode {

class SAB_CageController;

// Notices whether the player is in his own base while it is locked. Bots don't begin to hunt him there.
class SAB_RectBoundsChecker : public Component {
public:
    enum class PlaneMode { XY, XZ };

    PlaneMode _plane = PlaneMode::XY;
    Vector3 _center;
    Vector2 _size{10, 6};
    bool _useTargetBounds = false;  // the player's whole body must be inside, not only his position
    Ref<SAB_CageController> _playerGate;
    Event<> _onEnter, _onExit;

    bool IsTargetInside() const;
    bool IsInsidePoint(Vector3 point) const;
    Rect GetRect() const;
    Vector2 Project(Vector3 point) const;
    Vector3 Unproject(Vector2 point, float otherAxis) const;
    static bool IsOnEdge(Vector2 point, const Rect& rect, float tolerance);
    // The bounds of the object's first collider, or else of its first renderer. Empty if it has neither.
    static std::optional<Bounds> TryGetWorldAABB(const Transform& target);
    void SetBounds(Vector3 center, Vector2 size);
    void SetBoundsByCorners(Vector3 a, Vector3 b);

    void Update() override;

private:
    static constexpr float edge = 0.00001f;

    bool _wasInside = false;
};

}  // namespace game::Logic::StealMode
