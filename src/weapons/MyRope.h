#pragma once

#include <vector>

#include "engine/base/Routine.h"
#include "engine/physics/Body.h"
#include "engine/physics/RaycastHit.h"
#include "engine/physics/Rope.h"

namespace game {

class CombatActorBase;
class InteractableGravyObject;

// A rope, or a stiff rod, that the player ties between two things. What hangs together by ropes is taken and towed
// together.
class MyRope : public Component {
public:
    // Where one end is to go.
    struct Hit {
        Ref<Transform> transform;
        Vector3 point;
        Ref<Body> rigidbody;  // none: that of the object, if it has one

        Hit() = default;
        explicit Hit(const RaycastHit& hit);
        Hit(Transform& transform, Vector3 point) : transform(transform), point(point) {}
    };

    bool isRod = false;
    bool fromSave = false;  // it has its length already; others draw their ends together
    Ref<Rope> rope;
    Hit firstHit, secondHit;
    Ref<CombatActorBase> firstActor, secondActor;  // the characters at its ends, if there are any
    std::vector<Ref<InteractableGravyObject>> interactableGravyObjects;

    void SetStartPoint(const Hit& hit);
    // Completes it. False when the end cannot be there: then it waits for another.
    bool SetEndPoint(const Hit& hit);
    bool IsStartGone() const { return !firstHit.transform; }  // what it was tied to is no more

    void OnDestroy() override;

private:
    Routine NewLenght();
};

}  // namespace game
