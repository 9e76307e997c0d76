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
    // Returns the colliders that overlap the sphere and have the tag. An empty tag means any.
    static std::vector<engine::Collider*> CheckTrigger(engine::Vector3 point, float radius, uint32_t layerMask = ~0u,
                                                       std::string_view tag = {});
};
}  // namespace Physics

namespace UI {
struct UITools {
    static void ScrollToTop(engine::ScrollView& view);
    static void ScrollToBottom(engine::ScrollView& view);
    static void ScrollToLeft(engine::ScrollView& view);
    // Scrolls so that the item is at the viewport's position. The item must lie directly in the contents.
    static void ScrollToItem(engine::ScrollView& view, const engine::Transform& target);
    // Lays out the canvas now, for sizes that are needed within this frame.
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
    static int DestroyChilds(engine::Transform& parent);  // returns how many children there were
};
}  // namespace GameObjects

namespace NavMesh {
struct NavMeshTools {
    // Returns a random point on ground of the given kind, or `point` itself if there is none near it.
    static engine::Vector3 RandomPoint(engine::Vector3 point, float radius, std::string_view areaName = "Walkable");
};
}  // namespace NavMesh

}  // namespace game::QuorvantCOnline::Tools
