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

// A balloon on a string that pulls a thing upwards. This is the knot on the thing; the balloon itself flies free, held
// by a spring. As many as a character is high carry him; a car takes some twenty.
class Balloon : public Component {
public:
    // --- The template ---
    Ref<LineRenderer> lineRenderer;  // the string
    Ref<MeshRenderer> balloonRenderer;
    std::vector<Color> colors;        // each takes one of them
    Ref<Transform> balloonRopePoint;  // where the string ends
    Ref<Body> balloonRb;              // the balloon; below the knot until it is tied
    Ref<AudioSource> balloonAudioSource;
    AudioClipRef balloonUpClip, balloonPopClip;

    // --- State ---
    Ref<IActorBody> bearer;            // what it is tied to
    Ref<InteractableGravyObject> igo;  // the same, unless it is one of the simpler fighters
    Ref<SpringJoint> joint;            // once it has risen
    float velocity = 0;                // its lift now, newtons
    float velocityMult = 1;            // less for light things
    bool unblock = false;              // it has risen and pulls

    // Ties it to a body of the thing. From `maxWeight` kilograms on it pulls with all of `maxVelocity` newtons.
    void SetUp(Body& tied, IActorBody& bearer, float maxWeight, float maxVelocity, bool immediately);
    void Pop();
    // Makes an actor without limbs so heavy that his balloons carry him calmly, or as heavy as before.
    static void Carry(InteractableGravyObject& actor, bool on);
    bool HasPopped() const { return balloonRb && !balloonRb->gameObject.ActiveSelf(); }

    void PhysicsStep() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    void Pull(Body& tied);

    Tween rise;
};

// The balloon that flies, as shots and blasts strike it.
class AirBalloon : public Component, public Hittable {
public:
    Ref<Balloon> balloon;

    Kind HitKind() const override { return Kind::Balloon; }
    void TakeHit(const Hit&) override {
        if (balloon) balloon->Pop();
    }
};

}  // namespace game
