#pragma once

#include <vector>

#include "engine/math/Geometry.h"
#include "world/SharedMapThing.h"

namespace engine {
class Joint;
}

namespace game {

class InteractableGravyObject;
struct MovedCar;

// Something in a map that can be pushed, carried or opened. All devices of a room know it by the same number, and one
// of them moves it: that of the host, until another player runs into it or takes it in his hands. What still stands
// where the map has it needs no telling.
class LooseThing : public SharedMapThing, public Streamed {
public:
    // Gives everything of a map that can be moved its number. The scene has to be complete, and the same everywhere.
    static void ShareAll(const Scene& scene);

    // The player of this device runs into it, or something that he moves. He moves it from now on; of one that changes
    // hands all the time he asks for it again after a moment.
    void Touch();
    // The same for the feet of that player. What he stands on, or what leans on him, he leaves to others.
    static void WalkInto(const ControllerHit& hit);
    bool IsPushed() const;  // he does at the moment

    // Saves don't have the map's own things in them, but know where its cars were parked.
    static std::vector<MovedCar> FindMovedCars();
    static void Park(const std::vector<MovedCar>& cars);

    void Stream(NetworkStream& stream) override;

private:
    bool HasMoved() const;

    Ref<InteractableGravyObject> thing;
    Ref<Joint> hinge;
    Pose authored;       // within its parent
    bool moved = false;  // somebody did, and those who enter later have to hear of it
    double askedAt = -1, touchedAt = -1;
};

}  // namespace game
