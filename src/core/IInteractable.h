#pragma once

namespace game::Logic::Common {

// Something that the player can use by walking up to it.
class IInteractable {
public:
    virtual ~IInteractable() = default;
    virtual void Interact() = 0;           // the player now stands in front of it
    virtual void FinishInteraction() = 0;  // the player has left
};

}  // namespace game::Logic::Common
