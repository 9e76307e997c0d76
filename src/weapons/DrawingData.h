#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

namespace game {

// One stroke of the spray can. It is saved with scenes and sent to other players.
struct DrawingData {
    std::vector<Vector3> Points;  // slightly above the surface
    Vector3 ViewDirection;        // points into the surface
    std::string ColorHtml;        // RRGGBB

    // --- Only in saves, for paint on a character, who may lie otherwise after a load ---
    int On = 0;          // the character's number in the file
    std::string Limb{};  // the name of the painted limb, and where it was
    Vector3 LimbPosition{};
    Quaternion LimbRotation{0, 0, 0, 0};

    // Moves the stroke with its surface, which was at `from` and is now at `to`.
    void Move(const Pose& from, const Pose& to) {
        const Quaternion turn = to.rotation * from.rotation.Inverse();
        for (Vector3& point : Points) point = to.position + turn * (point - from.position);
        ViewDirection = turn * ViewDirection;
    }

    template <class Visitor> void VisitFields(Visitor& visitor) {
        visitor.Fields("Points, ViewDirection, ColorHtml", Points, ViewDirection, ColorHtml);
        visitor.Fields("On, Limb, LimbPosition, LimbRotation", On, Limb, LimbPosition, LimbRotation);
    }
    template <class Visitor> void VisitFields(Visitor& visitor) const {
        visitor.Fields("Points, ViewDirection, ColorHtml", Points, ViewDirection, ColorHtml);
        if (On != 0) visitor.Fields("On, Limb, LimbPosition, LimbRotation", On, Limb, LimbPosition, LimbRotation);
    }
};

struct DrawingsSavedData {
    std::vector<DrawingData> DrawingsData;

    RECORD_FIELDS(DrawingsData)
};

}  // namespace game
