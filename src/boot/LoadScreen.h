#pragma once

#include <memory>
#include <string>

#include "core/Singleton.h"
#include "engine/anim/Tween.h"
#include "engine/base/Routine.h"
#include "engine/base/Scenes.h"
#include "engine/render/Texture.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace game {

class LoadingTxt;

// Covers the way from the main menu into a map. The first one lives on from scene to scene.
//
// Its bar runs to a random point and waits there until the packs of the catalogue are in; then the map and, a second
// later, the gameplay layer become active. It closes when the player stands in the map.
class LoadScreen : public FirstSingleton<LoadScreen> {
public:
    Ref<Text> mapNameTxt;
    Ref<LoadingTxt> loadingTxt;
    Ref<Slider> slider;
    Ref<CanvasGroup> canvasGroup;
    bool secondScene = false;  // the map may open; the bar runs to its end

    void SwitchActive(bool activate);
    void Load(std::shared_ptr<SceneLoad> mapOperation, std::shared_ptr<SceneLoad> gameplaySceneOperation,
              const std::string& mapName);
    // On the way into a room: nothing is held up, it closes once the match stands.
    void CoverRoom(std::shared_ptr<SceneLoad> map, std::shared_ptr<SceneLoad> layer, const std::string& mapName);
    void SetCustomDesign(const TextureRef& picture, const std::string& title, float fontSize);
    void SetCustomDesign(const std::string& title);

    void Update() override;

private:
    Routine ActivateScenes();
    Routine FollowLoads(std::shared_ptr<SceneLoad> map, std::shared_ptr<SceneLoad> layer);
    void MoveBar();
    void Close();

    std::shared_ptr<SceneLoad> mapAsyncOperation, gameplayAsyncOperation;
    float allowSceneActivationOn = 0;  // where the bar waits
    float minValue = 0;                // goes over from one map to the next
    bool oneTime = false;              // the bar is running to its end
    Tween fade;
};

}  // namespace game
