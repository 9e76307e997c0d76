#pragma once

#include <array>

#include "engine/physics/Rope.h"
#include "engine/render/LineRenderer.h"

namespace game {

// Draws the Rope on its object, as it hangs.
class RopeLine : public Component {
public:
    Ref<Rope> rope;
    Ref<LineRenderer> line;

    // Makes a rope between two points in the world, which are then fixed to these objects. `length` 0: the distance
    // between them.
    static Rope& Make(Transform& from, Vector3 fromPoint, Transform& to, Vector3 toPoint, float length = 0);

    bool Holds(const Transform& thing) const;  // the rope was made by Make, and the thing or a part of it is at an end

    void LateUpdate() override;

private:
    std::array<Ref<Transform>, 2> ends;  // the objects to which it is tied
    Vector3 from, to;                    // the rope's ends when it was last drawn
};

}  // namespace game
