#include "weapons/JeckPackHolder.h"

#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "online/session/NetCore.h"
#include "player/CharacterHealth.h"
#include "player/ViewController.h"
#include "weapons/Character.h"
#include "weapons/JeckPackBahavior.h"

namespace game {

void JeckPackHolder::Start() {
    if (TarnwickOnline::NetCore::IsOnline()) return gameObject.SetActive(false);
    GameObject& root = visibilityRoot ? *visibilityRoot : gameObject;
    for (auto* renderer : root.GetComponentsInChildren<Renderer>(true))
        visibilityRenderers.emplace_back(renderer, renderer->Enabled());
    frames = Random().Range(0, Period());
}

void JeckPackHolder::Update() {
    const auto player = Ombrevo::Kestrune::Character::Instance();
    if (!player || (player->characterHealth && player->characterHealth->died) || ++frames < Period()) return;
    frames = 0;
    const ViewController* view = ViewController::Instance();
    const Camera* camera = view ? view->currentCamera.Get() : nullptr;
    if (!camera) camera = player->GetCameraWorld() ? player->GetCameraWorld() : Camera::Main();
    if (camera) Show(IsInView(*camera));
}

bool JeckPackHolder::IsInView(const Camera& camera) const {
    const float farthest = visibleDistance > 0 ? visibleDistance : 60;
    const Vector3 place = transform.Position();
    if (Vector3::Distance(place, camera.transform.Position()) > farthest) return false;
    const Vector3 view = camera.WorldToViewportPoint(place);
    const float padding = std::max(viewportPadding, 0.0f);
    const auto isInside = [&](float part) { return part >= -padding && part <= 1 + padding; };
    return view.z > 0 && isInside(view.x) && isInside(view.y);
}

void JeckPackHolder::Show(bool visible) {
    if (visible == isVisibleForCamera) return;
    isVisibleForCamera = visible;
    for (const auto& [renderer, wasOn] : visibilityRenderers)
        if (renderer) renderer->SetEnabled(visible && wasOn);
}

void JeckPackHolder::OnTriggerEnter(Collider& other) {
    if (other.GetComponent<CharacterHealth>()) TakeJeckpack();
}

void JeckPackHolder::TakeJeckpack() {
    if (const auto jetpack = JeckPackBahavior::Instance()) jetpack->SetFull();
    Destroy(gameObject);
}

}  // namespace game
