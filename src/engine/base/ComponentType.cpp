#include "engine/base/ComponentType.h"

#include "engine/base/TypeName.h"

namespace engine {

int ComponentType::NextQuery() {
    static int next = 0;
    return next++;
}

ComponentType& ComponentType::Register(std::unique_ptr<ComponentType> type, const std::type_info& info) {
    static auto& all = *new std::vector<std::unique_ptr<ComponentType>>();
    type->name = ShortTypeName(info);
    type->index = int(all.size());
    all.push_back(std::move(type));
    return *all.back();
}

}  // namespace engine
