#include "online/lobby/RegionSwitcher.h"

#include "engine/anim/Tween.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "engine/ui/Widgets.h"
#include "online/lobby/MultiplayerWindow.h"
#include "online/session/NetCore.h"

namespace game::TarnwickOnline {

void RegionSwitcher::Start() {
    if (!std::exchange(BlockCanvasGroup, false)) StartRoutine(Appear());
}

Routine RegionSwitcher::Appear() {
    canvasGroup->alpha = 0;
    co_await While([] { return Realtime().CurrentRegion().empty(); });
    Log::Info("REGION_HAS_BEEN_SET: " + Realtime().CurrentRegion());
    Tweens::Fade(*canvasGroup, 1, 0.5f);
}

void RegionSwitcher::Update() {
    const NetCore* core = NetCore::Instance();
    const auto window = MultiplayerWindow::Instance();
    if (core && window) window->Popups.RegionSwitching->SetActive(core->SwitchingRegion);
}

}  // namespace game::TarnwickOnline
