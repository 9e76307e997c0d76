#include "core/ToolLibrary.h"

#include "engine/base/RandomSource.h"
#include "engine/base/World.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"

namespace game::QuorvantCOnline::Tools {

using namespace engine;

std::vector<Collider*> Physics::PhysicsTools::CheckTrigger(Vector3 point, float radius, uint32_t layerMask,
                                                           std::string_view tag) {
    auto found = engine::Physics().OverlapSphere(point, radius, layerMask);
    if (!tag.empty()) std::erase_if(found, [&](const Collider* each) { return each->gameObject.Tag() != tag; });
    return found;
}

void UI::UITools::ScrollToTop(ScrollView& view) { view.SetPosition({0, 1}); }
void UI::UITools::ScrollToBottom(ScrollView& view) { view.SetPosition({0, 0}); }
void UI::UITools::ScrollToLeft(ScrollView& view) { view.SetPosition({0, view.Position().y}); }

void UI::UITools::ScrollToItem(ScrollView& view, const Transform& target) {
    if (!view.content) return;
    const Vector3 place = view.transform.LocalPosition() + target.LocalPosition();
    view.content->transform.SetLocalPosition({-place.x, -place.y, 0});
}

void UI::UITools::ForceRebuild(CanvasRect& root) {
    if (Canvas* canvas = root.GetCanvas()) canvas->Rebuild();
}

int GameObjects::GameObjectsTools::DestroyChilds(Transform& parent) {
    const auto children = parent.Children();
    for (Transform* child : children) Destroy(child->gameObject);
    return int(children.size());
}

Vector3 NavMesh::NavMeshTools::RandomPoint(Vector3 point, float radius, std::string_view areaName) {
    const int area = Navigation().AreaByName(areaName);
    for (int i = 0; i < 20 && area >= 0; ++i)
        if (const auto found = Navigation().Nearest(point + Random().InUnitSphere() * radius, 50, 1u << area))
            return *found;
    return point;
}

}  // namespace game::QuorvantCOnline::Tools
