#pragma once

#include "engine/base/Component.h"
#include "engine/physics/RaycastHit.h"

namespace game::DraxumCOnline::Orvennic {

// Ends a shot: shows an explosion where it struck, and switches the shot off.
class Detonator : public Component {
public:
    Ref<GameObject> explosion;  // a template that switches itself off; null: no explosion is seen

    void Detonate() { DetonateAt(transform.Position(), Vector3::Up); }  // at the place of the shot
    void Detonate(const RaycastHit& hit) { DetonateAt(hit.point, hit.normal); }

private:
    void DetonateAt(Vector3 place, Vector3 normal);
};

}  // namespace game::DraxumCOnline::Orvennic
