#pragma once

#include "engine/base/Component.h"
#include "engine/render/LineRenderer.h"

namespace game {

// A short flash: a line to the first thing in front of it. It shows whenever its object is switched on.
class Laser : public Component {
public:
    Ref<LineRenderer> lr;  // its own
    float time = 0;        // real seconds for which it has been shown

    void Start() override;
    void OnEnable() override { time = 0; }
    void Update() override;
    void LateUpdate() override;
};

}  // namespace game
