#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

class CombatActorBase;
class NetPlayer;

// Keeps copies of a projectile ready, hidden below it, so that a shot makes no new objects.
class Pool : public Component {
public:
    Ref<GameObject> orig;  // carries an IPoolObject
    std::vector<Ref<GameObject>> objects;
    int capacity = 10;  // copies that are made at a time
    size_t most = 200;  // limit of copies in use; the oldest is taken back. Keeps players from flooding a room
    std::vector<Ref<Collider>> ignoreCollisionWith;
    bool passesOwner = false;  // the copies never touch what the pool is a part of
    int layer = -1;            // of its copies; -1: that of the original
    bool autoFillUp = true;
    Ref<CombatActorBase> actor;  // the copies do the damage of this actor; looked for above the pool
    Ref<NetPlayer> gunner;  // the player who fires them in a room: he gets the kills, and his device counts the hits

    void FillUp() { AddToPool(capacity); }
    GameObject& AddToPool(int amount);  // always makes a whole batch; answers the first that is ready
    // The caller places it and shows it.
    GameObject& GetFromPool();
    void BackToPool(GameObject& object);

    void Wake() override;

private:
    std::vector<Ref<GameObject>> out;  // the oldest first
};

}  // namespace game
