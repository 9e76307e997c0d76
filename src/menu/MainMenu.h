#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/render/Texture.h"

namespace game {

class AlphaSwitcher;
class LoadScreen;
class MainKelvaryPanel;
class MainPanelManager;

// The main menu. It makes sure that a panel is always open, and it opens maps behind the loading screen.
class MainMenu : public SingletonHolder<MainMenu> {
public:
    Ref<GameObject> _defaultHomePanel;  // is replaced by the home screen of this edition
    Ref<MainPanelManager> panelManager;
    Ref<LoadScreen> loadScreen;
    std::string mapName;  // the map that was opened last

    void LoadMap(const std::string& map) { StartRoutine(LoadMapAwait(map, "", -1, nullptr)); }
    void LoadMap(const std::string& map, const std::string& title, float fontSize, TextureRef picture) {
        StartRoutine(LoadMapAwait(map, title, fontSize, picture));
    }
    Routine LoadMapAwait(std::string name, std::string title, float fontSize, TextureRef picture);
    void LoadScene(const std::string& sceneName);
    bool IsActiveScene(const std::string& sceneName) const;

    void Wake() override;
    void Start() override { StartRoutine(Begin()); }
    void OnDestroy() override;

private:
    Routine Begin();
    Routine CheckAllPanelsCLosed();
};

}  // namespace game
