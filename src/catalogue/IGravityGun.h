#pragma once

#include "engine/base/Routine.h"
#include "engine/base/Task.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/ui/CanvasRect.h"

namespace game {

class BuildingComponent;
class InteractableGravyObject;

// The player's gravity gun, for code that works offline and in rooms. The two guns behind it are WeaponGravyGun and
// TarnwickOnline::WeaponGravyGun.
class IGravityGun {
public:
    bool buildingMode = false;
    Ref<BuildingComponent> currentBuildingComponent;       // the part that is being placed
    Ref<InteractableGravyObject> interactableGravyObject;  // the object that the gun holds
    Vector3 objectHitPoint;                                // where the beam to this object ends
    bool awaitsPart = false;                               // the next part to place is still being spawned
    RoutineHandle checkBuildingRoutine;                    // turns building mode on or off after a new selection

    virtual ~IGravityGun() = default;
    // Whether the gun could grab this collider: the gravity button lights up over it.
    virtual bool MayTake(Collider& collider) = 0;
    // Grabs the object that the crosshair points at.
    virtual Task<> Grab(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers) = 0;
    // True: while the button is held down, the gun also grabs an object that comes under the crosshair later. False:
    // the crosshair must be on the object when the button is pressed.
    virtual bool TakesWhilePressed() const = 0;
    // Called in every physics step: carries the held object, or lets go of it.
    virtual void GravityGun(bool pressed, Camera& camera) = 0;
    virtual void Throw() = 0;  // lets go of the held object; a part that is being placed stays in the beam
    virtual bool HoldsWhatCanFreeze() const = 0;
    virtual void SwitchBuildingMode(bool on) = 0;
    virtual void ResetBuildingComponent() = 0;
    virtual Routine ChangeColor(bool blue) = 0;
    // Called when the object is about to be destroyed. If this gun holds it, the gun lets go.
    virtual void ClearDestroyedObject(InteractableGravyObject& object) = 0;

    // Whether the gun holds something other than a part that is being placed.
    bool HoldsThing() const { return interactableGravyObject && !buildingMode; }
};

}  // namespace game
