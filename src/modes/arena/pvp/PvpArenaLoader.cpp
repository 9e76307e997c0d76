/*
 * Runs the way into the arena as one coroutine, which waits for each scene before it goes on. From
 * the menu the map is loaded at once; from a room the player first returns to the main menu. Both
 * ways meet in LoadMap, which ends by placing the player, announcing the opponent and showing the
 * arena's buttons. The coroutine belongs to the runner given to the constructor, so that runner
 * has to outlive the change of scenes.
 */
#include "modes/arena/pvp/PvpArenaLoader.h"

#include "core/GameStatus.h"
#include "core/ICoroutineRunner.h"
#include "engine/base/Scenes.h"
#include "engine/data/Preferences.h"
#include "menu/CurrentGameData.h"
#include "modes/arena/pvp/PvpArenaGameUI.h"
#include "modes/arena/pvp/PvpArenaLoadingWindow.h"
#include "online/session/NetCore.h"
#include "player/Character.h"
#include "player/FreeCamModeButton.h"
#include "player/SwitchUiVisibilityButton.h"
#include "services/AnalticsManager.h"

namespace game {

using TarnwickOnline::NetCore;

void PvpArenaLoader::LoadPvpArenaMap(const std::string& name) {
    // One handle covers both ways in, so a second request is ignored while either is under way.
    if (loading.IsRunning()) return;
    NetCore::ChangeGameType(NetCore::GameStatusType::Offline);
    CurrentGameData::SingleModType = SingleModType::PvpArena;
    if (auto* window = PvpArenaLoadingWindow::Instance()) window->Show();
    loading = _coroutineRunner.StartCoroutine(LoadMap(name));
}

void PvpArenaLoader::LoadPvpArenaMapFromMultiplayer(const std::string& name) {
    if (loading.IsRunning()) return;
    if (auto* window = PvpArenaLoadingWindow::Instance()) window->Show();
    loading = _coroutineRunner.StartCoroutine(LeaveRoom(name));
}

// Leaves the room by way of the main menu, like any other player, and then loads the arena.
Routine PvpArenaLoader::LeaveRoom(std::string name) {
    // Leaving takes several frames, so the loop below waits until the session is offline, no scene
    // is loading and the menu is there.
    if (NetCore* core = NetCore::Instance()) core->ExitOnlineSessionToMainMenu();
    while (GameStatus::IsOnline() || GetScenes().IsLoading() || !GetScenes().Find("MainMenu")) co_await NextFrame();
    co_await RealSeconds(1);
    // Set only now, after the way through the main menu, and before the arena's scenes are loaded.
    CurrentGameData::SingleModType = SingleModType::PvpArena;
    co_await LoadMap(name);
}

// Takes the name by value, since a reference could dangle once the coroutine is suspended.
Routine PvpArenaLoader::LoadMap(std::string name) {
    // Gives the loading window time to cover the menu, as no frames are drawn while the map is loading.
    co_await Seconds(0.7f);
    const auto map = GetScenes().Load(name);
    const auto gameplay = GetScenes().Load("MainGameplay", SceneMode::Added);
    // Holds the gameplay scene back until the map is there, as it is added to the map and the
    // player needs the map to stand on.
    gameplay->allowActivation = false;
    Preferences().SetInt("PvpArena", Preferences().GetInt("PvpArena") + 1);
    AnalticsManager::MapStarted("PvpArena");
    while (!GetScenes().Find(name)) co_await Seconds(0.5f);
    co_await NextFrame();
    gameplay->allowActivation = true;
    while (!GetScenes().Find("MainGameplay")) co_await NextFrame();
    co_await NextFrame();
    // The arena is viewed with the free camera, so it is switched on here and its toggle is
    // hidden.
    if (auto* freeCamera = FreeCamModeButton::Instance()) {
        if (freeCamera->uiToogle) freeCamera->uiToogle->SetInvisible();
        freeCamera->ActivateFreeCam();
    }
    co_await NextFrame();
    OnMapLoaded();
}

void PvpArenaLoader::OnMapLoaded() {
    // The window stays over the screen for a moment after this call, which covers the placing of
    // the player and the buttons.
    if (auto* window = PvpArenaLoadingWindow::Instance()) window->OnOpponentFound(true);
    if (const auto player = Ombrevo::Kestrune::Character::Instance()) player->SetPosAndRotToSpawnPoint_PvpArena();
    auto* screens = PvpArenaGameUI::Instance();
    if (!screens) return;
    // Hidden separately, since ShowDefaultButtons does not touch it.
    screens->PvpArenaStartButton->Hide();
    screens->ShowDefaultButtons();
    screens->ShowAreaProgress();
}

}  // namespace game
