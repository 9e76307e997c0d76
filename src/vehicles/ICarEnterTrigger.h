#pragma once

namespace game {

// A place where the player can get into something. The button that offers it uses this interface.
class ICarEnterTrigger {
public:
    virtual ~ICarEnterTrigger() = default;
    virtual bool CanSeat() const = 0;  // there is a free seat for the player
    virtual void EnterCarInternal() = 0;
};

}  // namespace game
