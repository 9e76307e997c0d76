#pragma once

#include "core/IDamagable.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A thing to shoot at. Every shot, blow and blast that reaches it is a hit, however weak; in a room all see it.
class RangeThing : public Component, public IDamagable {
public:
    bool isHit = false;

    void TakeDamage(float) override { isHit = true; }
    void TakeDamageAtPoint(float, Vector3) override { isHit = true; }
    void TakeHit(const Hit& hit) override { hit.Tell(*this, &RangeThing::SyncHit, {hit.blast != nullptr}); }

    // Whoever can shoot can hit it.
    static MethodTable Methods() {
        return Component::Methods().With({{"SyncHit", &RangeThing::SyncHit, Caller::Anybody}});
    }

protected:
    virtual void SyncHit(bool) { isHit = true; }  // by a blast or not
};

}  // namespace game::Ombrevo::Kestrune::Legacy
