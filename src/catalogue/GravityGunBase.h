#pragma once

#include <optional>

#include "catalogue/IGravityGun.h"
#include "engine/math/Color.h"
#include "engine/physics/RaycastHit.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"

namespace game {

class LoadSkinPresetBase;
class MuzzleFlash;

// The common part of the gravity guns offline and in rooms. In blue mode the gun carries objects and drops them; in red
// mode it holds them close and throws them. While a building part is selected, a preview of it, the ghost, follows the
// aim.
class GravityGunBase : public IGravityGun {
public:
    enum class InteractMode { Transform, Rigidbody };

    // --- The designer's values ---
    uint32_t layerMask = ~0u;
    Ref<Transform> lineStart;  // the muzzle
    Ref<LineRenderer> gravityLaser;
    float spawnLaserDuration = 0.15f;  // seconds
    Ref<ParticleSystem> flashFx;
    Ref<MuzzleFlash> spawnFlash;  // plays where an object appears
    float lineResolution = 0.3f;  // metres between the points of the beam
    float moveObjectSpeed = 500;  // how closely held things follow the view: the `gain` of CarryMath::CarryVelocity
    InteractMode interactMode = InteractMode::Rigidbody;
    MaterialRef colorMaterial;  // material of the glowing parts
    Color redColor{1, 0.25f, 0.15f};
    float throwForce = 180;      // newton seconds on each body, see CarryMath::ThrowMultiplier
    Ref<GameObject> lightening;  // shown while red mode holds something
    Ref<LoadSkinPresetBase> _setSkinMaterial;
    bool newBuildingSystem = true;         // false: building mode cannot be switched on
    float distToObjectInRedMode = 2;       // metres in front of the eyes
    float distToObjectInBuildingMode = 5;  // metres in front of the muzzle
    float minForceMult = 0.06f;            // of throwForce, for the lightest things

    // --- State ---
    bool red = false;
    Ref<BuildingComponent> componentToSnap;
    bool blockCheck = true;  // the next CheckBuildingMode waits a second and leaves the mode as it is

    void BuildParts(GameObject& gun);  // adds the beam, the lights and the particles to the gun's model
    void TintGlow(GameObject& gun);    // gives the glowing parts of the model colorMaterial, which shows the mode

    // --- Modes and looks (GravityGunBase.cpp) ---
    void SwitchBuildingMode(bool on) override;
    void ResetBuildingComponent() override;
    Routine ChangeColor(bool blue) override;
    Routine CheckBuildingMode();
    void SetDefaultLaserColor(Color color);
    void SetRedtLaserColor();
    void CheckSavedLaserColor();
    void UpdateLaserMaterialsColor();
    // Casts a ray from the player's eyes, `reach` metres long. Returns whether something can be placed where it hits;
    // `hit` is filled in any case.
    bool TryGetHit(RaycastHit& hit, float reach = 200) const;
    static void TellWhereToAim();  // shows the player why nothing was placed when TryGetHit returned false
    bool IsCurrentObjectBuilding() const;
    // Whether the selected object may be built there. Only building parts are subject to ModeRules::MayBuild.
    bool TryToBuild(Vector3 position, const GameObject* part = nullptr, std::optional<Quaternion> rotation = {}) const;
    Quaternion CalculateRotationToCharacter(Vector3 position) const;

    // --- Grab, carry, throw (GravityGunBase.Carry.cpp) ---
    void GravityGun(bool pressed, Camera& camera) override;
    bool HoldsWhatCanFreeze() const override;
    void ClearDestroyedObject(InteractableGravyObject& object) override;
    void Throw() override;
    void Release();  // drops the reference to the held object without ending the hold on it

protected:
    virtual Component& Own() = 0;  // this gun as a component, since this class isn't one
    const Component& Own() const { return const_cast<GravityGunBase*>(this)->Own(); }
    // Whether this kind of gun may hold the object. Objects that no gravity gun can hold are refused before.
    virtual bool MayHold(const InteractableGravyObject&, const Component& /*touched*/) const { return true; }
    virtual void OnFlung(InteractableGravyObject&) const {}
    // Returns whether the gun offers another part of the same type after this one.
    virtual bool GoesOnAfter(const BuildingComponent&) const { return true; }

    // Installs the part that is being placed. Returns whether it was installed.
    bool InstallPart();
    void ShowBeam(Vector3 point);
    void DrawBeam();  // once a frame
    Task<> Pick(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers);
    void ForgetHold();

    bool _movingRepoCart = false;
    // Pose that an installed part had before the player took it out; empty for a new part.
    std::optional<Pose> stoodAt;

private:
    Task<> BringGhost();
    void GiveUp(BuildingComponent& part);
    void HoldGhost(BuildingComponent& part);
    Vector3 AimPoint() const;
    Routine SpawnLaser(Vector3 point);

    void TakeFromOthers(InteractableGravyObject& object);
    bool HasLostControl();
    void DropWithoutThrow();
    bool MayTakeThing(const InteractableGravyObject& object, const Component& touched) const;
    void Take(InteractableGravyObject& object, Component& touched, const RaycastHit& hit);
    void PosObject(Vector3 target);
    void CarryBody(Vector3 target);
    bool PosBuildingPart(Vector3& target);
    void FreezeOnPart();
    void TryToActivateRagdoll();
    bool GrabBuildingPart(InteractableGravyObject& object);
    void Hold(Body* body, Transform& followed, Vector3 hitPoint);
    bool LetGo();
    void Fling(InteractableGravyObject& object) const;
    Routine TakeNextPart();

    Color defaultColor{0.35f, 0.75f, 1};
    Ref<Body> interactRb;           // the body that is moved
    Ref<Transform> interactObject;  // the transform that the beam follows
    Vector3 hitPointDir;            // from that transform to the end of the beam
    float distToObject = 0;
    Ref<Camera> _camera;  // the camera of the last grab
    bool drawLaser = false;
    bool gravyButtonWasPressed = false;
    RoutineHandle laserRoutine;
    int ghosts = 0;  // counts the ghosts that were asked for: in a room they arrive later, and only the last is wanted
    // In a room the server decides who controls an object. Until it answers, the gun carries the object as if it were
    // this player's.
    bool controls = false;  // the server has answered: this player controls the object
    double takenAt = 0;     // real time at which the object was taken
};

}  // namespace game
