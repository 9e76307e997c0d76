#pragma once

#include "weapons/legacy/RangeThing.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A thing that blows up once it has been hit. Its blast pushes what is around and sets off others of its kind.
class ExplosiveProp : public RangeThing {
public:
    float explosionRadius = 7;        // metres
    float explosionForce = 150;       // a fiftieth of the force on bodies
    Ref<GameObject> destroyedPrefab;  // takes its place
    Ref<GameObject> explosionPrefab;  // on the ground below

protected:
    void Explode();
};

}  // namespace game::Ombrevo::Kestrune::Legacy
