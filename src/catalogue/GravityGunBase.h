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

// What the gravity guns offline and in rooms have in common: in blue mode what is grabbed is carried and dropped, in
// red mode it is held close and thrown. With a building part selected a ghost of it follows the aim.
class GravityGunBase : public IGravityGun {
public:
    enum class InteractMode { Transform, Rigidbody };

    // --- The designer's values ---
    uint32_t layerMask = ~0u;
    Ref<Transform> lineStart;  // the muzzle
    Ref<LineRenderer> gravityLaser;
    float spawnLaserDuration = 0.15f;  // seconds
    Ref<ParticleSystem> flashFx;
    Ref<MuzzleFlash> spawnFlash;  // where something appears
    float lineResolution = 0.3f;  // metres between the points of the beam
    float moveObjectSpeed = 500;  // see CarryMath::CarryVelocity
    InteractMode interactMode = InteractMode::Rigidbody;
    MaterialRef colorMaterial;  // of the glowing parts
    Color redColor{1, 0.25f, 0.15f};
    float throwForce = 180;      // newton seconds on each body, see CarryMath::ThrowMultiplier
    Ref<GameObject> lightening;  // shown while red mode holds something
    Ref<LoadSkinPresetBase> _setSkinMaterial;
    bool newBuildingSystem = true;         // false: there is no building mode
    float distToObjectInRedMode = 2;       // metres before the eyes
    float distToObjectInBuildingMode = 5;  // metres before the muzzle
    float minForceMult = 0.06f;            // of throwForce, for the lightest things

    // --- State ---
    bool red = false;
    Ref<BuildingComponent> componentToSnap;
    bool blockCheck = true;  // the next look at the selection only waits

    void BuildParts(GameObject& gun);  // what glows and shines of it
    void TintGlow(GameObject& gun);    // gives its glowing parts the material that follows its mode

    // --- Modes, and what it shows (GravityGunBase.cpp) ---
    void SwitchBuildingMode(bool on) override;
    void ResetBuildingComponent() override;
    Routine ChangeColor(bool blue) override;
    Routine CheckBuildingMode();
    void SetDefaultLaserColor(Color color);
    void SetRedtLaserColor();
    void CheckSavedLaserColor();
    void UpdateLaserMaterialsColor();
    // What he aims at, if something can stand there. The hit also tells of what cannot carry anything.
    bool TryGetHit(RaycastHit& hit, float reach = 200) const;
    bool IsCurrentObjectBuilding() const;
    // See ModeRules; what is no part of a building may stand anywhere.
    bool TryToBuild(Vector3 position, const GameObject* part = nullptr, std::optional<Quaternion> rotation = {}) const;
    Quaternion CalculateRotationToCharacter(Vector3 position) const;

    // --- Grab, carry, throw (GravityGunBase.Carry.cpp) ---
    void GravityGun(bool pressed, Camera& camera) override;
    void ClearDestroyedObject(InteractableGravyObject& object) override;
    void Throw() override;
    void Release();  // forgets what is held without letting it go

protected:
    virtual Component& Own() = 0;  // the gun in his hands
    const Component& Own() const { return const_cast<GravityGunBase*>(this)->Own(); }
    // Beyond what concerns all guns.
    virtual bool MayHold(const InteractableGravyObject&, const Component& /*touched*/) const { return true; }
    virtual void OnFlung(InteractableGravyObject&) const {}
    virtual bool GoesOnAfter(const BuildingComponent&) const { return true; }  // with the next part of the kind

    // Sets the part down that he places. Answers whether it stands.
    bool InstallPart();
    void ShowBeam(Vector3 point);
    void DrawBeam();  // once a frame
    Task<> Pick(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers);
    void ForgetHold();
    Vector3 HoldPoint() const { return objectHitPoint; }  // where the beam ends

    bool _movingRepoCart = false;
    // How the part that he moves was before he took it; none for a new one.
    std::optional<Pose> stoodAt;

private:
    Task<> BringGhost();
    void GiveUp(BuildingComponent& part);
    void HoldGhost(BuildingComponent& part);
    Vector3 AimPoint() const;
    Routine SpawnLaser(Vector3 point);

    void TakeFromOthers(InteractableGravyObject& object);
    bool HasLostIt();
    void LetOthersHaveIt();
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
    Ref<Body> interactRb;           // what is moved
    Ref<Transform> interactObject;  // what is followed
    Vector3 objectHitPoint, hitPointDir;
    float distToObject = 0;
    Ref<Camera> _camera;  // of the last grab
    bool drawLaser = false;
    bool gravyButtonWasPressed = false;
    RoutineHandle laserRoutine;
    int ghosts = 0;  // asked for so far: in a room they take a while to come
    // In a room the server says whether he may have what he has taken.
    bool controls = false;
    double takenAt = 0;  // real time
};

}  // namespace game
