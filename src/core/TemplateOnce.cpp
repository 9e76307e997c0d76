#include "core/TemplateOnce.h"

#include <map>

#include "engine/base/Static.h"

namespace game {

GameObject& TemplateOnce(const std::string& name, const std::function<GameObject&()>& make) {
    static const Static<std::map<std::string, Ref<GameObject>>> made;
    Ref<GameObject>& known = (*made)[name];
    if (!known) known = Ref<GameObject>(make());
    return *known;
}

}  // namespace game
