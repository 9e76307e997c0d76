#include "scene/DisplayForCCTV.h"

#include "catalogue/Catalogue.h"
#include "engine/base/Clock.h"
#include "engine/base/World.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "world/CCTV.h"

namespace game {

void DisplayForCCTV::Update() {
    if (Cctv) return;
    for (CCTV* camera : FindComponents<CCTV>())
        if (!camera->display) return camera->ActivateCCTV(*this);
}

// The first screen that is called in a frame chooses the camera for all of them.
void DisplayForCCTV::LateUpdate() {
    static Static<int64_t> frame{-1};
    if (std::exchange(*frame, int64_t(Time().Frame())) == int64_t(Time().Frame())) return;
    std::vector<Camera*> seen;
    for (const DisplayForCCTV* screen : FindComponents<DisplayForCCTV>()) {
        Camera* eye = screen->Cctv ? screen->Cctv->camera.Get() : nullptr;
        if (!eye) continue;
        eye->SetEnabled(false);
        if (screen->IsInSight()) seen.push_back(eye);
    }
    if (!seen.empty()) seen[Time().Frame() % seen.size()]->SetEnabled(true);
}

bool DisplayForCCTV::IsInSight() const {
    if (!image) return false;
    const Transform& front = image->transform;
    const Bounds bounds{front.Position(), Vector3::One * 0.3f * front.LossyScale().x};
    for (const Camera* eyes : Camera::All())
        if (eyes->IsActiveAndEnabled() && !eyes->target && eyes->Sees(bounds) &&
            Vector3::Dot(front.Position() - eyes->transform.Position(), front.Forward()) > 0)
            return true;
    return false;
}

void DisplayForCCTV::ActivateCCTV(CCTV& camera) {
    Cctv = Ref<CCTV>(camera);
    camera.display = Ref<DisplayForCCTV>(this);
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

namespace {

// Gives the old television a screen, which shows the picture of a security camera if the map has one.
void AddScreen(GameObjectType type, const CatalogueRow&, GameObject& root) {
    if (type != GameObjectType::TV) return;
    GameObject& screen = CreateCanvasObject("Screen", &root.GetTransform());
    screen.GetTransform().SetLocalPose({0.1f, 0.75f, 0.295f}, Quaternion::Euler({0, 180, 0}));
    screen.GetComponent<CanvasRect>()->SetSizeDelta({0.54f, 0.4f});
    screen.AddComponent<Canvas>().inWorld = true;
    GameObject& picture = CreateCanvasObject("Picture", &screen.GetTransform());
    picture.GetComponent<CanvasRect>()->Stretch();
    picture.SetActive(false);
    auto& image = picture.AddComponent<RawImage>();
    image.part = {0.12f, 0, 0.76f, 1};  // cuts off the sides, since the screen is narrower than the camera's picture
    image.isTarget = false;
    screen.SetLayerInTree(root.Layer());
    root.AddComponent<DisplayForCCTV>().image = image;
}
const ArchetypePart screen("furniture", 300, AddScreen);

}  // namespace

}  // namespace game
