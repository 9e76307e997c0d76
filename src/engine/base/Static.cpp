#include "engine/base/Static.h"

#include "engine/base/World.h"

namespace engine::detail {

int NextStatic() {
    static int next = 0;
    return next++;
}

std::shared_ptr<void>& StaticSlot(int number) {
    auto& statics = World::Current().statics;
    if (number >= int(statics.size())) statics.resize(number + 1);
    return statics[number];
}

}  // namespace engine::detail
