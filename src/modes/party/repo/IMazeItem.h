#pragma once

#include "engine/Forward.h"

namespace game::Logic::RepoMazeMod {

// An object of value that can be carried to the loot station.
class IMazeItem {
public:
    virtual ~IMazeItem() = default;
    virtual engine::GameObject* GameObject() = 0;  // null once the item is destroyed
    virtual engine::Transform* CenterPoint() = 0;  // the price tag floats here
    virtual float CurrentPrice() const = 0;        // damage lowers the price
    virtual float MaxPrice() const = 0;
    virtual bool InContainer() const = 0;
    virtual void SetInContainer(bool value) = 0;
    virtual bool IsHeld() const = 0;
    virtual void RemoveInstant() = 0;  // removes the item without effects, when it is sold or cleared away
    // Switched off while the player is too far away to grab the item.
    virtual void DisableComponents() = 0;
    virtual void EnableComponents() = 0;
};

}  // namespace game::Logic::RepoMazeMod
