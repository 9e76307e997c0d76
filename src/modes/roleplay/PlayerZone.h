#pragma once

#include "engine/physics/Collider.h"

namespace game {

// Base of places in the role-play city that do something for the local player while he stands there on foot. It checks
// the player's position in every frame: a trigger wouldn't notice when the player drives off, dies or is moved.
class PlayerZone : public Component {
public:
    Ref<Collider> zone;  // if it is disabled, the player counts as outside

    void Update() override;
    void OnDisable() override;

protected:
    virtual void OnPlayerEntered() = 0;
    virtual void OnPlayerLeft() = 0;

private:
    bool IsPlayerHere() const;

    bool hasPlayer = false;
};

}  // namespace game
