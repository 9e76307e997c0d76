#include "core/Layers.h"
#include "engine/base/Coroutine.h"
#include "engine/render/Camera.h"
#include "player/CharacterHealth.h"
#include "player/LocalPlayer.h"
#include "weapons/Pool.h"
#include "weapons/forms/TheRamFire.h"
#include "weapons/forms/TheRamTeleport.h"
#include "world/FireField.h"
#include "world/MapBarrier.h"

namespace game {

static RaycastHit GroundInView(float distance) {
    const LocalPlayer* player = LocalPlayer::Instance();
    const Camera* eyes = player ? player->Eyes() : nullptr;
    if (!eyes) return {};
    const Vector3 from = eyes->transform.Position();
    return FindWall(from, from + eyes->transform.Forward() * distance);
}

// --- Fire ---

void TheRamFire::Start() {
    MorphSpecialWeapon::Start();
    if (fireFlatPool) _fireRadius = FireField::RadiusOf(*fireFlatPool);
}

void TheRamFire::Shoot() {
    if (const RaycastHit ground = GroundInView(200); ground && fireFlatPool)
        FireField::Lay(*fireFlatPool, _fireRadius, ground.point + ground.normal * 0.02f, ground.normal);
}

// --- Teleport ---

void TheRamTeleport::Start() {
    MorphSpecialWeapon::Start();
    if (_disappearFx) _fxLocalPos = _disappearFx->transform.LocalPosition();
}

void TheRamTeleport::Update() {
    const bool pressed = IsButtonPressed(), begins = pressed && !_buttonWasPressed;
    _buttonWasPressed = pressed;
    if (!begins || !IsShotDue()) return;
    _lastShotTime = Time().RealNow();
    Shoot();
}

void TheRamTeleport::Shoot() {
    if (_disappearFx) {
        _disappearFx->transform.SetParent(&transform);
        _disappearFx->transform.SetLocalPosition(_fxLocalPos);
    }
    const RaycastHit ground = GroundInView(500);
    if (!ground || ground.normal.y < 0.5f) return;
    StopRoutine(teleport);
    teleport = StartRoutine(Teleport(ground.point));
}

Routine TheRamTeleport::Teleport(Vector3 target) {
    if (_teleportFxTransform) _teleportFxTransform->SetParent(&transform);
    if (_disappearFx) {
        _disappearFx->transform.SetParent(nullptr);
        _disappearFx->Play();
    }
    if (_appearSound) {  // plays at the place that the player leaves
        _appearSound->transform.SetParent(nullptr);
        _appearSound->PlayOneShot(_appearSound->clip);
    }
    co_await Seconds(0.15f);
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !player->IsAlive()) co_return;
    player->MoveTo(target);
    Transform& body = player->TargetTransform();
    if (_appearFx) _appearFx->Play();
    if (_teleportFxTransform) {
        _teleportFxTransform->SetParent(nullptr);
        _teleportFxTransform->SetPose(body.Position() + Vector3::Up * 0.1f, body.Rotation());
        _teleportFxTransform->gameObject.SetActive(true);
    }
    if (_appearTeleportFx) _appearTeleportFx->Play();
    if (_appearSound) {
        _appearSound->transform.SetParent(&body);
        _appearSound->transform.SetLocalPosition(Vector3::Zero);
    }
}

}  // namespace game
