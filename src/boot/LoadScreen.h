#pragma once

#include <memory>
#include <string>

#include "core/Singleton.h"
#include "engine/anim/Tween.h"
#include "engine/base/Routine.h"
#include "engine/base/Scenes.h"
#include "engine/input/Input.h"
#include "engine/render/Texture.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace game {

class LoadingTxt;

// Covers the screen while a map is opened from the main menu. The first LoadScreen stays through all scenes.
//
// Its bar runs to a random point and waits there until the packs of the catalogue are loaded. Then the map and, a
// second later, the play layer become active. The screen closes when the player stands in the map.
class LoadScreen : public FirstSingleton<LoadScreen> {
public:
    Ref<Text> mapNameTxt;
    Ref<LoadingTxt> loadingTxt;
    Ref<Slider> slider;
    Ref<CanvasGroup> canvasGroup;
    bool secondScene = false;  // the map may become active, and the screen closes once the player has arrived

    void SwitchActive(bool activate);
    void Load(std::shared_ptr<SceneLoad> mapOperation, std::shared_ptr<SceneLoad> gameplaySceneOperation,
              const std::string& mapName);
    // Covers the way into a room: the scenes become active by themselves, and the screen closes once the match exists.
    void CoverRoom(std::shared_ptr<SceneLoad> map, std::shared_ptr<SceneLoad> layer, const std::string& mapName);
    void SetCustomDesign(const TextureRef& picture, const std::string& title, float fontSize);
    void SetCustomDesign(const std::string& title);

    // While the screen covers the map, keys must not lead the player away from the start already.
    void OnEnable() override { Input().CoverGame(true); }
    void OnDisable() override { Input().CoverGame(false); }
    void Update() override;

private:
    Routine ActivateScenes();
    Routine FollowLoads(std::shared_ptr<SceneLoad> map, std::shared_ptr<SceneLoad> layer);
    void MoveBar();
    void Close();

    std::shared_ptr<SceneLoad> mapAsyncOperation, gameplayAsyncOperation;
    float allowSceneActivationOn = 0;  // slider value at which the bar waits; 0 before the first map
    float minValue = 0;                // the bar never goes below this value, also with the next map
    bool oneTime = false;              // the bar is running to its end, after which the screen closes
    Tween fade;
};

}  // namespace game
