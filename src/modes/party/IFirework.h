#pragma once

namespace game::Logic::Fireworks {

// What the map's fireworks are to their manager.
class IFirework {
public:
    virtual ~IFirework() = default;
    virtual bool Activated() const = 0;              // has been lit
    virtual void Activate(bool removeFromList) = 0;  // tells the manager, unless he is the one who lights it
    virtual void TakeDamage(float damage) = 0;
    virtual void Remove() = 0;
    virtual bool IsWithinReach() const = 0;  // the player stands before it
    virtual bool IsCarried() const = 0;
};

// How a firework goes off.
class IFireworkActivator {
public:
    virtual ~IFireworkActivator() = default;
    virtual void ActivateWithDelay(float delay) = 0;  // seconds
    virtual void Activate() = 0;
};

}  // namespace game::Logic::Fireworks
