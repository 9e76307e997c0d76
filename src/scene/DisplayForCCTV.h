#pragma once

#include "engine/base/Component.h"
#include "engine/ui/Image.h"

namespace game {

class CCTV;

// A screen in the world that shows what a security camera sees. Each screen takes a camera that no other one uses.
// Drawing a camera's picture is slow, so the screens that the player can see are updated in turn, one in each frame.
class DisplayForCCTV : public Component {
public:
    Ref<CCTV> Cctv;
    Ref<RawImage> image;

    void ActivateCCTV(CCTV& camera);
    void Deactivate();

    void Update() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    bool IsInSight() const;
};

}  // namespace game
