#include "weapons/SprayPaint.h"

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/render/ParticleEffect.h"
#include "player/CrosshairController.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/WeaponBuilder.h"
#include "world/ToolMarks.h"

namespace game {

game::SurfaceDrawing& SprayPaint::SurfaceDrawing() { return ToolMarks::Instance()->paint; }

void SprayPaint::Update() {
    Weapon::Update();
    const bool pressed = IsFireButtonPressed();
    if (pressed != _isDrawing) SetDrawing(pressed);
    if (auto* crosshair = pressed ? CrosshairController::Instance() : nullptr) crosshair->AddCrosshairRecoil();
}

void SprayPaint::LateUpdate() { SurfaceDrawing().Tick(); }

void SprayPaint::OnDisable() {
    if (_isDrawing) SetDrawing(false);
}

void SprayPaint::SetDrawing(bool on) {
    _isDrawing = on;
    if (on) {
        SurfaceDrawing()._paintFx = _paintFx.empty() ? Ref<ParticleSystem>() : _paintFx.front();
        SurfaceDrawing().UpdateFxColor();
    }
    if (_audioSource) on ? _audioSource->Play() : _audioSource->Stop();
    for (const auto& effect : _paintFx) {
        if (!effect) continue;
        effect->gameObject.SetActive(on);
        if (on) effect->Play();
    }
    SurfaceDrawing().SetDrawing(on);
}

namespace {

using Ombrevo::Kestrune::WeaponType;

const WeaponMaker sprayPaint(WeaponType::SprayPaint, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& can = object.AddComponent<SprayPaint>();
    Transform* muzzle = object.GetTransform().FindChildByName("Muzzle");
    GameObject& paint = GameObject::Create("Paint", muzzle ? muzzle : &object.GetTransform());
    paint.SetActive(false);
    can._paintFx = {BuildEffect("spray", paint)};
    can._audioSource = object.AddComponent<AudioSource>([](AudioSource& sound) {
        sound.playOnWake = false;
        sound.clip = MakeSound("stream", 31);
        sound.loop = true;
        sound.volume = 0.5f;
    });
    return can;
});

}  // namespace

}  // namespace game
