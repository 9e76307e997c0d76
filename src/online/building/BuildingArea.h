#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/math/Geometry.h"

namespace game::BrevaltCOnline {

class BuildingPart;

// A region of the map that says which building parts may be placed, changed and removed in it.
class BuildingArea : public Component {
public:
    enum class ShapeType { SPHERE, BOUNDS };
    using Parts = std::vector<Ref<BuildingPart>>;

    ShapeType m_Shape = ShapeType::SPHERE;
    float m_Radius = 5;                        // metres
    Bounds m_Bounds{{}, Vector3::One * 0.5f};  // in the area's own coordinates
    // False: only the parts of the next list. The next two flags have lists, too.
    bool m_CanPlacingAnyBuildingParts = true;
    Parts m_CanPlacingSpecificBuildingParts;
    bool m_CanEditingAnyBuildingParts = true;
    Parts m_CanEditingSpecificBuildingParts;
    bool m_CanDestroyingAnyBuildingParts = true;
    Parts m_CanDestroyingSpecificBuildingParts;
    Event<Ref<BuildingPart>> OnRegisterBuildingPartEvent;
    Event<> OnUnregisterBuildingPartEvent;

    const Parts& RegisteredBuildingParts() const { return m_RegisteredBuildingParts; }
    void RegisterBuildingPart(Ref<BuildingPart> part);
    void UnregisterBuildingPart(Ref<BuildingPart> part);
    bool Contains(Vector3 position) const;
    bool CanPlacingBuildingPart(const BuildingPart& part) const { return Has(m_CanPlacingSpecificBuildingParts, part); }
    bool CanEditingBuildingPart(const BuildingPart& part) const { return Has(m_CanEditingSpecificBuildingParts, part); }
    bool CanDestroyBuildingPart(const BuildingPart& part) const {
        return Has(m_CanDestroyingSpecificBuildingParts, part);
    }

    void OnEnable() override;
    void OnDestroy() override;

private:
    static bool Has(const Parts& templates, const BuildingPart& part);

    Parts m_RegisteredBuildingParts;
};

}  // namespace game::BrevaltCOnline
