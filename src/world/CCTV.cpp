#include "world/CCTV.h"

#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/render/Camera.h"
#include "scene/DisplayForCCTV.h"

namespace game {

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

namespace {

void AddEye(GameObjectType type, const CatalogueRow&, GameObject& root) {
    if (type != GameObjectType::CCTV) return;
    GameObject& eye = root.AddChild("Eye");
    eye.SetActive(false);
    eye.GetTransform().SetLocalPose({0, 2.32f, 0.62f}, Quaternion::Euler({14, 0, 0}));
    auto& camera = eye.AddComponent<Camera>();
    camera.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    root.AddComponent<CCTV>().camera = camera;
}
const ArchetypePart eye("prop", 300, AddEye);

}  // namespace

}  // namespace game
