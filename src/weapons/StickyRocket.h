#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/math/Quaternion.h"
#include "engine/physics/Body.h"

namespace game {

class InteractableGravyObject;
struct SavedStickyRocket;

// A small rocket that the tool gun sticks onto a thing, a vehicle or a person. Once started it waits, then pushes for a
// while, and is gone.
class StickyRocket : public Component {
public:
    // --- The player's settings ---
    float PowerMultiplyer = 100;             // per cent
    float StartDelay = 1, WorkingTimer = 5;  // seconds
    float VerticalMultiplyer = 100;          // per cent: how much it also lifts

    float defaultPower = 0;  // metres a second that its body gains in 1/60 s, at one per cent
    Ref<GameObject> fireFx;
    Ref<Body> connectedBody;  // what it pushes; none: it only holds on to the world
    bool block = false;       // it was placed by a save
    bool started = false;
    Ref<InteractableGravyObject> igo;
    Ref<Body> rb;

    // For a loader that has made it, blocked, below the part on which it sat.
    void SetUpRocketFromSave(const SavedStickyRocket& saved);
    void StartRocket() { StartRoutine(RocketPush()); }
    Routine RocketPush();

    void Wake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

private:
    bool HoldOn();  // false when it finds nothing to hold on to
    bool HoldOnToBone();
    void Enlist();
    void KeepPose();
    void ResetLocalTransform();
    void LetGo();
    void Push(Vector3 startDirection, bool worm);

    Vector3 _localPosition;
    Quaternion _localRotation;
    bool pushing = false;
};

}  // namespace game
