#pragma once

#include <vector>

#include "engine/base/Routine.h"
#include "engine/physics/Body.h"
#include "engine/physics/RaycastHit.h"
#include "engine/physics/Rope.h"

namespace game {

class CombatActorBase;
class InteractableGravyObject;

// A rope or a stiff rod that the player ties between two things. The gravity gun and cars move all things together that
// are connected by ropes.
class MyRope : public Component {
public:
    // A place where an end can be tied.
    struct Hit {
        Ref<Transform> transform;
        Vector3 point;
        Ref<Body> rigidbody;  // null: the body of the object, if it has one

        Hit() = default;
        explicit Hit(const RaycastHit& hit);
        Hit(Transform& transform, Vector3 point) : transform(transform), point(point) {}
    };

    bool isRod = false;
    bool fromSave = false;  // the rope has its length already; new ropes pull their ends together
    Ref<Rope> rope;
    Hit firstHit, secondHit;
    Ref<CombatActorBase> firstActor, secondActor;  // the characters at its ends; null if there are none
    std::vector<Ref<InteractableGravyObject>> interactableGravyObjects;

    void SetStartPoint(const Hit& hit);
    // Ties the second end. Returns false if it can't be tied there; the rope then waits for another place.
    bool SetEndPoint(const Hit& hit);
    // Call this when `part`, which the rope is tied to, becomes a part of `whole`. The rope then pulls `whole`, or is
    // removed if it is tied to that already.
    void Move(InteractableGravyObject& part, InteractableGravyObject& whole);
    bool IsStartGone() const { return !firstHit.transform; }  // the thing at the first end was destroyed
    // A rope that is longer pulls its ends together, as soon as one of them can move.
    void SetLength(float metres);
    float Length() const { return rope->Length() - excess; }  // metres, once it has pulled its ends together
    bool IsOverstretched() const;  // its ends are farther apart than the rope would let them be

    void Update() override;
    void OnDestroy() override;

private:
    Routine NewLenght();
    bool LetOutStretched(float much);

    float excess = 0;  // metres by which the rope still has to shorten
};

}  // namespace game
