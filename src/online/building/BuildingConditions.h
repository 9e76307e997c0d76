#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/math/Geometry.h"

// What must be true for a building part to be placed, taken away or changed. All conditions on its object are asked.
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

// What is allowed at all, in the area round it, and whether it has to join another part.
class BuildingBasicsCondition : public BuildingCondition {
public:
    bool m_CanPlacing = true, m_CanDestroying = true, m_CanEditing = true;
    bool m_RequireArea = false;
    bool m_RequireSocket = false;
    bool m_IgnoreSocket = false;  // it never joins another
    bool m_ShowDebugs = false;    // tells the log why not

    bool CheckPlacingCondition() override;
    bool CheckDestroyCondition() override;
    bool CheckEditingCondition() override;

private:
    bool Refuse(std::string_view reason) const;
    BuildingArea* Area() const;
};

// Marks something that parts may overlap, if they name it. No scene of the game has it.
class BuildingCollisionSurface : public Component {
public:
    std::string m_SurfaceIdentifier, m_DefaultName;

    void OnEnable() override;
    void OnDisable() override;
};

// It overlaps nothing but surfaces that it names. Without any named everything is allowed.
class BuildingCollisionCondition : public BuildingCondition {
public:
    uint32_t m_LayerMask = 1;
    float m_Tolerance = 0.9f;        // of its size that counts
    int m_BuildingSurfaceFlags = 0;  // bit i: the manager's surface i
    bool m_ShowDebugs = false;

    bool ContainsSurface(const std::string& identifier) const;
    bool CheckPlacingCondition() override;
};

// It stands on something. What loses its support falls, and what stood on it follows.
class BuildingPhysicsCondition : public BuildingCondition {
public:
    // A place where support is looked for.
    struct StabilityRay {
        uint32_t m_LayerMask = 1;
        Bounds m_Bounds;                         // in the part
        bool m_RequireAnyCollider = false;       // ground will do
        std::vector<std::string> m_RequireType;  // parts of these types will do

        bool IsStable(const BuildingPart* part) const;
        bool Touches(const BuildingPart& other, const Transform& part) const;  // also one that is just going
    };

    std::vector<StabilityRay> m_Points;
    bool m_IsSleeping = false;           // always stands
    float m_FallingTime = 5;             // seconds until what fell is gone
    float m_CheckStabilityInterval = 1;  // seconds; 0: only when a part below is taken away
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

    int lostBy = 0;  // the number of who has taken away what it stood on; 0: nobody
    RoutineHandle check;
};

}  // namespace game::BrevaltCOnline
