#include "world/CCTV.h"

#include "core/scene/DisplayForCCTV.h"
#include "engine/base/World.h"
#include "engine/render/Camera.h"

namespace game {

void CCTV::Start() {
    if (display) return;
    for (DisplayForCCTV* screen : FindComponents<DisplayForCCTV>())
        if (!screen->Cctv) return ActivateCCTV(*screen);
}

void CCTV::ActivateCCTV(DisplayForCCTV& screen) {
    display = Ref<DisplayForCCTV>(screen);
    screen.ActivateCCTV(*this);
    if (camera) camera->gameObject.SetActive(true);
}

void CCTV::Deactivate() {
    display = Ref<DisplayForCCTV>();
    if (camera) camera->gameObject.SetActive(false);
}

void CCTV::OnDestroy() {
    if (display && display->Cctv == this) display->Deactivate();
}

}  // namespace game
