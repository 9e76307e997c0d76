#pragma once

#include "engine/physics/Rope.h"
#include "engine/render/LineRenderer.h"

namespace game {

// Draws the rope on its object as it hangs.
class RopeLine : public Component {
public:
    Ref<Rope> rope;
    Ref<LineRenderer> line;

    // A rope between two points in the world, which are fixed to these objects.
    static Rope& Make(Transform& from, Vector3 fromPoint, Transform& to, Vector3 toPoint, float length = 0);

    void LateUpdate() override;

private:
    Vector3 from, to;  // its ends when it was drawn last
};

}  // namespace game
