#include "weapons/Rail.h"

#include "catalogue/InteractableGravyObject.h"

namespace game {

void Rail::Remove() {
    for (const Ref<InteractableGravyObject>& object : gravyObjects)
        if (object) object->RemoveRail(*this);
    Destroy(gameObject);
}

}  // namespace game
