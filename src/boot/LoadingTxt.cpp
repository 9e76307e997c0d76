/*
 * Steps the caption from no dots to three and round again, twice a second, and stops the old run
 * before enabling starts another.
 */
#include "boot/LoadingTxt.h"

#include "engine/base/Coroutine.h"

namespace game {

void LoadingTxt::OnEnable() {
    StopCoroutine();
    if (_autoStart) _loadingAnimation = StartRoutine(LoadTxt());
}

void LoadingTxt::StopCoroutine() {
    _loadingAnimation.Stop();
    _loadingAnimation = {};
}

Routine LoadingTxt::LoadTxt() {
    for (int dots = 0;; dots = (dots + 1) % 4) {
        if (loadTxt) loadTxt->SetText("Loading" + std::string(dots, '.'));
        co_await Seconds(0.5f);
    }
}

}  // namespace game
