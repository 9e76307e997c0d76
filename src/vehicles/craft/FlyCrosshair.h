#pragma once

#include "player/ViewController.h"
#include "vehicles/craft/FlyController.h"

namespace game {

// An artificial horizon: its line stays level while the craft rolls.
class FlyCrosshair : public Component {
public:
    Ref<Transform> _horizonLine;

    void Update() override {
        const ViewController* view = ViewController::Instance();
        if (view && view->activeFlyContoller) _target = Ref<Transform>(view->activeFlyContoller->transform);
        if (_target && _horizonLine) _horizonLine->SetLocalEulerAngles({0, 0, -_target->LocalEulerAngles().z});
    }

private:
    Ref<Transform> _target;
};

}  // namespace game
