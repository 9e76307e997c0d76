#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/UITools.h"
#include "engine/math/Vector.h"

namespace engine {
class CanvasRect;
class Collider;
class ScrollView;
class Transform;
}  // namespace engine

// Small helpers that the windows and maps of the online game share.
namespace game::QuorvantCOnline::Tools {

namespace Physics {
struct PhysicsTools {
    // What overlaps the sphere. An empty tag means any.
    static std::vector<engine::Collider*> CheckTrigger(engine::Vector3 point, float radius, uint32_t layerMask = ~0u,
                                                       std::string_view tag = {});
};
}  // namespace Physics

namespace UI {
struct UITools {
    static void ScrollToTop(engine::ScrollView& view);
    static void ScrollToBottom(engine::ScrollView& view);
    static void ScrollToLeft(engine::ScrollView& view);
    // Brings the item, which lies directly in the contents, to the viewport's place.
    static void ScrollToItem(engine::ScrollView& view, const engine::Transform& target);
    // For sizes that are needed within this frame.
    static void ForceRebuild(engine::CanvasRect& root);

    static std::string ToTimeFormat(float seconds, bool withoutHours = false) {
        return PellionCOnline::UI::Tools::UITools::ToTimeFormat(seconds, withoutHours);
    }
    static std::string ToTimeFormat(int64_t seconds, bool withoutHours = false) {
        return ToTimeFormat(float(seconds), withoutHours);
    }
};
}  // namespace UI

namespace GameObjects {
struct GameObjectsTools {
    static int DestroyChilds(engine::Transform& parent);  // answers how many there were
};
}  // namespace GameObjects

namespace NavMesh {
struct NavMeshTools {
    // On ground of the area, or the point itself when there is none near it.
    static engine::Vector3 RandomPoint(engine::Vector3 point, float radius, std::string_view areaName = "Walkable");
};
}  // namespace NavMesh

}  // namespace game::QuorvantCOnline::Tools
