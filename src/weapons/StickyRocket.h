#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/math/Quaternion.h"
#include "engine/physics/Body.h"

namespace game {

class InteractableGravyObject;
struct SavedStickyRocket;

// A small rocket that the tool gun sticks to a thing, a vehicle or a character. After it was started it waits, pushes
// for some seconds and disappears.
class StickyRocket : public Component {
public:
    // --- The player's settings ---
    float PowerMultiplyer = 100;             // percentage
    float StartDelay = 1, WorkingTimer = 5;  // seconds
    float VerticalMultiplyer = 100;          // percentage of the usual lift

    float defaultPower = 0;  // metres a second that its body gains in 1/60 s at a power of one per cent
    Ref<GameObject> fireFx;
    Ref<Body> connectedBody;  // the body that it pushes; null: it sticks to the map
    bool block = false;       // a save placed this rocket
    bool started = false;
    Ref<InteractableGravyObject> igo;
    Ref<Body> rb;

    // Call this after loading a save, with `block` set and the rocket below the part that it sticks to.
    void SetUpRocketFromSave(const SavedStickyRocket& saved);
    void StartRocket() { StartRoutine(RocketPush()); }
    Routine RocketPush();

    void Wake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

private:
    bool HoldOn();  // false if there is nothing to stick to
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
