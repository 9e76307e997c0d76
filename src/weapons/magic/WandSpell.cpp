#include "weapons/magic/WandSpell.h"

#include "core/Layers.h"
#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/LocalPlayer.h"
#include "vehicles/tornado/FireTornado.h"
#include "weapons/JeckPackBahavior.h"
#include "weapons/PlayerShield.h"
#include "weapons/Pool.h"
#include "weapons/magic/SpellBullets.h"
#include "world/FireField.h"
#include "world/MapBarrier.h"

namespace game {

void WandSpell::Initialize(Ref<Transform> shootPoint, Ref<AudioSource> shootSoundSource, AudioClipRef shootSound,
                           Ref<Pool> projectilesPool) {
    _shootPoint = shootPoint;
    _shootSoundSource = shootSoundSource;
    _shootSound = std::move(shootSound);
    _projectilesPool = projectilesPool;
    _camera = Ref<Camera>(Camera::Main());
}

void WandSpell::PlaySound() const {
    if (_shootSoundSource && _shootSound) _shootSoundSource->PlayOneShot(_shootSound);
}

Ray WandSpell::View() const { return _camera ? _camera->ViewportPointToRay({0.5f, 0.5f}) : Ray{}; }

// --- Bolts ---

void BulletSpell::Shoot() {
    if (!_projectilesPool || !_shootPoint) return;
    GameObject& object = _projectilesPool->GetFromPool();
    if (auto* bullet = object.GetComponent<Bullet>()) bullet->damage = _damage;
    PlayerShield::LetPass(object);
    const auto [place, way] = GetStart();
    object.GetTransform().SetParent(nullptr);
    object.GetTransform().SetPose(place, way);
    object.SetActive(true);
    if (_shootSoundSource) _shootSoundSource->pitch = Random().Range(0.95f, 1.05f);
    PlaySound();
}

Pose BulletSpell::GetStart() const {
    const Ray view = View();
    const RaycastHit hit =
        Physics().Raycast(view, _maxDistance, ~Layer::Mask(Layer::PlayerParts, Layer::Character), Triggers::Ignore);
    const Vector3 target = hit ? hit.point : view.At(_maxDistance), tip = _shootPoint->Position();
    const Vector3 way = (target - tip).Normalized();
    // The wand reaches past a monster right before the player. From its tip, the bolt would throw it at the player.
    constexpr float mostAside = 0.7f;  // cosine of 45 degrees
    if (Vector3::Dot(way, view.direction) < mostAside) return {view.origin, Quaternion::LookRotation(view.direction)};
    return {tip, Quaternion::LookRotation(way)};
}

// --- Shield ---

void DefendosSpell::Shoot() {
    if (!_projectilesPool || !_shootPoint) return;
    GameObject& object = _projectilesPool->GetFromPool();
    if (auto* shield = object.GetComponent<PlayerShield>()) shield->Initialize(*_projectilesPool);
    object.GetTransform().SetParent(nullptr);
    object.GetTransform().SetPose(_shootPoint->Position(), Quaternion::Identity);
    object.SetActive(true);
    PlaySound();
}

// --- Lift ---

void JumpoSpell::Initialize(ICoroutineRunner& runner, Ref<ParticleSystem> fx) {
    _coroutineRunner = &runner;
    _fx = fx;
}

void JumpoSpell::Shoot() {
    _coroutineRunner->StopCoroutine(_jumpCoroutine);
    _jumpCoroutine = _coroutineRunner->StartCoroutine(Lift());
    PlaySound();
}

Routine JumpoSpell::Lift() {
    if (_fx) {
        _fx->gameObject.SetActive(true);
        _fx->Play();
    }
    const double start = Time().RealNow();
    while (Time().RealNow() - start < _jumpDuration) {
        const auto jetpack = JeckPackBahavior::Instance();
        if (LocalPlayer* player = LocalPlayer::Instance(); player && jetpack)
            player->OnTryJeckPack(jetpack->boostForce * 3);
        co_await NextFrame();
    }
}

// --- Ring of fire ---

void FlameoSpell::Shoot() {
    _coroutineRunner->StopCoroutine(_setFireCoroutine);
    _setFireCoroutine = _coroutineRunner->StartCoroutine(SetFire());
    PlaySound();
}

std::vector<Vector3> FlameoSpell::CirclePoints(Vector3 center, float radius, int count) {
    std::vector<Vector3> points;
    for (int i = 0; i < count && radius >= 0; ++i) {
        const float angle = float(i) * 2 * Pi / float(count);
        points.push_back(center + Vector3(std::cos(angle), 0, std::sin(angle)) * radius);
    }
    return points;
}

Routine FlameoSpell::SetFire() {
    co_await RealSeconds(0.4f);
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !_projectilesPool) co_return;
    for (const Vector3 point : CirclePoints(player->TargetTransform().Position(), _radus, _flamesCount)) {
        const RaycastHit ground = FindWall(point + Vector3::Up * 0.6f, point + Vector3::Down * 1.2f);
        if (ground)
            FireField::Lay(*_projectilesPool, _firePrefabRadius, ground.point + Vector3::Up * 0.05f, ground.normal);
    }
}

// --- Burning tornado ---

void TornadosSpell::Shoot() {
    const Ray view = View();
    const RaycastHit ground = FindWall(view.origin, view.origin + view.direction * _maxDistance);
    if (!ground || ground.normal.y <= 0.5f || !_tornadoPrefab) return;
    if (!_fireTornado) {
        GameObject& made = Instantiate(*_tornadoPrefab, ground.point, Quaternion::Identity);
        made.SetActive(true);
        _fireTornado = Ref<FireTornado>(made.GetComponentInChildren<FireTornado>(true));
        if (!_fireTornado) return;
    }
    GameObject& object = _fireTornado->TornadoController->gameObject;
    object.SetActive(true);
    object.GetTransform().SetPosition(ground.point);
    if (_fireTornado->_tornadoActivator) _fireTornado->_tornadoActivator->ActivateInstant();
    _fireTornado->TornadoController->SetKinematic(false);
    PlaySound();
}

void TornadosSpell::FixedTick() {
    if (!_fireTornado || !_fireTornado->TornadoController) return;
    const Ray view = View();
    const Vector3 farthest = view.origin + view.direction * _maxDistance;
    const RaycastHit hit = FindWall(view.origin, farthest);
    const Vector3 target = hit ? hit.point : farthest;
    TornadoController& controller = *_fireTornado->TornadoController;
    controller.MoveInDirection((target - controller.transform.Position()).Normalized());
}

void TornadosSpell::FinishShooting() {
    if (!_fireTornado || !_fireTornado->TornadoController) return;
    _fireTornado->TornadoController->SetKinematic(true);
    if (_fireTornado->_tornadoActivator) _fireTornado->_tornadoActivator->DeactivateInstant();
}

}  // namespace game
