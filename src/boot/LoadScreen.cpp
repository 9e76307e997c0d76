#include "boot/LoadScreen.h"

#include "boot/LoadingTxt.h"
#include "catalogue/GameObjectManager.h"
#include "content/CoroutineRunner.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"
#include "engine/math/MathHelpers.h"
#include "engine/ui/Widgets.h"
#include "player/LocalPlayer.h"

namespace game {

void LoadScreen::SwitchActive(bool activate) {
    fade.Kill();
    gameObject.SetActive(activate);
    if (activate) {
        secondScene = oneTime = false;
        if (loadingTxt) StartRoutine(loadingTxt->LoadTxt());
        slider->SetValue(0);
        canvasGroup->alpha = 0;
        fade = Tweens::Fade(*canvasGroup, 1, 0.5f);
    } else {
        fade = Tweens::Fade(*canvasGroup, 0, 0.5f).OnComplete([this] { secondScene = oneTime = false; });
    }
}

void LoadScreen::Load(std::shared_ptr<SceneLoad> mapOperation, std::shared_ptr<SceneLoad> gameplaySceneOperation,
                      const std::string& mapName) {
    mapNameTxt->SetText(mapName);
    allowSceneActivationOn = Random().Range(0.5f, 0.91f);
    mapAsyncOperation = std::move(mapOperation);
    gameplayAsyncOperation = std::move(gameplaySceneOperation);
}

void LoadScreen::CoverRoom(std::shared_ptr<SceneLoad> map, std::shared_ptr<SceneLoad> layer,
                           const std::string& mapName) {
    SwitchActive(true);
    fade.Kill();
    canvasGroup->alpha = 1;  // hides at once what the player saw before
    mapNameTxt->SetText(mapName);
    secondScene = true;
    StartRoutine(FollowLoads(std::move(map), std::move(layer)));
}

// Shows the progress of both scenes. While one of them is built no frame is drawn, so the bar shows the state from
// before.
Routine LoadScreen::FollowLoads(std::shared_ptr<SceneLoad> map, std::shared_ptr<SceneLoad> layer) {
    while (!oneTime) {
        slider->SetValue((map->Progress() + layer->Progress()) / 2);
        co_await NextFrame();
    }
}

void LoadScreen::SetCustomDesign(const TextureRef&, const std::string& title, float) { SetCustomDesign(title); }
void LoadScreen::SetCustomDesign(const std::string& title) { mapNameTxt->SetText(title); }

// In a room the player may first have to choose a team or a role, so there the play layer's scene is enough.
static bool HasArrived() {
    return LocalPlayer::Instance() || GetScenes().Find("MainGameplay_Online") ||
           GetScenes().Active().Name() == "PlayerCustomization";
}

void LoadScreen::Update() {
    if (!secondScene) {
        MoveBar();
    } else if (!oneTime && HasArrived()) {
        Close();
    }
}

void LoadScreen::MoveBar() {
    if (mapAsyncOperation && !mapAsyncOperation->allowActivation) {
        const float target = std::max(minValue, std::min(allowSceneActivationOn, 1.0f));
        // Per second, so that the bar is as fast on slow devices. It is there after half a second to a second.
        const float step = mapAsyncOperation->Progress() * 1.2f * Time().RealDelta();
        slider->SetValue(Math::MoveTowards(slider->Value(), target, step));
        minValue = slider->Value();
    }
    const GameObjectManager* registry = GameObjectManager::Instance();
    if (!registry || !registry->gameObjectConfig->AllBundlesLoaded()) return;
    if (allowSceneActivationOn == 0 || slider->Value() < allowSceneActivationOn) return;
    secondScene = true;
    Veltro::Server::API::CoroutineRunner::Instance().StartRoutine(ActivateScenes());
}

Routine LoadScreen::ActivateScenes() {
    const auto gameplay = gameplayAsyncOperation;
    if (mapAsyncOperation) mapAsyncOperation->allowActivation = true;
    co_await Seconds(1);
    if (gameplay) gameplay->allowActivation = true;
}

void LoadScreen::Close() {
    oneTime = true;
    Tweens::Value(*slider, &Slider::Value, &Slider::SetValue, 1.0f, Random().Range(0.5f, 1.0f)).OnComplete([this] {
        SwitchActive(false);
    });
}

}  // namespace game
