#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"

namespace game::BrevaltCOnline {

class BuildingPart;

// A place on a building part where others can join it. Each of its snapping points says which, and how they stand then.
class BuildingSocket : public Component {
public:
    struct SnappingPointSettings {
        enum class MatchType { BUILDING_PART_REFERENCE, BUILDING_PART_TYPE };

        MatchType m_MatchBy = MatchType::BUILDING_PART_REFERENCE;
        Ref<BuildingPart> m_BuildingPart;  // a template
        std::string m_Type;
        Vector3 m_Position, m_Rotation, m_Scale = Vector3::One;  // in the socket, the rotation in degrees
    };

    std::vector<SnappingPointSettings> m_SnappingPoints;
    float m_SocketRadius = 0.25f;
    bool IsDisabled = false;

    BuildingPart* GetBuildingPart() const;
    BuildingPart* Preview() const { return m_Preview.Get(); }
    bool SocketBusy() const { return m_SocketBusy; }  // when it was last asked
    // The point that takes this part; null for none.
    const SnappingPointSettings* GetOffset(const BuildingPart& part) const;
    bool IsFitting(const BuildingPart* part) const;
    // Whether one of its kind stands there already.
    bool IsBusy(const BuildingPart& part);
    // Puts the part where the point says. The extra rotation counts for parts that turn on sockets.
    bool Snap(BuildingPart* part, const SnappingPointSettings& point, Vector3 extraRotation = {}) const;
    // The template that a point shows; null, with a warning, when the manager lacks it.
    BuildingPart* GetOffsetBuildingPart(const SnappingPointSettings& point) const;
    // A ghost of what belongs there.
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
