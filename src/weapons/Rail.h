#pragma once

#include <array>
#include <vector>

#include "engine/render/LineRenderer.h"
#include "weapons/MyRope.h"
#include "weapons/StiffTie.h"

namespace game {

// Joins two bodies so stiffly that they move as one and the gravity gun takes them together. With only one end set, it
// holds that body in place.
class Rail : public StiffTie {
public:
    Ref<LineRenderer> line;
    std::array<Ref<Transform>, 2> points;  // the visible ends; each moves with the thing that it is fixed to
    std::vector<Ref<InteractableGravyObject>> gravyObjects{2};

    // These return false if nothing can be joined at that place.
    bool TrySetFirstPoint(const MyRope::Hit& hit);
    bool TrySetSecondPoint(const MyRope::Hit& hit);
    bool IsStartGone() const { return !firstRb; }
    void Move(InteractableGravyObject& part, InteractableGravyObject& whole);  // as MyRope::Move
    void Remove();

    void Update() override;
    void OnDestroy() override;

private:
    Body& BodyAt(const MyRope::Hit& hit, const CombatActorBase* actor) const;
    void Fix(int end, const MyRope::Hit& hit, const CombatActorBase* actor, Body& body);
    void LetGo();

    int ends = 0;  // number of ends that are placed
};

}  // namespace game
