#include "modes/party/steal/StunnedPlayer.h"

#include "core/Layers.h"
#include "engine/base/Coroutine.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/party/steal/Player_BotTarget.h"
#include "player/InCarButton.h"
#include "player/MainUIManager.h"

namespace game::Logic::StealMode {

void StunnedPlayer::Show(Vector3 position, Quaternion rotation, Vector3 direction) {
    _stunnedPlayerObject->GetTransform().SetPose(position, rotation);
    _stunnedPlayerObject->SetActive(true);
    flight = direction.WithY(0).Normalized();
    if (flight == Vector3::Zero) flight = rotation * Vector3::Back;
    if (const auto hud = MainUIManager::Instance(); hud && hud->inCarButton) hud->inCarButton->Deactivate();
    constexpr float push = 15;
    _botQelRagdoll->RagdollIn(direction, push);
    StartGetUpCoroutine();
}

void StunnedPlayer::StartGetUpCoroutine() {
    StopGetUpCoroutine();
    _getUpDelayedCoroutine = StartRoutine(GetUpDelayed());
}

// Lets the camera look at the copy from the side, near whoever hit the player. Walls bring it closer.
void StunnedPlayer::LateUpdate() {
    const Transform* hips = _stunnedPlayerObject->ActiveSelf() ? _botQelRagdoll->_hipsTransform.Get() : nullptr;
    if (!hips) return;
    constexpr float distance = 4;
    const Vector3 body = hips->Position() + Vector3::Up * 0.3f;
    const Vector3 aside = Vector3::Cross(Vector3::Up, flight);
    const Vector3 way = (aside + Vector3::Up * 0.6f - flight * 0.6f).Normalized();
    const RaycastHit wall = Physics().SphereCast({body, way}, 0.25f, distance,
                                                 Layer::Mask(Layer::Default, Layer::Obstacle, Layer::GravyGunObject));
    const Vector3 place = body + way * (wall ? wall.distance : distance);
    _camera->SetPose(place, Quaternion::LookRotation(body - place));
}

Routine StunnedPlayer::GetUpDelayed() {
    co_await RealSeconds(lies);
    _botQelRagdoll->GetUp();
    while (_botQelRagdoll->State() != RagdollState::Animated) co_await NextFrame();
    co_await RealSeconds(stands);
    Hide();
}

void StunnedPlayer::Hide() {
    _stunnedPlayerObject->SetActive(false);
    for (Player_BotTarget* player : FindComponents<Player_BotTarget>(true)) player->FinishStun();
}

}  // namespace game::Logic::StealMode
