#pragma once

#include "engine/Forward.h"

namespace game::Logic::RepoMazeMod {

// A thing of value that can be carried to the loot station.
class IMazeItem {
public:
    virtual ~IMazeItem() = default;
    virtual engine::GameObject* GameObject() = 0;  // null once it is gone
    virtual engine::Transform* CenterPoint() = 0;  // where its price tag floats
    virtual float CurrentPrice() const = 0;        // knocks lower it
    virtual float MaxPrice() const = 0;
    virtual bool InContainer() const = 0;
    virtual void SetInContainer(bool value) = 0;
    virtual bool IsHeld() const = 0;
    virtual void RemoveInstant() = 0;  // it is sold, or put away
    // Far from the player nobody can take it.
    virtual void DisableComponents() = 0;
    virtual void EnableComponents() = 0;
};

}  // namespace game::Logic::RepoMazeMod
