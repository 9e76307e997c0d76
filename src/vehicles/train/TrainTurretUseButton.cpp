#include "vehicles/train/TrainTurretUseButton.h"

#include "engine/base/Coroutine.h"
#include "player/Character.h"
#include "player/ViewController.h"
#include "vehicles/CarEnterTrigger.h"

namespace game {

using Ombrevo::Kestrune::Character;

void TrainTurretUseButton::Start() {
    instance = Ref<TrainTurretUseButton>(this);
    if (_adIcon) _adIcon->SetActive(false);
    if (_button) _button->OnClick.Add(*this, &TrainTurretUseButton::TryActivateTurret);
}

void TrainTurretUseButton::OnEnable() {
    Character::OnChangedWeapon->Add(*this, &TrainTurretUseButton::OnChangedWeapon);
    _changingWeapon = !CarEnterTrigger::HandsAreFree();
    RedrawEnabledButton(!_changingWeapon);
}

void TrainTurretUseButton::OnDisable() { Character::OnChangedWeapon->RemoveAll(*this); }

void TrainTurretUseButton::OnChangedWeapon(Ombrevo::Kestrune::WeaponType) {
    _changingWeapon = true;
    RedrawEnabledButton(false);
}

void TrainTurretUseButton::RedrawEnabledButton(bool enabled) {
    if (_darkOverlay) _darkOverlay->SetActive(!enabled);
    if (_canvasGroup) _canvasGroup->alpha = enabled ? 1 : 0.5f;
}

void TrainTurretUseButton::Update() {
    if (_changingWeapon && CarEnterTrigger::HandsAreFree()) {
        _changingWeapon = false;
        RedrawEnabledButton(true);
    }
    const ViewController* view = ViewController::Instance();
    const Camera* camera = view ? view->currentCamera.Get() : nullptr;
    if (!_shown || !_target || !camera) return;
    const Vector3 place = camera->WorldToScreenPoint(_target->Position());
    if (place.z < 0)
        Hide();
    else
        transform.SetPosition({place.x, place.y, 0});
}

void TrainTurretUseButton::Show(std::function<void()> onClick, int) { Open(std::move(onClick), nullptr); }
void TrainTurretUseButton::Show(std::function<void()> onClick, Transform& target) { Open(std::move(onClick), &target); }

void TrainTurretUseButton::Open(std::function<void()> onClick, Transform* target) {
    if (_shown) return;
    _shown = true;
    _onButtonClick = std::move(onClick);
    _target = Ref<Transform>(target);
    if (_content) _content->SetActive(true);
}

void TrainTurretUseButton::Hide() {
    if (!std::exchange(_shown, false)) return;
    if (_content) _content->SetActive(false);
}

void TrainTurretUseButton::TryActivateTurret() {
    if (!_changingWeapon) StartRoutine(TakeSeat());
}

Routine TrainTurretUseButton::TakeSeat() {
    while (_shown && !CarEnterTrigger::HandsAreFree()) co_await NextFrame();
    if (_shown) ActivateTurret();
}

void TrainTurretUseButton::ActivateTurret() {
    if (_adIcon) _adIcon->SetActive(false);
    if (const auto click = _onButtonClick) click();
}

}  // namespace game
