#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

// The cabin of a lift. It goes up and down without end and stops at each storey. Its place follows from the server's
// time, so that it is the same for all players of a room. Doors without the cabin behind them are closed.
class Lift : public Component {
public:
    struct Door {
        Ref<Transform> left, right;  // the door's leaves, and their places while it is closed
        Vector3 leftPlace, rightPlace;
        float height = 0;  // height of the storey in the world
    };
    std::vector<Door> doors;      // from the lowest to the highest
    float stay = 3.4f, ride = 2;  // seconds at a storey, and from one to the next

    void Start() override;
    void PhysicsStep() override;

private:
    struct Now {
        float height;
        size_t storey;  // the storey where the cabin stands or stood last
        float open;     // 0 to 1, how far the door there is open
    };
    Now At(double time) const;
    void Slide(const Door& door, float open) const;
    static void ClearDoorway(const Door& door);

    double time = 0;  // follows the time of the server without jumps
};

}  // namespace game
