#include "online/vehicles/effects/TrailRendererScroller.h"

#include <cmath>

#include "engine/base/Clock.h"

namespace game::TarnwickOnline {

void TrailRendererScroller::Start() {
    if (!trailRenderer) trailRenderer = Ref<TrailRenderer>(GetComponent<TrailRenderer>());
    if (!m_Rigidbody) m_Rigidbody = Ref<Body>(GetComponentInParent<Body>(true));
}

void TrailRendererScroller::Update() {
    if (!m_Rigidbody || !trailRenderer || trailRenderer->materials.empty()) return;
    Material& looks = trailRenderer->OwnMaterial();
    const double way = double(m_Rigidbody->Velocity().Length()) * looks.textureScale.x * -Time().Now();
    looks.textureOffset = {float(std::fmod(way, 1.0)), 0};
}

}  // namespace game::TarnwickOnline
