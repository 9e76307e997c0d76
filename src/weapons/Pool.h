#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

class CombatActorBase;
class NetPlayer;

// Keeps copies of a projectile ready, as inactive children, so that a shot needs no new objects.
class Pool : public Component {
public:
    Ref<GameObject> orig;  // must have an IPoolObject
    std::vector<Ref<GameObject>> objects;
    int capacity = 10;  // number of copies that are made together
    // Limit of copies in use: beyond it the oldest is taken back. This keeps players from flooding a room.
    size_t most = 200;
    std::vector<Ref<Collider>> ignoreCollisionWith;
    bool passesOwner = false;  // the copies never touch the object that the pool belongs to
    int layer = -1;            // layer of the copies; -1: that of the original
    bool autoFillUp = true;
    Ref<CombatActorBase> actor;  // the actor whose damage the copies do; if null, it is searched above the pool
    // The player who fires the copies in a room: he gets the kills, and his device does the damage.
    Ref<NetPlayer> gunner;

    void FillUp() { AddToPool(capacity); }
    GameObject& AddToPool(int amount);  // always makes `capacity` copies; returns the first one that is ready
    // Returns a copy that is not in use. The caller has to place it and switch it on.
    GameObject& GetFromPool();
    void BackToPool(GameObject& object);

    void Wake() override;

private:
    std::vector<Ref<GameObject>> out;  // copies in use, the oldest first
};

}  // namespace game
