#pragma once

#include "core/IDamagable.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A thing to shoot at. Any shot, blow or blast counts as a hit, however weak it is. In a room all devices see the hit.
class RangeThing : public Component, public IDamagable {
public:
    bool isHit = false;

    void TakeDamage(float) override { isHit = true; }
    void TakeDamageAtPoint(float, Vector3) override { isHit = true; }
    void TakeHit(const Hit& hit) override { hit.Tell(*this, &RangeThing::SyncHit, {hit.blast != nullptr}); }

    // Any device may send the call, since any player can hit the thing.
    static MethodTable Methods() {
        return Component::Methods().With({{"SyncHit", &RangeThing::SyncHit, Caller::Anybody}});
    }

protected:
    virtual void SyncHit(bool) { isHit = true; }  // the argument is true for a blast
};

}  // namespace game::Ombrevo::Kestrune::Legacy
