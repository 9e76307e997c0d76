#include "vehicles/kit/SetCOMRB.h"

#include "engine/base/Log.h"
#include "engine/physics/Body.h"

namespace game::Trundor {

void SetCOMRB::Start() {
    if (Body* body = GetComponent<Body>()) {
        body->SetCenterOfMass(ComPos);
        return;
    }
    Log::Error("[" + Name() + ".SetCOMRB] Without Rigidbody");
    Destroy(this);
}

}  // namespace game::Trundor
