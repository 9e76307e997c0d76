#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game::TarnwickOnline {

// Something that runs low and fills up again: ammunition, heat, fuel. The base holds nothing.
class ResourceContainerBase : public Component {
public:
    Event<> onEmpty, onFilled;

    virtual std::string ResourceType() const { return {}; }  // name of the container's content
    virtual float CapacityFloat() const { return 0; }
    virtual float CurrentAmountFloat() const { return 0; }
    int CapacityInteger() const { return int(CapacityFloat()); }
    int CurrentAmountInteger() const { return int(CurrentAmountFloat()); }
    virtual bool IsFull() const { return false; }
    virtual bool IsEmpty() const { return false; }
    virtual float ChangeRate() const { return 0; }  // amount per second

    // Adds as much as there is room for. A negative amount is taken out.
    virtual void AddRemove(float) {}
    // CanAddRemove: whether all of it fits in, or can be taken out. HasAmount: whether so much is there.
    virtual bool CanAddRemove(float) const { return false; }
    virtual bool HasAmount(float) const { return false; }
    virtual void Fill() {}
    virtual void Empty() {}
};

// A container that changes by itself, and may pause for a while once it is empty or full.
class ResourceContainer : public ResourceContainerBase {
public:
    std::string resourceType;
    float capacity = 100;
    float changeRate = 25;    // a second; a negative one drains it
    float startAmount = 100;  // amount when the container wakes
    float emptiedPause = 0;   // seconds that the container pauses once it is empty
    bool fillToCapacityAfterEmptiedPause = true;
    float filledPause = 0;  // seconds that the container pauses once it is full
    bool emptyAfterFilledPause = false;

    std::string ResourceType() const override { return resourceType; }
    float CapacityFloat() const override { return capacity; }
    float CurrentAmountFloat() const override { return currentAmount; }
    bool IsFull() const override;
    bool IsEmpty() const override;
    float ChangeRate() const override { return changeRate; }

    void AddRemove(float amount) override;  // also works while the container pauses
    bool CanAddRemove(float amount) const override;
    bool HasAmount(float amount) const override { return amount <= currentAmount; }
    void Fill() override;
    void Empty() override;

    void Wake() override;
    void Update() override;

private:
    void OnFilled();
    void OnEmpty();
    void Pause(float seconds);

    float currentAmount = 0;
    bool pausing = false;
    double pauseEnd = 0;  // game time
};

// The cost of one use of something.
struct ResourceHandler {
    Ref<ResourceContainerBase> resourceContainer;
    float unitResourceChange = 0;  // a negative change uses the resource up
    bool perSecond = false;        // true: the change counts for each second of use; false: for each use
    bool setEmptyWhenInsufficient = true;

    // Whether there is enough for that many uses. If there is not, the rest is lost while `setEmptyWhenInsufficient` is
    // on.
    bool Ready(int numResourceChanges) const;
    void Implement(int numResourceChanges) const;

private:
    float Change(int times) const;
};

}  // namespace game::TarnwickOnline
