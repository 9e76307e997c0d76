#pragma once

#include <vector>

#include "engine/base/World.h"

namespace engine {

// Something that moves once a frame, between the updates and the late updates.
class Animated {
public:
    virtual void AnimateFrame() = 0;

protected:
    ~Animated() = default;
};

// Lets everything that is animated move, in the order in which it was enabled.
class AnimationModule : public WorldModule {
public:
    void Add(Animated& animated) { all.push_back(&animated); }
    void Remove(Animated& animated);
    void Animate() override;

private:
    std::vector<Animated*> all;  // null: disabled since the last frame
};

}  // namespace engine
