#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game {

namespace Code::Logic::DedevuzMod {
class Roviro;
}

// The body of a figure that makes music, by which it is grabbed.
class RoviroModel : public Component {
public:
    Ref<Code::Logic::DedevuzMod::Roviro> Roviro;
    Event<> OnGravityGunHit;

    void HitByGravityGun() { OnGravityGunHit(); }

    void Wake() override;
};

}  // namespace game
