#include "economy/events/AirdropPointer.h"

#include <algorithm>

#include "engine/base/Coroutine.h"
#include "player/LocalPlayer.h"

namespace game {

void AirdropPointer::Update() {
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player) return;
    constexpr float nearest = 5, farthest = 100;
    const float distance = Vector3::Distance(player->TargetTransform().Position(), transform.Position());
    const float part = (std::clamp(distance, nearest, farthest) - nearest) / (farthest - nearest);
    _pointer->SetLocalPosition({0, _minPosY + part * (_maxPosY - _minPosY), 0});
}

void AirdropPointer::Show(float duration) {
    _showPointerCoroutine.Stop();
    if (duration > 0)
        _showPointerCoroutine = StartRoutine(ShowFor(duration));
    else
        _pointer->gameObject.SetActive(true);
}

Routine AirdropPointer::ShowFor(float seconds) {
    _pointer->gameObject.SetActive(true);
    co_await RealSeconds(seconds);
    _pointer->gameObject.SetActive(false);
}

void AirdropPointer::Hide() {
    _showPointerCoroutine.Stop();
    _pointer->gameObject.SetActive(false);
}

}  // namespace game
