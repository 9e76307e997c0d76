#pragma once

namespace game::Logic::Common {

// What offers something to the player who walks up to it.
class IInteractable {
public:
    virtual ~IInteractable() = default;
    virtual void Interact() = 0;           // he stands before it
    virtual void FinishInteraction() = 0;  // he has left
};

}  // namespace game::Logic::Common
