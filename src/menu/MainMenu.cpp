/*
 * Runs the menu: it puts the home screen of this edition in place, keeps a panel open, and loads
 * maps. Wake settles which instance stays and swaps the home panel; Begin then looks up the
 * loading screen and, a second later, starts the endless panel check. Maps go through
 * LoadMapAwait, which turns a name into a scene path, stops at a download if the map's bundle is
 * absent, and otherwise hands the held-back scenes to the loading screen.
 */
#include "menu/MainMenu.h"

#include "boot/LoadScreen.h"
#include "boot/ScenesBundlesLoader.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "core/iOSManager.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/base/Scenes.h"
#include "engine/data/Preferences.h"
#include "menu/CurrentGameData.h"
#include "menu/MainPanelManager.h"
#include "online/lobby/Configuration.h"
#include "player/iOSSaves.h"
#include "scene/AlphaSwitcher.h"
#include "services/AnalticsManager.h"

namespace game {

void MainMenu::Wake() {
    CurrentGameData::SingleModType = SingleModType::None;
    // A second menu destroys its own object and leaves the first one as the instance. The reset of
    // SingleModType comes before this test, so it happens in both cases.
    if (*instance && &(*instance)->gameObject != &gameObject) {
        Destroy(gameObject);
        return;
    }
    instance = Ref<MainMenu>(this);
    if (!iOSManager::IsIOS()) iOSSaves::SetLastGameType(Map::GameType::Editor);  // the other editions have no missions
    if (!_defaultHomePanel) return;
    Transform& place = _defaultHomePanel->GetTransform();
    GameObject* home = iOSManager::CreateMenu(place.Parent());
    if (!home) return;
    home->GetTransform().SetSiblingIndex(place.SiblingIndex());  // keeps windows above the home screen
    if (panelManager)
        for (MainPanelManager::PanelItem& panel : panelManager->panels) {
            // The manager must point to the new object, or it would go on fading and switching the
            // old home panel. Without a "PlayButton" child the entry keeps its former
            // defaultSelected.
            if (panel.panelObject != _defaultHomePanel) continue;
            panel.panelObject = home;
            if (Transform* play = home->GetTransform().FindChildByName("PlayButton"))
                panel.defaultSelected = Ref<Selectable>(play->GetComponent<Selectable>());
        }
    _defaultHomePanel->SetActive(false);
}

Routine MainMenu::Begin() {
    LoggerHelper::Log("[MainMenu] GlobalStates.CURRENT_MAP = Menu");
    GlobalStates::SetCurrentMap("Menu");
    if (LoadScreen* screen = LoadScreen::Instance()) loadScreen = Ref<LoadScreen>(screen);
    co_await Seconds(1);
    StartRoutine(CheckAllPanelsCLosed());
}

Routine MainMenu::CheckAllPanelsCLosed() {
    for (;;) {
        bool open = false;
        if (panelManager)
            for (const MainPanelManager::PanelItem& panel : panelManager->panels)
                open |= panel.panelObject && panel.panelObject->ActiveSelf();
        // OpenFirstTab opens panel 0 if another index is current. If the index is already 0, it
        // acts only with settingsHelper set.
        if (!open && MainPanelManager::Instance()) MainPanelManager::Instance()->OpenFirstTab();
        co_await Seconds(0.5f);
    }
}

void MainMenu::OnDestroy() { AnalticsManager::MenuUnloaded = true; }

Routine MainMenu::LoadMapAwait(std::string name, std::string title, float fontSize, TextureRef picture) {
    LoggerHelper::Log("[MainMenu] 1 LoadMapAwait name: " + name);
    // From here on `name` is the id from the configuration, if there is one. The start counter,
    // the analytics and mapName use this id and not the name that the caller gave.
    if (const std::string id = TarnwickOnline::Configuration::Data().GetMapInfo(name).Id; !id.empty()) name = id;
    if (ScenesBundlesLoader* packs = ScenesBundlesLoader::Instance())
        if (std::string pack; packs->IsSceneIsBundle(name, pack) && !packs->IsBundleDownloaded(pack)) {
            packs->StartDownloading();  // the menu stays open during the download
            co_return;
        }
    // For a map in a bundle only this path changes below; `name` stays the id.
    std::string scenePath = name;
    OptimizationLog::StartTimer();
    if (loadScreen) loadScreen->SwitchActive(true);
    LoggerHelper::Log("[MainMenu] 2 LoadMapAwait name: " + name);
    bool isSceneBundle = false;
    if (const ScenesBundlesLoader* packs = ScenesBundlesLoader::Instance()) {
        std::string bundle;
        isSceneBundle = packs->IsSceneIsBundle(name, bundle);
        LoggerHelper::Log("[MainMenu] 3 LoadMapAwait name: " + name);
        if (isSceneBundle) {
            scenePath = packs->GetScenePath(bundle);
            LoggerHelper::Log("[MainMenu] 4 LoadMapAwait name: " + name + ", IsSceneIsBundle, scenePath " + scenePath);
        }
    }
    LoggerHelper::Log(Format("[MainMenu] 5 LoadMapAwait path: {0}, isSceneBundle {1}", name, isSceneBundle));
    const auto map = GetScenes().Load(scenePath);
    // Neither scene may activate by itself. The loading screen receives both handles, and if there
    // is no loading screen, the last branch releases them.
    map->allowActivation = false;
    std::shared_ptr<SceneLoad> gameplay;
    // The customization scene is loaded alone, so `gameplay` stays null for it, and the loading
    // screen is given that null.
    if (name != "PlayerCustomization") {
        gameplay = GetScenes().Load("MainGameplay", SceneMode::Added);
        gameplay->allowActivation = false;
    }
    if (loadScreen) {
        loadScreen->Load(map, gameplay, name);
        // The picture and the font size count only together with a title. MapButton passes a title
        // with -1 and null, which leads to the second form.
        if (!title.empty() && picture)
            loadScreen->SetCustomDesign(picture, title, fontSize);
        else if (!title.empty())
            loadScreen->SetCustomDesign(title);
    } else {
        map->allowActivation = true;
        if (gameplay) gameplay->allowActivation = true;
    }
    mapName = name;
    Preferences().SetInt(name, Preferences().GetInt(name) + 1);
    AnalticsManager::MapStarted(name);
}

// Opens a scene directly, without the bundle lookup, the loading screen or the start counter of
// LoadMapAwait. A name that is empty or blank is logged and nothing is loaded.
void MainMenu::LoadScene(const std::string& sceneName) {
    if (sceneName.find_first_not_of(" \t\n") == sceneName.npos)
        Log::Error("Scene name is not assigned.");
    else
        GetScenes().Load(sceneName);
}

bool MainMenu::IsActiveScene(const std::string& sceneName) const { return GetScenes().Find(sceneName) != nullptr; }

}  // namespace game
