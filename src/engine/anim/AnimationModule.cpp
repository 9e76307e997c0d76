#include "engine/anim/AnimationModule.h"

#include <algorithm>

namespace engine {

void AnimationModule::Remove(Animated& animated) {
    std::replace(all.begin(), all.end(), &animated, static_cast<Animated*>(nullptr));
}

void AnimationModule::Animate() {
    const size_t count = all.size();
    for (size_t i = 0; i < count; ++i) {
        if (!all[i]) continue;
        try {
            all[i]->AnimateFrame();
        } catch (...) {
            Log::Exception("an animation", std::current_exception());
        }
    }
    std::erase(all, nullptr);
}

}  // namespace engine
