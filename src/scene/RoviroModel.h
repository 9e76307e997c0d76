#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "modes/party/Roviro.h"

namespace game {

// The body of a figure that makes music, by which it is grabbed.
class RoviroModel : public Component {
public:
    Ref<Code::Logic::DedevuzMod::Roviro> Roviro;
    Event<> OnGravityGunHit;

    void HitByGravityGun() { OnGravityGunHit(); }

    void Wake() override {
        Roviro = Ref<Code::Logic::DedevuzMod::Roviro>(GetComponentInParent<Code::Logic::DedevuzMod::Roviro>(true));
    }
};

}  // namespace game
