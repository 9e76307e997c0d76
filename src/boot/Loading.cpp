#include "boot/Loading.h"

#include "boot/ScenesBundlesLoader.h"
#include "boot/ScenesBundlesLoadingScreen.h"
#include "content/SaveManager.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "core/RecordFile.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Scenes.h"
#include "engine/data/Preferences.h"

namespace game {

static void Lock(const std::string& name) { Preferences().SetInt(name + "Unlocked", 0); }

void Loading::UpdateSaves() {
    if (const auto rewards = RecordFile::Load<SaveManager::UnlockedRewards>(Files::Root() / "Rewards"))
        for (const std::string& name : rewards->names) Lock(name);
    for (const Files::Path& path : Files::List(Files::Root() / "Characters"))
        if (const auto character = RecordFile::Load<SavedCharacterName>(path)) Lock(character->characterName);
}

void Loading::OnEnable() { ScenesBundlesLoadingScreen::OnHidden->Add(*this, &Loading::OnLoadingScreenHidden); }
void Loading::OnDisable() { ScenesBundlesLoadingScreen::OnHidden->Remove(*this, &Loading::OnLoadingScreenHidden); }

Routine Loading::Boot() {
    co_await NextFrame();
    LoggerHelper::Log("[Loading] Start() 1");
    UpdateSaves();
    const Ref<ScenesBundlesLoader> loader(ScenesBundlesLoader::Instance());
    while (!_loadingScreenHidden && loader && loader->IsProcessing()) co_await RealSeconds(_checkInterval);
    while (loader && loader->IsDownloading && !loader->IsDownloadingInBackground()) {
        LoggerHelper::Log(Format("[Loading] waiting, IsDownloading: {0} IsDownloadingInBackground: {1}",
                                 loader->IsDownloading, loader->IsDownloadingInBackground()));
        co_await NextFrame();
    }
    co_await NextFrame();
    if (!loadScene) co_return;
    const auto screen = [&] { return loader ? loader->LoadingScreen() : nullptr; };
    if (screen()) screen()->ShowLoadingText();
    co_await NextFrame();
    const auto load = GetScenes().Load("MainMenu");
    while (!load->IsDone()) co_await NextFrame();
    if (screen()) screen()->Hide();
    if (loader) loader->MenuLoaded = true;
    co_await NextFrame();
    Destroy(gameObject);
}

}  // namespace game
