// Parts of the play screen that move, pulse or fade to be noticed.

#include <cmath>
#include <utility>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/ui/Widgets.h"
#include "player/BouncingUI.h"
#include "player/ButtonUI.h"
#include "player/CircularUiMover.h"
#include "player/UIScaler.h"

namespace game {

// --- Swelling ---

void UIScaler::OnEnable() {
    if (!_enabled) return;
    if (!_targetUI) _targetUI = GetComponent<CanvasRect>();
    if (_scale == 0) _scale = 1.15f;
    _targetUI->transform.SetLocalScale(Vector3::One);
    _sequence = Tweens::Scale(_targetUI->transform, _scale, 1).Yoyo();
}

void UIScaler::Stop(bool forGood) {
    _sequence.Kill();
    if (forGood) _enabled = false;
}

void BouncingUI::Bounce() {
    constexpr Vector3 rest{1, 1, 1}, swollen{1.1f, 1.1f, 1};
    sequence.Kill();
    transform.SetLocalScale(rest);
    sequence = Tweens::Scale(transform, swollen, 0.5f).Ease(Ease::Linear).Yoyo();
}

void BouncingUI::OnDisable() {
    sequence.Kill();
    transform.SetLocalScale(Vector3::One);
}

// --- Fading ---

void ButtonUI::Initialize(std::function<void()> onClick) {
    if (_button && onClick) _button->OnClick.Add(*this, std::move(onClick));
}

void FadingElement::Show_FadeIn() {
    Tweens::Kill(*_canvasGroup);
    _canvasGroup->gameObject.SetActive(true);
    Tweens::Fade(*_canvasGroup, 1, 0.2f);
}

void FadingElement::Hide_FadeOut() {
    Tweens::Kill(*_canvasGroup);
    Tweens::Fade(*_canvasGroup, 0, _fateOutTime).OnComplete([this] { _canvasGroup->gameObject.SetActive(false); });
}

bool FadingElement::Show() {
    if (std::exchange(_shown, true)) return false;
    Show_FadeIn();
    return true;
}

bool FadingElement::Hide() {
    if (!std::exchange(_shown, false)) return false;
    Hide_FadeOut();
    return true;
}

// --- Moving in a circle ---

void CircularUiMover::Start() {
    _center = GetComponent<CanvasRect>()->AnchoredPosition();
    _angle = _time = 0;
}

void CircularUiMover::Update() {
    const float time = Time().Delta();
    _time += time;
    const float eased = Math::Clamp01(Eased(_ease, std::fmod(_time, _duration) / _duration));
    _angle += time * _baseSpeed * Math::Lerp(_minSpeedMultiplier, 1, eased);
    GetComponent<CanvasRect>()->SetAnchoredPosition(_center + Vector2(std::cos(_angle), std::sin(_angle)) * _radius);
}

}  // namespace game
