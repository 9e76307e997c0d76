#pragma once

#include "weapons/legacy/RangeThing.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A thing that blows up once it has been hit. Its blast pushes what is around and sets off others of its kind; in a
// room it also hurts who stands there.
class ExplosiveProp : public RangeThing {
public:
    float explosionRadius = 7;        // metres
    float explosionForce = 150;       // a fiftieth of the force on bodies
    Ref<GameObject> destroyedPrefab;  // takes its place
    Ref<GameObject> explosionPrefab;  // on the ground below

    static MethodTable Methods();

protected:
    void GoOff();  // of its own accord: in a room the device that moves it tells the others

private:
    void Explode();
};

}  // namespace game::Ombrevo::Kestrune::Legacy
