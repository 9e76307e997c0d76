#include "online/play/SprayPaintOnline.h"

#include "engine/audio/AudioSource.h"
#include "player/CrosshairController.h"
#include "world/ToolMarks.h"

namespace game {

void SprayPaintOnline::OnFireDown() {
    const auto marks = ToolMarks::Instance();
    if (_isDrawing || !marks) return;
    _isDrawing = true;
    ShowStream(true);
    marks->paint._paintFx = _paintFx.empty() ? Ref<ParticleSystem>() : _paintFx.front();
    marks->paint.UpdateFxColor();
    if (_audioSource) _audioSource->Play();
    for (const auto& effect : _paintFx) {
        if (!effect) continue;
        effect->gameObject.SetActive(true);
        effect->Play();
    }
    marks->paint.SetDrawing(true);
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
}

void SprayPaintOnline::LateUpdate() {
    if (_isDrawing) ToolMarks::Instance()->paint.Tick();
}

void SprayPaintOnline::StopDrawing() {
    if (!std::exchange(_isDrawing, false)) return;
    ShowStream(false);
    if (_audioSource) _audioSource->Stop();
    for (const auto& effect : _paintFx)
        if (effect) effect->gameObject.SetActive(false);
    if (const auto marks = ToolMarks::Instance()) marks->paint.SetDrawing(false);
}

}  // namespace game
