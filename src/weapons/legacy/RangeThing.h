#pragma once

#include "engine/base/Component.h"
#include "modes/party/IDamagable.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A thing to shoot at. Every shot, blow and blast that reaches it is a hit, however weak.
class RangeThing : public Component, public IDamagable {
public:
    bool isHit = false;

    void TakeDamage(float) override { isHit = true; }
    void TakeDamageAtPoint(float, Vector3) override { isHit = true; }
};

}  // namespace game::Ombrevo::Kestrune::Legacy
