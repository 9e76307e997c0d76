#pragma once

#include "engine/base/Routine.h"
#include "engine/base/Task.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/ui/CanvasRect.h"

namespace game {

class BuildingComponent;
class InteractableGravyObject;

// The player's gravity gun as its button, the spawn panel and the things in its beam see it. Offline and in rooms there
// is one each.
class IGravityGun {
public:
    bool buildingMode = false;
    Ref<BuildingComponent> currentBuildingComponent;       // the part that is being placed
    Ref<InteractableGravyObject> interactableGravyObject;  // what is held
    bool awaitsPart = false;                               // that it is going to place: it is being built
    RoutineHandle checkBuildingRoutine;                    // looks whether the selection asks for building mode

    virtual ~IGravityGun() = default;
    // Whether the button lights up over it.
    virtual bool MayTake(Collider& collider) = 0;
    // Takes what the crosshair points at.
    virtual Task<> Grab(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers) = 0;
    // Also what comes into the beam while the button is down, and beyond the glow's reach; else a press must begin on
    // something that may be taken.
    virtual bool TakesWhilePressed() const = 0;
    virtual void GravityGun(bool pressed, Camera& camera) = 0;  // one physics step
    virtual void Throw() = 0;                                   // lets go of what it holds, other than a planned part
    virtual bool HoldsWhatCanFreeze() const = 0;
    virtual void SwitchBuildingMode(bool on) = 0;
    virtual void ResetBuildingComponent() = 0;
    virtual Routine ChangeColor(bool blue) = 0;
    // The object is going: if this gun holds it, it lets go.
    virtual void ClearDestroyedObject(InteractableGravyObject& object) = 0;

    // Something, but no part of a building.
    bool HoldsThing() const { return interactableGravyObject && !buildingMode; }
};

}  // namespace game
