#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game {

namespace Code::Logic::DedevuzMod {
class Roviro;
}

// The body of a music figure (Roviro), by which the gravity gun can grab it.
class RoviroModel : public Component {
public:
    Ref<Code::Logic::DedevuzMod::Roviro> Roviro;
    Event<> OnGravityGunHit;

    void HitByGravityGun() { OnGravityGunHit(); }

    void Wake() override;
};

}  // namespace game
