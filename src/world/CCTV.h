#pragma once

#include "engine/base/Component.h"

namespace game {

class DisplayForCCTV;

// A security camera. It films only while a screen shows its picture: see DisplayForCCTV.
class CCTV : public Component {
public:
    Ref<Camera> camera;
    Ref<DisplayForCCTV> display;

    void ActivateCCTV(DisplayForCCTV& screen);
    void Deactivate();

    void OnDestroy() override;
};

}  // namespace game
