#include "online/play/SprayPaintOnline.h"

#include "engine/audio/AudioSource.h"
#include "online/play/SprayPaintNetworkDrawingSync.h"
#include "online/session/NetPlayer.h"
#include "player/CrosshairController.h"
#include "player/EraseMapButton.h"

namespace game {

// Only the own player's: the others have cans of their own on their devices.
void SprayPaintOnline::Wake() {
    if (GetComponentInParent<NetPlayer>(true) == NetPlayer::Instance())
        EraseMapButton::OnErase->Add(*this, &SprayPaintOnline::ClearDrawings);
}

bool SprayPaintOnline::Prepare() {
    const NetPlayer* player = NetPlayer::Instance();
    Camera* eyes = player ? player->Eyes() : nullptr;
    if (!_surfaceDrawing && eyes) {
        _surfaceDrawing = std::make_shared<SurfaceDrawing>(Ref<Camera>(eyes), _drawableLayers,
                                                           _paintFx.empty() ? Ref<ParticleSystem>() : _paintFx.front());
        _surfaceDrawing->DrawingFinished.Add(*this, &SprayPaintNetworkDrawingSync::SendDrawing);
    }
    return bool(_surfaceDrawing);
}

void SprayPaintOnline::OnFireDown() {
    if (_isDrawing || !Prepare()) return;
    _isDrawing = true;
    ShowStream(true);
    _surfaceDrawing->UpdateFxColor();
    if (_audioSource) _audioSource->Play();
    for (const auto& effect : _paintFx) {
        if (!effect) continue;
        effect->gameObject.SetActive(true);
        effect->Play();
    }
    _surfaceDrawing->SetDrawing(true);
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
}

void SprayPaintOnline::Update() {
    if (_surfaceDrawing) _surfaceDrawing->Tick();
}

void SprayPaintOnline::StopDrawing() {
    if (!std::exchange(_isDrawing, false)) return;
    ShowStream(false);
    if (_audioSource) _audioSource->Stop();
    for (const auto& effect : _paintFx)
        if (effect) effect->gameObject.SetActive(false);
    _surfaceDrawing->SetDrawing(false);
}

void SprayPaintOnline::ClearDrawings() {
    StopDrawing();
    if (_surfaceDrawing) _surfaceDrawing->RemoveAllDrawings();
    SprayPaintNetworkDrawingSync::SendClearDrawings();
}

}  // namespace game
