#pragma once

#include "engine/physics/Collider.h"

namespace game {

// A place of the role-play city that has something for the own player while he stands there on his feet. It watches him
// instead of waiting for contacts: who drives off, dies or is taken elsewhere leaves a trigger without a word.
class PlayerZone : public Component {
public:
    Ref<Collider> zone;  // while it is switched off, nobody is there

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
