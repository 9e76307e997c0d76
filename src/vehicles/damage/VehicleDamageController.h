#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/math/Curve.h"
#include "engine/render/MeshRenderer.h"
#include "vehicles/damage/DamageableObject.h"

namespace engine {
class MeshCollider;
}

namespace game::Trundor {

class DetachableObject;
class MoveableDO;

// The blow that one contact gives to a vehicle.
struct DamageData {
    Vector3 DamagePoint;
    Vector3 DamageForce;  // metres a second
    Vector3 SurfaceNormal;
    float MassFactor = 1;  // below 1 when something light hit it
};

// Dents a vehicle where it hits something: its meshes, their colliders, and the parts that lie there. In a room the
// device that moves the vehicle counts the blows and tells the others.
class VehicleDamageController : public Component {
public:
    float DamageFactor = 1;
    float MaxCollisionMagnitude = 50;   // metres a second; a harder blow does no more
    float MaxImpulseMagnitude = 35;     // the limit for things that press against the vehicle
    float MaxDeformRadiusInMaxMag = 3;  // metres that the hardest blow reaches
    float DeformMultiplier = 0.3f;
    int MaxContactPoints = 2;               // number of contacts that do damage in one collision
    float MinTimeBetweenCollisions = 0.1f;  // seconds
    float RestBetweenPresses = 1;           // seconds without contact before a lasting touch does damage again
    Curve DamageDistanceCurve;              // part of the damage, by squared distance as a part of squared reach
    bool UseNoise = true;                   // dents are uneven
    float NoiseSize = 10;
    bool CalculateNormals = true;
    std::vector<Ref<MeshRenderer>> IgnoreDeformMeshes;
    std::vector<Ref<MeshCollider>> IgnoreDeformColliders;
    // Objects that are never dented, nor anything below them.
    std::vector<Ref<Transform>> IgnoreFindInChildsMeshesAndColliders;

    Event<DamageData> OnDamageAction;  // raised after each blow that has done damage

    void TakeCollision(const Collision& collision, bool isStay);
    void SetDamage(const DamageData& damage);
    void FinalizeDamage();  // shows what the blows since the last call have done
    void CopySettings(const VehicleDamageController& other);
    // Called by name on the other devices: `count` dents so far, and the last of them as points, forces and normals in
    // the vehicle's coordinates.
    void ShowDents(int count, const std::string& last, const CallInfo& info);

    void Start() override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnCollisionStay(const Collision& collision) override;

    static MethodTable Methods();

private:
    struct DamageMeshData {
        Ref<Transform> Place;
        Ref<MeshRenderer> Filter;
        Ref<engine::MeshCollider> MeshCollider;
        MeshRef Mesh;
        MeshRef Whole = {};    // the mesh before the first dent
        bool Own = false;      // Mesh is this vehicle's copy, not shared with others
        bool Damaged = false;  // dented since the mesh was last shown
    };
    void TellOthers(const std::vector<DamageData>& blows);
    void TellDents();
    void ShowLast(size_t dents);
    void Dent(DamageMeshData& part, Vector3 point, Vector3 push, const auto& reach);
    Vector3 CenterPoint() const;

    std::vector<DamageMeshData> DamageableMeshes;
    std::vector<DamageableObjectData> DamageableObjects;
    std::vector<Ref<MoveableDO>> MoveObjects;
    std::vector<Ref<DetachableObject>> DetachableObjects;
    Vector3 LocalCenterPoint;
    double LastHitTime = -1e9, LastPressTime = -1e9;
    bool hasStarted = false;
    int dentCount = 0;
    bool hasDentsToTell = false;
    std::vector<DamageData> lastDents;  // the last dents, in the vehicle's coordinates
    std::vector<DamageData> blows;      // blows of the current collision that have done damage
};

}  // namespace game::Trundor
