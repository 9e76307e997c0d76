#pragma once

#include "engine/anim/Tween.h"
#include "engine/ui/CanvasRect.h"

namespace game {

// Makes a control grow and shrink for as long as it is shown.
class UIScaler : public Component {
public:
    Ref<CanvasRect> _targetUI;  // if not set: this object
    float _scale = 1.15f;

    void Stop(bool forGood);

    void OnEnable() override;
    void OnDisable() override { Stop(false); }

private:
    Tween _sequence;
    bool _enabled = true;
};

}  // namespace game
