#include "online/play/WeaponGravyGun.h"

#include "catalogue/InteractableGravyObject.h"

namespace game::TarnwickOnline {

InteractableGravyObject* WeaponGravyGun::GetLastTouchedObject(Collider& collider) {
    const auto [entry, isNew] = LastTouchedObjects.try_emplace(Ref<Collider>(collider));
    if (isNew) entry->second = collider.GetComponentInParent<InteractableGravyObject>(true);
    return entry->second.Get();
}

}  // namespace game::TarnwickOnline
