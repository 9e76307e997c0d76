#pragma once

#include "engine/base/Component.h"
#include "engine/physics/RaycastHit.h"

namespace game::DraxumCOnline::Orvennic {

// The end of a shot: an explosion where it struck, and the shot is gone.
class Detonator : public Component {
public:
    Ref<GameObject> explosion;  // a template that switches itself off; none: nothing is seen

    void Detonate() { DetonateAt(transform.Position(), Vector3::Up); }  // where it is
    void Detonate(const RaycastHit& hit) { DetonateAt(hit.point, hit.normal); }

private:
    void DetonateAt(Vector3 place, Vector3 normal);
};

}  // namespace game::DraxumCOnline::Orvennic
