#pragma once

#include <array>

#include "engine/base/Component.h"
#include "engine/physics/RaycastHit.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "scene/ErasedWithMap.h"

namespace game {

class BuildingComponent;

enum class PortalType { Entry, Exit };

// One of a pair of flat rings on walls, floors or ceilings. What enters either comes out of the other and keeps its
// speed. Each shows a still picture of what lies before its partner. Its up direction points out of the surface.
class Portal : public Component, public ErasedWithMap {
public:
    // Where beside a portal on the floor there is room.
    enum class OutDirection { Forward, Bacward, Upward };
    struct ColorPreset {
        Color Ring, Dust, Deep;
    };

    // --- The template ---
    ColorPreset _entryColors, _exitColors;
    Ref<MeshRenderer> _ringRenderer, _deepRenderer;
    Ref<ParticleSystem> _dustRenderer;
    Ref<MeshRenderer> _previewRenderer;  // shows what the partner sees
    Ref<Camera> _previewCamera;          // takes that picture for the partner, once
    Ref<Transform> _portalDefaultPoint;  // where things come out
    Ref<Transform> _portalSidePoint;     // the same, on a floor with room beside it
    float angle = 1;                     // how far the two looks for room lean aside
    float lenghtToCheck = 1.4f;          // metres

    // --- A pair that stands in a map from the beginning ---
    bool _loadOnStartup = false;
    Ref<Portal> _startupRelatedPortal;
    PortalType _startupPortalType = PortalType::Entry;

    // --- State ---
    Ref<Portal> _relatedPortal;
    OutDirection outDirection = OutDirection::Upward;
    double LastTeleportTime = -1;  // real time of the last arrival here
    RoutineHandle _setRelatedPortalRoutine;

    void Set(PortalType type);
    void CreatePreview(Portal& partner);  // makes it this one's partner
    void UpdateLastRelatedTeleportTime();
    std::array<Ray, 2> GetRaysToCheckWalls() const;

    // In a room: its type, and the view of its partner; below 1 there is none yet.
    void SyncPortal(int type, int partner);
    // What can carry one: scenery on the given layers, and what players have built. Loose things let the ray through.
    static RaycastHit FindSurface(const Ray& ray, float distance, uint32_t layers);

    void Start() override;
    void Update() override;
    void OnTriggerEnter(Collider& other) override;

    static MethodTable Methods();

private:
    void FindCarrier();
    Routine WaitForPartner(int view);
    bool LiesOnFloor() const { return transform.Up().y >= 0.9f; }
    bool TakePlayer(const Transform& target) const;
    static bool TakeThing(const Collider& part, const Transform& target, Vector3 direction);

    bool isCarried = false, isOnPart = false;
    Ref<Transform> carrier;  // the surface that it was placed on
    Pose onCarrier;          // as that one sees it
    Ref<BuildingComponent> part;
};

}  // namespace game
