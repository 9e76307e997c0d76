#include "weapons/Pickup.h"

#include <algorithm>

#include "core/GameStatus.h"
#include "core/Layers.h"
#include "core/UsualFrame.h"
#include "engine/anim/Tween.h"
#include "engine/base/World.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/ViewController.h"

namespace game {

void Pickup::Start() {
    if (GameStatus::IsOnline()) return gameObject.SetActive(false);
    GameObject& root = visibilityRoot ? *visibilityRoot : gameObject;
    for (auto* renderer : root.GetComponentsInChildren<Renderer>(true))
        visibilityRenderers.emplace_back(renderer, renderer->Enabled());
    frames = float(Random().Range(0, Period()));
}

void Pickup::Update() {
    const auto player = Ombrevo::Kestrune::Character::Instance();
    if (!player || (player->characterHealth && player->characterHealth->died)) return;
    if ((frames += Time().RealDelta() / UsualFrame) < float(Period())) return;
    frames = 0;
    const ViewController* view = ViewController::Instance();
    const Camera* camera = view ? view->currentCamera.Get() : nullptr;
    if (!camera) camera = player->GetCameraWorld() ? player->GetCameraWorld() : Camera::Main();
    if (!camera) return;
    const bool seen = IsInView(*camera);
    Show(seen);
    if (seen) OnSeen(*camera);
}

bool Pickup::IsNear(const Camera& camera) const {
    return Vector3::Distance(transform.Position(), camera.transform.Position()) <=
           (visibleDistance > 0 ? visibleDistance : 60);
}

bool Pickup::IsWithin(Vector3 view) const {
    const float padding = std::max(viewportPadding, 0.0f);
    const auto isInside = [&](float part) { return part >= -padding && part <= 1 + padding; };
    return isInside(view.x) && isInside(view.y);
}

bool Pickup::IsInView(const Camera& camera) const {
    const Vector3 view = camera.WorldToViewportPoint(transform.Position());
    return IsNear(camera) && view.z > 0 && IsWithin(view);
}

void Pickup::Show(bool visible) {
    if (visible == isVisibleForCamera) return;
    isVisibleForCamera = visible;
    for (const auto& [renderer, wasOn] : visibilityRenderers)
        if (renderer) renderer->SetEnabled(visible && wasOn);
}

void Floating::Start() {
    const Vector3 place = transform.Position();
    if (const auto ground =
            Physics().Raycast({place + Vector3::Up * 50, Vector3::Down}, 100, Layer::Mask(Layer::Default)))
        transform.SetPosition(ground.point + Vector3::Up * height);
    Tweens::MoveLocal(transform, transform.LocalPosition() + Vector3::Up * 0.25f, 1.2f).Ease(Ease::InOutSine).Yoyo();
}

void Floating::Update() { transform.Rotate({0, turn * Time().Delta(), 0}); }

}  // namespace game
