#pragma once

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

    void LateUpdate() override;

private:
    Vector3 from, to;  // the rope's ends when it was last drawn
};

}  // namespace game
