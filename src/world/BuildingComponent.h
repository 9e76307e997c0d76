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

// A part of a building from the catalogue, such as a wall. While the player places it, it is a ghost that snaps to
// parts that stand already: green where it may stand, red where it may not. Once placed it is fixed until the gravity
// gun takes it out again. (The construction kit of rooms is another system: see BuildingPart.)
class BuildingComponent : public Component {
public:
    using Point = SnapPoints::Point;
    using Side = SnapPoints::Side;

    // --- The designer's values ---
    BuildingComponentType type = BuildingComponentType::Wall;
    SnapPoints downSnapPoints;
    std::optional<SnapPoints> upperSnapPoints;        // only walls and doors have these, along their upper edge
    std::vector<BuildingComponentType> ableToSnapTo;  // only parts of these types count as neighbours
    bool snapParallelWallsWithoutGap = false;
    bool snapFloorTilesWithoutGap = false;
    float floorSeamOverlap = 0;  // metres by which neighbouring floor tiles overlap
    // Leaves of doors and windows; they swing on hinges while the part stands.
    struct Door {
        Ref<Body> doorRb;
        float offsetX = 0;  // place of the hinge, seen from the leaf
        float side = 1;     // the leaf lies to the right of its hinge; -1: to the left
    };
    std::vector<Door> doors;

    // --- State ---
    bool block = false;                               // the part may not stand where it is now, and is shown in red
    bool WasTakenOut() const { return stoodBefore; }  // a player has taken it out of a building: it is not new
    bool buildingInstalled = false;                   // the part stands; false: it is a ghost
    Vector3 size;
    std::vector<Ref<Collider>> colliders;
    Ref<InteractableGravyObject> interactableGravyObject;
    Ref<BuildingComponent> componentToSnap;  // the part that this one sticks to while it is carried
    Vector3 rotationOffset;                  // degrees, chosen by the player
    Vector3 returnableVector;                // the place where the part last stuck to another one; zero: it did not

    void SetCollor(Color color);
    void SwitchInstallBuilding(bool install);
    // Finds the parts that touch this one, for its points and for theirs. Call it after moving a part that stands.
    // `stood`: it may have had neighbours until now; these forget it.
    void FindNeighbours(bool stood = true);
    void LetAimPass(bool pass);  // lets the player's aim and bodies pass through a ghost
    // Lowers a part that touches no other one onto uneven ground, so that nobody has to jump onto its floor.
    void SettleOnGround();

    // --- Finding its place at other parts (BuildingComponent.Snap.cpp) ---
    Point GetNearestSnapPoint(Vector3 position) const;
    // Returns where this part stands when it joins `other` at the point; zero when it cannot. Turns this part.
    Vector3 Positioning(Point nearestPoint, const BuildingComponent& other, const RaycastHit& hit);

    void Wake() override;
    void Start() override;
    void Update() override;
    void OnCollisionStay(const Collision& collision) override;
    void OnCollisionExit(const Collision& collision) override;

    static MethodTable Methods();

protected:
    void ForgetLooks();  // call it when the part has got other paint

private:
    bool IsWall() const { return type == BuildingComponentType::Wall || type == BuildingComponentType::Door; }
    bool CanSnapTo(const BuildingComponent& other) const;
    Vector3 World(const Point& point) const { return transform.TransformPoint(point.place); }
    std::vector<SnapPoints*> Sets();
    static bool RestsOn(const Collision& collision);
    Color ColorOnContact(const Collision& collision) const;
    void LetThingsOut() const;  // frees things that the part was set down on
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
    static std::optional<Vector3> OnGround(Vector3 place, uint32_t layers);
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
    std::vector<Looks> looks;  // colours before the first tint, without paint and flames on the part
    std::string syncedColor;   // the name of the last tint on this device
    std::optional<Color> tint;
    bool stoodBefore = false;  // a player has taken the part out of a building
    float abandoned = 0;       // seconds for which this device has controlled a ghost that no player places
};

}  // namespace game
