/*
 * On start, offers this display to the cameras that have none. Linking stores a reference on both
 * sides and lets the camera draw into a texture that the display's image shows.
 */
#include "core/scene/DisplayForCCTV.h"

#include "engine/base/World.h"
#include "engine/render/Camera.h"
#include "world/CCTV.h"

namespace game {

void DisplayForCCTV::Start() {
    for (CCTV* camera : FindComponents<CCTV>())
        if (!camera->display) camera->ActivateCCTV(*this);
}

void DisplayForCCTV::ActivateCCTV(CCTV& camera) {
    Cctv = Ref<CCTV>(camera);
    camera.display = Ref<DisplayForCCTV>(this);
    // Without a camera or an image the link stands, but no texture is made.
    if (!camera.camera || !image) return;
    const auto picture = std::make_shared<RenderTexture>(1920, 1080);
    camera.camera->target = picture;
    image->texture = picture;
    image->gameObject.SetActive(true);
    camera.camera->gameObject.SetActive(true);
}

void DisplayForCCTV::Deactivate() {
    Cctv = Ref<CCTV>();
    if (image) image->gameObject.SetActive(false);
}

void DisplayForCCTV::OnDestroy() {
    if (Cctv) Cctv->Deactivate();
}

}  // namespace game
