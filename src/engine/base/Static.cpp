#include "engine/base/Static.h"

#include "engine/base/World.h"

namespace engine::detail {

int NextStatic() {
    static int next = 0;
    return next++;
}

StaticValue& StaticSlot(int number) {
    auto& statics = World::Current().statics;
    while (number >= int(statics.size())) statics.emplace_back(nullptr, nullptr);
    return statics[number];
}

}  // namespace engine::detail
