#pragma once

#include <unordered_map>

#include "engine/base/Routine.h"
#include "engine/base/Task.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/ui/CanvasRect.h"
#include "online/play/NetGGItemCore.h"

namespace game {
class BuildingComponent;
class InteractableGravyObject;
}  // namespace game

namespace game::TarnwickOnline {

// The gravity gun of a player in a room. The button on the screen and the spawn panel drive it like the offline one.
class WeaponGravyGun : public Component {
public:
    bool isPushGun = false;  // carries everything at the same distance
    bool buildingMode = false;
    Ref<game::BuildingComponent> currentBuildingComponent;  // the part that is being carried
    RoutineHandle checkBuildingRoutine;
    Ref<InteractableGravyObject> interactableGravyObject;  // what is held
    Ref<NetGGItemCore> SelectedItem;
    // What the button has found at each collider that it was pointed at; also that there is nothing.
    std::unordered_map<Ref<Collider>, Ref<NetGGItemCore>> TouchedItems;

    virtual Task<> CastSphere(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers) = 0;
    virtual void GravityGun(bool pressed, Camera& camera) = 0;  // one physics step
    virtual void SwitchBuildingMode(bool on) = 0;
    virtual void ResetBuildingComponent() = 0;
    virtual Routine ChangeColor(bool blue) = 0;
    // When it holds this object it lets go, without touching it any more.
    virtual void ClearDestroyedObject(InteractableGravyObject& object) = 0;
    // The thing that a collider belongs to, found once; null when there is none.
    InteractableGravyObject* GetLastTouchedObject(Collider& collider);

private:
    std::unordered_map<Ref<Collider>, Ref<InteractableGravyObject>> LastTouchedObjects;
};

}  // namespace game::TarnwickOnline
