#pragma once

#include "engine/base/Component.h"
#include "engine/physics/Body.h"
#include "engine/render/TrailRenderer.h"

namespace game::TarnwickOnline {

// Makes the texture on the trail of an engine run backwards, the faster the body flies.
class TrailRendererScroller : public Component {
public:
    Ref<Body> m_Rigidbody;
    Ref<TrailRenderer> trailRenderer;  // if null, the one on this object is used

    void Start() override;
    void Update() override;
};

}  // namespace game::TarnwickOnline
