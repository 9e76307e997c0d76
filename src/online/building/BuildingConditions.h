#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/math/Geometry.h"

// Rules for placing, removing and changing a building part. The part's object has them as components, and all must
// agree.
namespace game::BrevaltCOnline {

class BuildingArea;
class BuildingPart;

class BuildingCondition : public Component {
public:
    virtual bool CheckPlacingCondition() { return true; }
    virtual bool CheckDestroyCondition() { return true; }
    virtual bool CheckEditingCondition() { return true; }

protected:
    BuildingPart& Part() const;
};

// Switches that allow or forbid everything, the rules of the BuildingArea around the part, and whether it must join a
// socket.
class BuildingBasicsCondition : public BuildingCondition {
public:
    bool m_CanPlacing = true, m_CanDestroying = true, m_CanEditing = true;
    bool m_RequireArea = false;
    bool m_RequireSocket = false;
    bool m_IgnoreSocket = false;  // the part never joins another one
    bool m_ShowDebugs = false;    // logs the reason of each refusal

    bool CheckPlacingCondition() override;
    bool CheckDestroyCondition() override;
    bool CheckEditingCondition() override;

private:
    bool Refuse(std::string_view reason) const;
    BuildingArea* Area() const;
};

// Marks an object that building parts may overlap, if their condition names it. No scene of the game has this
// component.
class BuildingCollisionSurface : public Component {
public:
    std::string m_SurfaceIdentifier, m_DefaultName;

    void OnEnable() override;
    void OnDisable() override;
};

// Allows a part to overlap only those surfaces that it names. If it names none, it may overlap everything.
class BuildingCollisionCondition : public BuildingCondition {
public:
    uint32_t m_LayerMask = 1;
    float m_Tolerance = 0.9f;        // share of the part's size that is checked
    int m_BuildingSurfaceFlags = 0;  // bit i stands for surface i of BuildingManager::m_AllSurfaces
    bool m_ShowDebugs = false;

    bool ContainsSurface(const std::string& identifier) const;
    bool CheckPlacingCondition() override;
};

// Requires that a part stands on something. A part that loses its support falls, and so do those that stood on it.
class BuildingPhysicsCondition : public BuildingCondition {
public:
    // A place at the part where support is looked for.
    struct StabilityRay {
        uint32_t m_LayerMask = 1;
        Bounds m_Bounds;                         // in the part's own coordinates
        bool m_RequireAnyCollider = false;       // true: the ground and any other collider count as support
        std::vector<std::string> m_RequireType;  // otherwise only building parts of these types do

        bool IsStable(const BuildingPart* part) const;
        // Whether a collider of `other` reaches into m_Bounds of `part`. A part that is being destroyed still counts.
        bool Touches(const BuildingPart& other, const Transform& part) const;
    };

    std::vector<StabilityRay> m_Points;
    bool m_IsSleeping = false;           // true: the part never needs support
    float m_FallingTime = 5;             // seconds after which a fallen part is removed
    float m_CheckStabilityInterval = 1;  // seconds; 0: only when a part below is removed
    bool m_CanPlaceOnlyIfStable = true;
    bool m_ShowDebugs = false;
    bool IsFalling = false;
    Event<> OnFallingBuildingPartEvent;

    bool CheckStability();
    void ApplyPhysics();
    bool CheckPlacingCondition() override;

    void Start() override;

private:
    Routine KeepChecking();
    Routine CheckOnce();
    Routine RemoveFallen();
    void OnDestroying(BuildingPart* part);

    int lostBy = 0;  // number of the player who removed what this part stood on; 0: nobody
    RoutineHandle check;
};

}  // namespace game::BrevaltCOnline
