#include "player/ControlPlace.h"

#include <map>

#include "engine/base/Static.h"
#include "player/MainUIManager.h"

namespace game {

namespace {

struct Home {
    Vector2 anchoredPosition;
    Vector3 scale;
};
const Static<std::map<int, Home>> homes;  // original places of moved controls, by control id

}  // namespace

CanvasRect* ControlPlace::Find(const MainUIManager& hud, std::string_view name) {
    const Transform* screen = hud.mainPlayScreen ? &hud.mainPlayScreen->GetTransform() : &hud.transform;
    Transform* own = screen->Find(name);
    if (!own) own = hud.transform.FindChildByName(name, false);
    return own ? own->GetComponent<CanvasRect>() : nullptr;
}

void ControlPlace::KeepHome(const CanvasRect& control) {
    homes->try_emplace(control.Id(), Home{control.AnchoredPosition(), control.transform.LocalScale()});
}

bool ControlPlace::HasLeftHome(const CanvasRect& control) { return homes->contains(control.Id()); }

ControlPlace ControlPlace::HomeOf(const CanvasRect& control) {
    const auto moved = homes->find(control.Id());
    const Home home =
        moved == homes->end() ? Home{control.AnchoredPosition(), control.transform.LocalScale()} : moved->second;
    const Transform* parent = control.transform.Parent();
    const auto* frame = parent ? parent->GetComponent<CanvasRect>() : nullptr;
    if (!frame) return {control.transform.Position(), home.scale};
    const Rect outer = frame->LocalRect();
    const Vector2 anchor = Vector2::Lerp(control.AnchorMin(), control.AnchorMax(), 0.5f);
    const Vector2 place = Vector2(outer.x, outer.y) + anchor * Vector2(outer.width, outer.height);
    return {parent->TransformPoint(Vector3(place + home.anchoredPosition)), home.scale};
}

}  // namespace game
