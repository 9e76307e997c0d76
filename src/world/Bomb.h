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
    Ref<GameObject> model;                 // hidden when the bomb explodes
    std::vector<Ref<Collider>> colliders;  // off when the bomb explodes
    float explosiveSpeed = 40;             // metres a second by which the blast's radius grows
    Ref<GameObject> explosive;             // visible part of the blast
    float maxForceCollision = 10;          // impulse of a contact that sets it off
    bool rotateOnFall = true;              // the bomb flies nose first and stays where it lands
    bool tsarBomb = false;                 // kills actors outright
    float _explosionFxMult = 1;
    bool explodeOnStart = false;
    bool destroyAfterExplode = true;
    Ref<GameObject> fireFx, steamFx;
    bool burnable = false;  // fire can set the bomb off

    // --- State ---
    Ref<Body> rb;
    Ref<InteractableGravyObject> igo;
    // The player's component that fired it, for bombs that only his device knows: the damage counts as his.
    Ref<Component> shotBy;
    std::vector<Ref<Transform>> ignoreForExplosion;  // objects that are not hit, nor their children
    bool active = false;                             // the bomb has gone off
    float startRadius = 0;                           // current radius of the blast
    float health = 50;                               // fire lowers it; at 0 the bomb goes off

    // Sets the bomb off. In a room the device that controls the bomb tells the others.
    void GoOff(Vector3 normal);
    // Shows and applies the blast on this device. The blast's picture looks along the normal.
    virtual void Explosion(Vector3 normal);
    // Lets the bomb tumble for a second: it neither turns its nose into its flight nor sticks in the ground.
    void Tumble();
    virtual void Activate();  // makes a pooled bomb ready to be used again

    Kind HitKind() const override { return Kind::Explosive; }
    bool IsHitAt(const GameObject& part) const override;  // shots in flight cannot be hit
    void TakeHit(const Hit& hit) override;

    void Start() override;
    void Update() override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnCollisionStay(const Collision& collision) override;

    static MethodTable Methods();

protected:
    virtual Routine StartUp();
    Component& FlammableThing() override { return *this; }
    Flames GetFlames() override { return {fireFx, steamFx}; }
    void SufferFire() override;

private:
    bool FliesNoseFirst() const;
    Routine CastExplosive(Vector3 normal);
    void BeginBlast(Vector3 normal);
    void Reach(Collider& collider);
    void Strike(const Collider& collider);
    bool IsCarrier(const Collider& collider) const;
    bool IsSpared(const Collider& collider) const;

    Shockwave wave;
    std::unordered_set<Ref<Transform>> reached;  // objects that the blast has hit, with their children
    RoutineHandle blast;
    double tumblesUntil = 0;  // game time
};

}  // namespace game
