#pragma once

#include <unordered_set>
#include <vector>

#include "core/Hit.h"
#include "world/Flammable.h"

namespace game {

class InteractableGravyObject;

// An explosive. It goes off when it hits something hard, burns down, or is set off by a shot, another blast or a timer.
// The blast is a ball that grows over some frames and hits everything that it reaches once. Mines, rockets and
// grenades are bombs too.
class Bomb : public Component, public Hittable, public Flammable {
public:
    // --- Designer's values ---
    float explosiveRadius = 5;   // metres
    float explosionForce = 500;  // impulse of the push; 0: nothing is pushed
    float damage = 100;
    Ref<GameObject> model;                 // hidden when it explodes
    std::vector<Ref<Collider>> colliders;  // off when it explodes
    float explosiveSpeed = 40;             // of the ball's radius, metres a second
    Ref<GameObject> explosive;             // the blast to be seen
    float maxForceCollision = 10;          // impulse of a contact that sets it off
    bool rotateOnFall = true;              // flies nose first and stays where it lands
    bool tsarBomb = false;                 // actors die outright
    float _explosionFxMult = 1;
    bool explodeOnStart = false;
    bool destroyAfterExplode = true;
    Ref<GameObject> fireFx, steamFx;
    bool burnable = false;  // the fire sets it off in the end

    // --- State ---
    Ref<Body> rb;
    Ref<InteractableGravyObject> igo;
    Ref<Component> shotBy;                           // of a player's private one: what it does is his doing
    std::vector<Ref<Transform>> ignoreForExplosion;  // with their children
    bool active = false;                             // has gone off
    float startRadius = 0;                           // of the ball now
    float health = 50;                               // what the fire eats

    // Of its own accord. In a room the device that controls it tells the others.
    void GoOff(Vector3 normal);
    // On this device. The blast's picture looks along the normal.
    virtual void Explosion(Vector3 normal);
    virtual void Activate();  // ready to be used again

    Kind HitKind() const override { return Kind::Explosive; }
    bool IsHitAt(const GameObject& part) const override;  // shots in flight cannot be hit
    void TakeHit(const Hit& hit) override;

    void Start() override;
    void Update() override;
    void OnCollisionEnter(const Collision& collision) override;

    static MethodTable Methods();

protected:
    virtual Routine StartUp();
    Component& FlammableThing() override { return *this; }
    Flames GetFlames() override { return {fireFx, steamFx}; }
    void SufferFire() override;

private:
    Routine CastExplosive(Vector3 normal);
    void BeginBlast(Vector3 normal);
    void Reach(Collider& collider);
    void Strike(const Collider& collider);
    bool IsSpared(const Collider& collider) const;

    Shockwave wave;
    std::unordered_set<Ref<Transform>> reached;  // with what is below them
    RoutineHandle blast;
};

}  // namespace game
