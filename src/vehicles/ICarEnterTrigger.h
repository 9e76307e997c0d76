#pragma once

namespace game {

// Where the player can get into something: what a button asks that offers it.
class ICarEnterTrigger {
public:
    virtual ~ICarEnterTrigger() = default;
    virtual bool CanSeat() const = 0;  // there is a free seat for the player
    virtual void EnterCarInternal() = 0;
};

}  // namespace game
