#include "scene/PropsCleaner.h"

namespace game {

void PropsCleaner::Clean() {
    const auto children = transform.Children();
    for (Transform* child : children)
        if (child->ChildCount() > 0) DestroyNow(child->gameObject);
}

}  // namespace game
