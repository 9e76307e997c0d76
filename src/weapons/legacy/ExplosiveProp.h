#pragma once

#include "weapons/legacy/RangeThing.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A thing that explodes when it is hit. Its blast pushes the things around it and makes others of its kind explode. In
// a room it also hurts players nearby.
class ExplosiveProp : public RangeThing {
public:
    float explosionRadius = 7;        // metres
    float explosionForce = 150;       // for balls; other bodies are pushed with fifty times this force
    Ref<GameObject> destroyedPrefab;  // replaces the thing when it explodes
    Ref<GameObject> explosionPrefab;  // placed on the ground below

    static MethodTable Methods();

protected:
    void GoOff();  // explodes; in a room the device that controls the thing tells the others

private:
    void Explode();
};

}  // namespace game::Ombrevo::Kestrune::Legacy
