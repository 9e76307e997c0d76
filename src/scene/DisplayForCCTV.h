#pragma once

#include "engine/base/Component.h"
#include "engine/ui/Image.h"

namespace game {

class CCTV;

// A screen in the world that shows what a security camera sees. Cameras and screens find each other when they start.
class DisplayForCCTV : public Component {
public:
    Ref<CCTV> Cctv;
    Ref<RawImage> image;

    void ActivateCCTV(CCTV& camera);
    void Deactivate();

    void Start() override;
    void OnDestroy() override;
};

}  // namespace game
