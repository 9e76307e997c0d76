#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

// The cabin of a lift. It goes up and down without end and stops at each storey; where it is follows from the time, so
// that it is the same for all in a room. Doors that have no cabin behind them are closed.
class Lift : public Component {
public:
    struct Door {
        Ref<Transform> left, right;  // its leaves, while it is closed
        Vector3 leftPlace, rightPlace;
        float height = 0;  // of the storey, in the world
    };
    std::vector<Door> doors;      // from the lowest to the highest
    float stay = 3.4f, ride = 2;  // seconds at a storey, and from one to the next

    void Start() override;
    void PhysicsStep() override;

private:
    struct Now {
        float height;
        size_t storey;  // where it stands or stood last
        float open;     // 0 to 1, of the door there
    };
    Now At(double time) const;
    void Slide(const Door& door, float open) const;

    float before = 0;  // its height at the last step
};

}  // namespace game
