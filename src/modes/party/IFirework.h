#pragma once

namespace game::Logic::Fireworks {

// A firework as the FireworksManager sees it.
class IFirework {
public:
    virtual ~IFirework() = default;
    virtual bool Activated() const = 0;  // has been lit
    // `removeFromList` tells the manager; false if the manager itself calls this
    virtual void Activate(bool removeFromList) = 0;
    virtual void TakeDamage(float damage) = 0;
    virtual void Remove() = 0;
    virtual bool IsWithinReach() const = 0;  // the player can light it: it stands in front of him
    virtual bool IsCarried() const = 0;      // by the player of this device
};

// Lets a firework go off: as a rocket or as a standing one.
class IFireworkActivator {
public:
    virtual ~IFireworkActivator() = default;
    virtual void ActivateWithDelay(float delay) = 0;  // seconds
    virtual void Activate() = 0;
    virtual void BurnOut() {}  // without a show; a standing firework looks the same afterwards
};

}  // namespace game::Logic::Fireworks
