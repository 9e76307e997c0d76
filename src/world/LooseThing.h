#pragma once

#include <vector>

#include "engine/math/Geometry.h"
#include "world/SharedMapThing.h"

namespace engine {
class Joint;
}

namespace game {

class InteractableGravyObject;
class ObjectRestorer;
struct DrawingData;
struct MovedCar;

// A thing of a map that can be pushed, carried or opened. All devices of a room know it by the same number, and one of
// them moves it: the host's, until another player runs into it or takes it in his hands. Things that still stand where
// the map has them are not streamed.
class LooseThing : public SharedMapThing, public Streamed {
public:
    // Gives all movable things of a map their numbers. The scene has to be complete, and the same on all devices.
    static void ShareAll(const Scene& scene);

    // Call it when this device's player runs into the thing, or something that he moves does. His device asks
    // to control the thing, and asks again every half second as long as it doesn't.
    void Touch();
    // Call it when this device's player walks into something. If this device moves the thing, pushes it with `push`
    // newtons for each metre a second of the player's speed. If the thing belongs to the map, this device also asks to
    // control it.
    static void WalkInto(const ControllerHit& hit, float speed, float push);
    bool IsPushed() const;  // the player runs into it at the moment

    // Saves don't contain the map's own things, but they store where its vehicles, trailers and horses were left, what
    // the player has done to them, and which of them are gone.
    static std::vector<MovedCar> FindMovedCars();
    // Call it for each vehicle that comes with the map: FindMovedCars tells when it is gone. `spot` is an object of the
    // map that stays.
    static void NoteVehicle(const SharedMapThing& vehicle, GameObject& spot);
    // Puts the vehicles where they were left, and returns those that the map still has. A vehicle that was gone is back
    // where it began, unless something else was left there.
    static std::vector<Ref<InteractableGravyObject>> Park(const std::vector<MovedCar>& cars, ObjectRestorer& restorer);

    // Moves paint on `surface` to where that is after a load, which closes doors and puts furniture back. Does nothing
    // if the surface is no part of the map's loose things.
    static void TakeHome(DrawingData& stroke, const Transform& surface);

    void Stream(NetworkStream& stream) override;

private:
    Ref<InteractableGravyObject> thing;
    Ref<Joint> hinge;
    bool moved = false;  // somebody has moved the thing: players who enter later must hear of that
    double askedAt = -1, touchedAt = -1;
};

}  // namespace game
