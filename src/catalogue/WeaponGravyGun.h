#pragma once

#include <optional>

#include "catalogue/IGravityGun.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/physics/RaycastHit.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "weapons/Weapon.h"

namespace game {

class LoadSkinPresetBase;

// The player's building tool. In blue mode the fire button places the object that is selected in the catalogue, and the
// gravity button grabs, carries and drops; in red mode what is grabbed is held close and thrown. With a building part
// selected a ghost of it follows the aim, and the fire button sets it down for good.
class WeaponGravyGun : public Ombrevo::Kestrune::Weapon, public IGravityGun {
public:
    enum class InteractMode { Transform, Rigidbody };

    // --- The designer's values ---
    uint32_t layerMask = ~0u;
    Ref<Transform> lineStart;  // the muzzle
    Ref<LineRenderer> gravityLaser;
    float spawnLaserDuration = 0.15f;  // seconds
    Ref<ParticleSystem> flashFx;
    float lineResolution = 0.3f;  // metres between the points of the beam
    float moveObjectSpeed = 500;  // see CarryMath::CarryVelocity
    InteractMode interactMode = InteractMode::Rigidbody;
    MaterialRef colorMaterial;  // of the glowing parts
    Color redColor{1, 0.25f, 0.15f};
    float throwForce = 180;      // newton seconds on each body, see CarryMath::ThrowMultiplier
    Ref<GameObject> lightening;  // shown while red mode holds something
    Ref<LoadSkinPresetBase> _setSkinMaterial;
    bool newBuildingSystem = true;         // false: there is no building mode
    float defaultWallDepth = 0.225f;       // metres
    float distToObjectInRedMode = 2;       // metres before the eyes
    float distToObjectInBuildingMode = 5;  // metres before the muzzle
    float minForceMult = 0.06f;            // of throwForce, for the lightest things

    // --- State ---
    bool red = false;
    Ref<BuildingComponent> componentToSnap;
    bool blockCheck = true;  // the next look at the selection only waits

    static Ref<WeaponGravyGun> Instance();                               // also an inactive one
    static Ref<WeaponGravyGun> ExistingInstance() { return *instance; }  // without looking for it
    static inline Static<Event<>> OnSpawnedActor;

    // --- Modes and placement (WeaponGravyGun.cpp) ---
    void Fire(float spreadMultiplier = 1) override;
    void SwitchBuildingMode(bool on) override;
    void ResetBuildingComponent() override;
    Routine ChangeColor(bool blue) override;
    Routine CheckBuildingMode();
    void SetDefaultLaserColor(Color color);
    void SetRedtLaserColor();
    void CheckSavedLaserColor();
    void UpdateLaserMaterialsColor();
    using Weapon::TryGetHit;
    bool TryGetHit(RaycastHit& hit) const;
    bool IsCurrentObjectBuilding() const;
    // See ModeRules; what is no part of a building may stand anywhere.
    bool TryToBuild(Vector3 position, const GameObject* part = nullptr, std::optional<Quaternion> rotation = {}) const;
    Quaternion CalculateRotationToCharacter(Vector3 position) const;

    // --- Grab, carry, throw (WeaponGravyGun.Carry.cpp) ---
    Task<> CastSphere(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers);
    bool MayTake(Collider&) override { return true; }
    Task<> Grab(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers) override {
        return CastSphere(camera, crosshair, layers);
    }
    void GravityGun(bool pressed, Camera& camera) override;
    bool TakesWhilePressed() const override { return true; }
    bool HoldsWhatCanFreeze() const override;
    void ClearDestroyedObject(InteractableGravyObject& object) override;
    void Throw();
    void Release();  // forgets what is held without letting it go

    void Start() override;
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

private:
    Task<> PlaceObject(RaycastHit hit);
    void InstallPart();
    Vector3 AimPoint() const;
    Routine SpawnLaser(Vector3 point);
    void ShowBeam(Vector3 point);
    void DrawArcLine();

    bool MayTake(const InteractableGravyObject& object, const Component& touched) const;
    void Take(InteractableGravyObject& object, Component& touched, const RaycastHit& hit);
    void PosObject(Vector3 target);
    void CarryBody(Vector3 target);
    bool PosBuildingPart(Vector3& target);
    void FreezeOnPart();
    void TryToActivateRagdoll();
    bool GrabBuildingPart(InteractableGravyObject& object);
    void Hold(Body* body, Transform& followed, Vector3 hitPoint);
    void ForgetHold();
    void Fling(InteractableGravyObject& object) const;

    static inline Static<Ref<WeaponGravyGun>> instance;

    Color defaultColor{0.35f, 0.75f, 1};
    Ref<Body> interactRb;           // what is moved
    Ref<Transform> interactObject;  // what is followed
    Vector3 objectHitPoint, hitPointDir;
    float distToObject = 0;
    bool _movingRepoCart = false;
    Ref<Camera> _camera;  // of the last grab
    bool drawLaser = false;
    bool gravyButtonWasPressed = false;
    RoutineHandle laserRoutine;
};

}  // namespace game
