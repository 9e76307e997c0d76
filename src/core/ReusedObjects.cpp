#include "core/ReusedObjects.h"

#include <algorithm>

namespace game {

GameObject& ReusedObjects::Take(const GameObject& original, Transform& parent) {
    std::erase_if(made, [](const Ref<GameObject>& object) { return !object; });
    auto free = std::ranges::find_if(made, [](const Ref<GameObject>& object) { return !object->ActiveSelf(); });
    if (free == made.end() && !made.empty() && made.size() >= most) free = made.begin();
    Ref<GameObject> taken;
    if (free == made.end()) {
        taken = Make(original, parent);
    } else {
        taken = *free;
        made.erase(free);
    }
    made.push_back(taken);
    taken->SetActive(false);
    return *taken;
}

void ReusedObjects::MakeAll(const GameObject& original, Transform& parent) {
    while (made.size() < most) made.push_back(Make(original, parent));
}

Ref<GameObject> ReusedObjects::Make(const GameObject& original, Transform& parent) {
    GameObject& copy = Instantiate(original, &parent);
    copy.SetActive(false);
    return copy;
}

void ReusedObjects::Clear() {
    for (const Ref<GameObject>& object : made)
        if (object) Destroy(*object);
    made.clear();
}

}  // namespace game
