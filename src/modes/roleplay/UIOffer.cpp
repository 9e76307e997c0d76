#include "modes/roleplay/UIOffer.h"

#include "engine/anim/Tween.h"
#include "engine/ui/Widgets.h"

namespace game {

static void Bind(const Ref<Button>& button, std::function<void()> action) {
    if (!button) return;
    button->OnClick.Clear();
    if (action) button->OnClick.Add(std::move(action));
}

void UIOffer::Initialize(std::function<void()> onConfirm, std::function<void()> onReject) {
    Bind(_confirmButton, std::move(onConfirm));
    Bind(_rejectButton, std::move(onReject));
}

void UIOffer::Show() {
    if (_shown || !_canvasGroup) return;
    _shown = true;
    Tweens::Kill(*_canvasGroup);
    _canvasGroup->gameObject.SetActive(true);
    Tweens::Fade(*_canvasGroup, 1, 0.2f).RealTime();
}

void UIOffer::Hide() {
    if (!_shown || !_canvasGroup) return;
    _shown = false;
    Tweens::Kill(*_canvasGroup);
    Tweens::Fade(*_canvasGroup, 0, _fateOutTime).RealTime().OnComplete([popup = _canvasGroup] {
        popup->gameObject.SetActive(false);
    });
}

}  // namespace game
