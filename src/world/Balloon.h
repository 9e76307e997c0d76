#pragma once

#include <vector>

#include "core/Hit.h"
#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"
#include "engine/physics/SpringJoint.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"

namespace game {

class IActorBody;
class InteractableGravyObject;

// A balloon on a string that pulls a thing upwards. This component is the knot on the thing; the balloon itself flies
// free, held by a spring. A character needs as many balloons as he is metres high, a car some twenty.
class Balloon : public Component {
public:
    // --- The template ---
    Ref<LineRenderer> lineRenderer;  // the string
    Ref<MeshRenderer> balloonRenderer;
    std::vector<Color> colors;        // each balloon gets one of them at random
    Ref<Transform> balloonRopePoint;  // where the string is tied to the balloon
    Ref<Body> balloonRb;              // the balloon; a child of the knot until it is tied to a thing
    Ref<AudioSource> balloonAudioSource;
    AudioClipRef balloonUpClip, balloonPopClip;

    // --- State ---
    Ref<IActorBody> bearer;  // the thing that the balloon is tied to
    // The bearer as a thing of the catalogue; null if it is one of the simpler fighters.
    Ref<InteractableGravyObject> igo;
    Ref<SpringJoint> joint;  // null until the balloon has risen
    float velocity = 0;      // current lift in newtons
    float velocityMult = 1;  // part of the lift that counts; less for light things
    bool unblock = false;    // the balloon has risen and pulls
    int color = 0;           // place of its own colour in `colors`, from 1 on

    // Ties the balloon to a body of `bearer`. Things of `maxWeight` kilograms and more are pulled with all of
    // `maxVelocity` newtons, lighter ones with less.
    void SetUp(Body& tied, IActorBody& bearer, float maxWeight, float maxVelocity, bool immediately);
    void Paint(int newColor);  // does nothing if there is no such colour
    void Pop();
    // Makes an actor without limbs so light or heavy that his balloons carry him calmly; false: as heavy as before.
    static void Carry(InteractableGravyObject& actor, bool on);
    bool HasPopped() const { return balloonRb && !balloonRb->gameObject.ActiveSelf(); }

    void PhysicsStep() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    void Pull(Body& tied, Vector3 tiedAt);
    void CarryGiant(float air) const;  // `air`: part of the lift that the air leaves

    Tween rise;
};

// The flying balloon, which shots and blasts can hit.
class AirBalloon : public Component, public Hittable {
public:
    Ref<Balloon> balloon;

    Kind HitKind() const override { return Kind::Balloon; }
    void TakeHit(const Hit&) override {
        if (balloon) balloon->Pop();
    }
};

}  // namespace game
