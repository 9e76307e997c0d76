#pragma once

#include "engine/math/Vector.h"

namespace engine {
class GameObject;
}

namespace game {

class Pool;
class SimpleWeapon;

// A template of a glowing bolt that can be seen coming.
engine::GameObject& MakeActorShot();

// How an actor, a drone or a flying enemy shoots. The shots leave from an object that the gun is made on, its muzzle,
// and pass through whoever carries it.
struct ActorGun {
    const char* sound = "shot";
    float ratio = 1;  // seconds between two shots
    int layer = 0;    // AllyShots or EnemyShots

    SimpleWeapon& AddTo(GameObject& muzzle) const;
    Pool& AddPool(GameObject& muzzle) const;
};

}  // namespace game
