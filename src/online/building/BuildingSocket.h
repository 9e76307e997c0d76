#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"

namespace game::BrevaltCOnline {

class BuildingPart;

// A place on a building part where others can join it. Each snapping point says which parts it takes, and how they
// stand then.
class BuildingSocket : public Component {
public:
    struct SnappingPointSettings {
        enum class MatchType { BUILDING_PART_REFERENCE, BUILDING_PART_TYPE };

        MatchType m_MatchBy = MatchType::BUILDING_PART_REFERENCE;
        Ref<BuildingPart> m_BuildingPart;  // a template
        std::string m_Type;
        Vector3 m_Position, m_Rotation, m_Scale = Vector3::One;  // relative to the socket; the rotation in degrees
    };

    std::vector<SnappingPointSettings> m_SnappingPoints;
    float m_SocketRadius = 0.25f;
    bool IsDisabled = false;

    BuildingPart* GetBuildingPart() const;
    BuildingPart* Preview() const { return m_Preview.Get(); }
    bool SocketBusy() const { return m_SocketBusy; }  // the last result of IsBusy
    // Returns the snapping point that takes this part, or null.
    const SnappingPointSettings* GetOffset(const BuildingPart& part) const;
    bool IsFitting(const BuildingPart* part) const;
    // Whether a part of the same kind already stands there.
    bool IsBusy(const BuildingPart& part);
    // Moves the part to the snapping point. `extraRotation`, in degrees, only counts for parts that can be turned on
    // sockets.
    bool Snap(BuildingPart* part, const SnappingPointSettings& point, Vector3 extraRotation = {}) const;
    // Returns the template that belongs to a snapping point; null, with a warning in the log, if the manager lacks it.
    BuildingPart* GetOffsetBuildingPart(const SnappingPointSettings& point) const;
    // Shows a ghost of the part that belongs at the snapping point.
    void ShowPreview(const SnappingPointSettings& point);
    void ClearPreview();

    void OnEnable() override;
    void OnDestroy() override;
    void OnApplicationQuit() override { m_IsQuitting = true; }

private:
    Ref<BuildingPart> m_Preview;
    bool m_SocketBusy = false, m_IsQuitting = false;
};

}  // namespace game::BrevaltCOnline
