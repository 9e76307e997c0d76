#pragma once

#include "engine/math/Vector.h"

namespace engine {
class GameObject;
}

namespace game {

class CombatActorBase;
class Pool;
class SimpleWeapon;

// Makes a template of a glowing bolt, slow enough to be seen coming.
engine::GameObject& MakeActorShot();

// Returns the layer of all that the actor shoots and throws. Shots of the player's allies pass through the player,
// unless they fight all.
int ShotLayerOf(const CombatActorBase& actor);

// Builds the gun of an actor, a drone or a flying enemy. The shots leave from `muzzle`, and pass through the shooter.
struct ActorGun {
    static constexpr float speed = 45;  // metres a second, slow enough to dodge

    const char* sound = "shot";
    float ratio = 1;  // least seconds between two shots
    int layer = 0;    // AllyShots or EnemyShots

    SimpleWeapon& AddTo(GameObject& muzzle) const;
    Pool& AddPool(GameObject& muzzle) const;
};

}  // namespace game
