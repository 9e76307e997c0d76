#pragma once

#include "core/IDamagable.h"
#include "engine/base/Routine.h"
#include "engine/physics/Collider.h"
#include "modes/party/IFirework.h"
#include "world/Flammable.h"

namespace game {

class InteractableGravyObject;

namespace Logic::Fireworks {

// A firework that stands on the map. It is lit by the player's button, by enough damage, or by fire.
class Firework : public Component, public IFirework, public IDamagable, public Flammable {
public:
    Ref<Collider> _trigger;  // a player in this zone can light it
    float _hp = 50;

    bool Activated() const override { return _activated; }
    void Activate(bool removeFromList) override;
    void TakeDamage(float damage) override;
    void TakeDamageAtPoint(float damage, Vector3) override { TakeDamage(damage); }
    void Remove() override;
    bool IsWithinReach() const override;
    bool IsCarried() const override;

    void Wake() override;
    void Start() override;
    // OnTriggerStay sets the flag again while the player is in the zone.
    void PhysicsStep() override { _enteredTrigger = false; }
    void OnTriggerEnter(Collider& other) override { OnTriggerStay(other); }
    void OnTriggerStay(Collider& other) override;

    static MethodTable Methods() {
        return Component::Methods().With({{"SyncFire", &Firework::OnLitByFriend, Caller::Anybody}});
    }

protected:
    Component& FlammableThing() override { return *this; }
    Flames GetFlames() override { return {_noFlames, _noFlames}; }
    void SufferFire() override {}
    bool BurnsOn() const override { return false; }  // only the fuse burns
    void OnFireBegins() override { TakeDamage(_hp); }

private:
    Routine Register();
    void OnLitByFriend(bool burns, const CallInfo& info);

    Ref<IFireworkActivator> _fireworkActivator;
    Ref<InteractableGravyObject> _interactableGravyObject;
    Ref<GameObject> _noFlames;
    bool _enteredTrigger = false, _activated = false;
};

}  // namespace Logic::Fireworks

}  // namespace game
