#include "vehicles/tank/RunningTrack.h"

#include "engine/math/MathHelpers.h"
#include "engine/render/MeshRenderer.h"

namespace game {

void RunningTrack::Start() {
    above = Ref<Transform>(transform.Find("LinksAbove"));
    below = Ref<Transform>(transform.Find("LinksBelow"));
    if (const auto* looks = GetComponent<MeshRenderer>()) foot = looks->mesh->GetBounds().center.WithY(0);
    lastPlace = Foot();
}

// All links look the same, so they move half a link to either side and then jump back by a whole one.
void RunningTrack::Update() {
    constexpr float link = 0.265f;  // metres from one to the next
    const Vector3 place = Foot();
    way = Math::Repeat(way + Vector3::Dot(place - lastPlace, transform.Forward()) / transform.LossyScale().z, link);
    lastPlace = place;
    const float ahead = way < link / 2 ? way : way - link;
    if (above) above->SetLocalPosition({0, 0, ahead});
    if (below) below->SetLocalPosition({0, 0, -ahead});
}

}  // namespace game
