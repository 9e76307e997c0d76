#pragma once

#include "engine/base/Component.h"
#include "engine/render/LineRenderer.h"

namespace game {

// A short flash: a line from this object to the first thing in front of it. It is shown when the object is switched on,
// and switches it off again.
class Laser : public Component {
public:
    Ref<LineRenderer> lr;  // null: the one on this object
    float time = 0;        // real seconds since it was switched on

    void Start() override;
    void OnEnable() override { time = 0; }
    void Update() override;
    void LateUpdate() override;
};

}  // namespace game
