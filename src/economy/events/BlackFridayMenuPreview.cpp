#include "economy/events/BlackFridayMenuPreview.h"

#include "economy/events/NYEventHandler2026.h"
#include "economy/events/blackfriday/BlackFridayEventHandler.h"
#include "engine/anim/Tween.h"
#include "engine/base/Clock.h"

namespace game::Logic::BlackFridayEvent::UI {

const DatedEvent* BlackFridayMenuPreview::GetEvent() const { return BlackFridayEventHandler::Instance(); }
const DatedEvent* NYEventPreview2026::GetEvent() const { return NYEventHandler2026::Instance(); }

bool BlackFridayMenuPreview::IsEventEnded() const {
    const DatedEvent* event = GetEvent();
    return !event || event->GetEventStatus() == EventStatus::Ended;
}

void BlackFridayMenuPreview::Start() {
    if (IsEventEnded()) return Remove();
    _lastCheckTime = Time().RealNow();
    RedrawStatusText();
    RedrawTimeText();
    if (_currentStatus == EventStatus::Running) StartScale();
}

void BlackFridayMenuPreview::Update() {
    const double now = Time().RealNow();
    if (now - _lastUpdateTime > 1) {
        _lastUpdateTime = now;
        RedrawStatusText();
        RedrawTimeText();
    }
    if (now - _lastCheckTime > _checkInterval && IsEventEnded()) return Remove();
    if (_currentStatus == EventStatus::Running) StartScale();
}

void BlackFridayMenuPreview::RedrawStatusText() {
    const DatedEvent* event = GetEvent();
    const EventStatus status = event ? event->GetEventStatus() : EventStatus::Ended;
    if (std::exchange(_currentStatus, status) == status) return;
    if (status == EventStatus::Waiting) SetStatusText("Starts in:");
    if (status == EventStatus::Running) SetStatusText("Ends in:");
}

void BlackFridayMenuPreview::RedrawTimeText() {
    const bool waits = _currentStatus == EventStatus::Waiting, runs = _currentStatus == EventStatus::Running;
    SetTimeText(waits ? GetEvent()->GetTimeLeftToStart() : runs ? GetEvent()->GetTimeLeftToEnd() : "");
}

void BlackFridayMenuPreview::StartScale() {
    if (std::exchange(_isScaling, true)) return;
    if (_scalingUI) {
        Tweens::Kill(*_scalingUI);
        _scalingUI->SetLocalScale(Vector3::One);
        Tweens::Scale(*_scalingUI, 1.08f, _scaleTime).Ease(Ease::OutSine).Yoyo().RealTime();
    }
    if (_glow) _glow->SetActive(true);
}

void BlackFridayMenuPreview::StopScale() {
    if (!_scalingUI || !std::exchange(_isScaling, false)) return;
    Tweens::Kill(*_scalingUI);
    _scalingUI->SetLocalScale(Vector3::One);
    if (_glow) _glow->SetActive(false);
}

void BlackFridayMenuPreview::Remove() { Destroy(gameObject); }

}  // namespace game::Logic::BlackFridayEvent::UI
