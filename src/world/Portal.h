#pragma once

#include <array>
#include <string>

#include "engine/base/Component.h"
#include "engine/physics/RaycastHit.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "scene/ErasedWithMap.h"

namespace game {

class BuildingComponent;

enum class PortalType { Entry, Exit };

// One of a pair of flat rings on walls, floors or ceilings. Things that enter one come out of the other with the same
// speed. Each shows a still picture of the view from its partner. Its up direction points out of the surface.
class Portal : public Component, public ErasedWithMap {
public:
    // The side of a portal on the floor where there is room to come out.
    enum class OutDirection { Forward, Bacward, Upward };
    struct ColorPreset {
        Color Ring, Dust, Deep;
    };

    // --- The template ---
    ColorPreset _entryColors, _exitColors;
    Ref<MeshRenderer> _ringRenderer, _deepRenderer;
    Ref<ParticleSystem> _dustRenderer;
    Ref<MeshRenderer> _previewRenderer;  // shows the view from the partner
    Ref<Camera> _previewCamera;          // takes the picture that the partner shows, once
    Ref<Transform> _portalDefaultPoint;  // where things come out
    Ref<Transform> _portalSidePoint;     // where things come out of a portal on a floor, if there is room beside it
    float angle = 1;                     // how far the two rays that look for room lean to either side
    float lenghtToCheck = 1.4f;          // metres of free room that they look for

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
    void CreatePreview(Portal& partner);  // makes `partner` the portal that this one leads to
    void UpdateLastRelatedTeleportTime();
    std::array<Ray, 2> GetRaysToCheckWalls() const;

    // Called by name in a room: the portal's type, and the view id of its partner; below 1 there is no partner yet.
    void SyncPortal(int type, int partner);
    // Called by name in a room: keeps the portal at this place on a train or lift. Another device would find another
    // place, as the train has moved on by then, and that of a player who joins later would find none.
    void StandOn(const std::string& mapPart, Vector3 place, Quaternion turn);
    // Finds a surface that can carry a portal: scenery on these layers, and parts that players have built. The ray
    // passes through loose things.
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
    Ref<Transform> carrier;  // the surface that the portal was placed on
    Pose onCarrier;          // the portal's pose relative to the carrier
    Ref<BuildingComponent> part;
};

}  // namespace game
