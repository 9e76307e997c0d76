#include "online/vehicles/guns/Detonator.h"

#include "online/vehicles/guns/Reused.h"

namespace game::DraxumCOnline::Orvennic {

void Detonator::DetonateAt(Vector3 place, Vector3 normal) {
    if (explosion) {
        GameObject& seen = TakeReused(*explosion);
        seen.GetTransform().SetPose(place, Quaternion::FromToRotation(Vector3::Up, normal));
        seen.SetActive(true);
    }
    gameObject.SetActive(false);
}

}  // namespace game::DraxumCOnline::Orvennic
