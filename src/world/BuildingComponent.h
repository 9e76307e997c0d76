#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RaycastHit.h"
#include "engine/render/Renderer.h"
#include "world/SnapPoints.h"

namespace game {

class InteractableGravyObject;

enum class BuildingComponentType { Floor, Wall, Door, Stairs, Block };

// A part that houses are built of. It is carried as a ghost, green where it may stand and red where it may not, sticks
// to parts that stand already, and then stands fast until it is grabbed again.
class BuildingComponent : public Component {
public:
    using Point = SnapPoints::Point;
    using Side = SnapPoints::Side;

    // --- The designer's values ---
    BuildingComponentType type = BuildingComponentType::Wall;
    SnapPoints downSnapPoints;
    std::optional<SnapPoints> upperSnapPoints;        // of walls and doors, along their upper edge
    std::vector<BuildingComponentType> ableToSnapTo;  // also what it counts as its neighbours
    bool snapParallelWallsWithoutGap = false;
    bool snapFloorTilesWithoutGap = false;
    float floorSeamOverlap = 0;  // metres
    // Leaves that swing on hinges while the part stands.
    struct Door {
        Ref<Body> doorRb;
        float offsetX = 0;  // of the hinge, seen from the leaf
        float side = 1;     // the leaf lies to the right of its hinge; -1: to the left
    };
    std::vector<Door> doors;

    // --- State ---
    bool block = false;                               // cannot stand where it is
    bool WasTakenOut() const { return stoodBefore; }  // it stood before, and has been in somebody's hand since
    bool buildingInstalled = false;
    Vector3 size;
    std::vector<Ref<Collider>> colliders;
    Ref<InteractableGravyObject> interactableGravyObject;
    Ref<BuildingComponent> componentToSnap;  // what it sticks to while it is carried
    Vector3 rotationOffset;                  // degrees, chosen by the player
    Vector3 returnableVector;                // where it last stuck; zero: it did not

    void SetCollor(Color color);
    void SwitchInstallBuilding(bool install);
    void LetAimPass(bool pass);  // and whatever moves, while it is being placed
    // Lets a part that joins no other down onto uneven ground, so that its floor is no high step.
    void SettleOnGround();

    // --- Where it sticks (BuildingComponent.Snap.cpp) ---
    Point GetNearestSnapPoint(Vector3 position) const;
    // Where this part stands when it joins the other at the point, zero when it cannot. Turns this part.
    Vector3 Positioning(Point nearestPoint, const BuildingComponent& other, const RaycastHit& hit);

    void Wake() override;
    void Start() override;
    void Update() override;
    void OnCollisionStay(const Collision& collision) override;
    void OnCollisionExit(const Collision& collision) override;

    static MethodTable Methods();

protected:
    void ForgetLooks();  // it has other paint now

private:
    bool IsWall() const { return type == BuildingComponentType::Wall || type == BuildingComponentType::Door; }
    bool CanSnapTo(const BuildingComponent& other) const;
    Vector3 World(const Point& point) const { return transform.TransformPoint(point.place); }
    std::vector<SnapPoints*> Sets();
    static bool RestsOn(const Collision& collision);
    Color ColorOnContact(const Collision& collision) const;
    void LetThingsOut() const;  // that it was set down in
    void HangDoors(bool install);
    bool IsPlannedHere() const;
    void SettleAbandoned();
    void LetBallsPass(bool pass) const;
    void LetDoorsPass(const BuildingComponent& other) const;
    void LetDoorsPassGround() const;
    void OpenDoors() const;
    bool IsNear(const BuildingComponent& part) const;
    void RemoveComponentFromPoints(const BuildingComponent& part);
    void UpdateNeighbourPoints();
    void UpdateParallelPoint();
    void UpdateStubs();

    Vector3 DefaultPositioning(Point point, const BuildingComponent& other, bool offset, float down);
    Vector3 PositionFloorTileEdgeToEdge(const Point& target, const BuildingComponent& other);
    Vector3 StackOn(const BuildingComponent& other);
    Vector3 JoinSide(const BuildingComponent& other, Vector3 local);
    Vector3 FloorAtWall(const BuildingComponent& other, const RaycastHit& hit, Vector3 local, bool lower);
    Vector3 FloorAtStairs(const BuildingComponent& other, const RaycastHit& hit);
    static Point GetFreePoint(const BuildingComponent& part);
    static float GetLocalAxisDistance(const Point& point, int axis) { return std::abs(point.place[axis]); }

    struct Looks {
        Ref<Renderer> renderer;
        int material;
        Color color;
        bool transparent;
    };
    void RememberLooks();
    std::vector<Looks> looks;  // as they were before the first tint, without the paint and the flames on it
    std::string syncedColor;   // the name of the last tint on this device
    std::optional<Color> tint;
    bool stoodBefore = false;  // somebody has taken it out again
    float abandoned = 0;       // seconds since this device has it and nobody places it
};

}  // namespace game
