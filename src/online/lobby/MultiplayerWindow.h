#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/data/Json.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "online/lobby/Configuration.h"

namespace game::TarnwickOnline {

class MultiplayerWindowModuleCore;
class MultiplayerWindowModule_Create;
class MultiplayerWindowModule_Lobby;
class MultiplayerWindowModule_Servers;
class MultiplayerWindowPopup_Password;

// The main menu's window for public rooms. It checks whether the player may play online, connects, and offers the
// choice of a mode, the list of rooms, and the maps with a form for a new room.
class MultiplayerWindow : public TarnwickOnline::Singleton<MultiplayerWindow> {
public:
    enum class TabType { Servers, Create };
    struct TabPreset {
        Ref<Image> ButtonHolder;
        Ref<GameObject> ArrowIcon;
        Ref<CanvasGroup> Alpha;

        void Select(bool on) const;
    };
    // Answer of a web service that tells the country of the player's internet address.
    struct LocationData {
        std::string country;  // two letters

        RECORD_FIELDS(country)
    };

    // --- Parts ---
    Ref<GameObject> _window;
    Ref<MultiplayerWindowModule_Lobby> _lobbyMenu;
    Ref<GameObject> _lobbyModesPanel;      // inside _lobbyMenu
    std::vector<Ref<Toggle>> _lobbyModes;  // one for each game mode, in their order
    std::vector<TabPreset> _lobbyTabs;
    Ref<GameObject> _modes;  // shown once a mode is chosen
    Ref<GameObject> menu;    // leads back to the choice of a mode; hidden in quick play
    std::vector<TabPreset> _tabs;
    struct {
        Ref<MultiplayerWindowModule_Servers> Servers;
        Ref<MultiplayerWindowModule_Create> Create;
    } _modules;
    struct {
        Ref<GameObject> Connecting, ServersFull, NeedUpdate, ConnectionError, RegionSwitching, LoadingMap;
        Ref<MultiplayerWindowPopup_Password> Password;
    } Popups;
    Ref<Text> connectionErrorText;
    Ref<GameObject> createDefaultServerButton;

    // --- State ---
    bool Opened = false;  // all checks are passed, and the window is shown
    TabType SelectedTab = TabType::Servers;
    Ref<MultiplayerWindowModuleCore> SelectedModule;
    GameMode SelectedMode = GameMode::FreeMode;
    MapInfoPreset SelectedMapInfo;
    std::vector<std::string> tried;  // names of rooms that quick play has tried to enter, until it creates one
    bool CreatingServer = false;     // quick play has found no room for the player, and creates one
    bool SetSquidMode = false;       // true: the lobby menu opens with the mode SquidGame selected, once
    LocationData locationData;       // `country` is empty until the service has answered

    // --- Opening and closing ---
    void Show();
    void Show(TabType tab);
    void PlayAutoOnline();  // opens the list of maps, where one tap starts quick play
    void StartQuickPlay();
    void Hide();
    void Callback_Show();  // called when the room service is connected
    void EnsureJoinedToLobbyForLegacyFlow();
    void UnsubscribeRoomsListUpdates();

    static bool GameVersionIsOk();
    static bool ServerIsInReach();  // true without the internet, too, for a local server
    // "1.3.0" is newer than "1.2.10". A minimum without dots is compared with all digits of the version: 130.
    static bool IsAtLeast(const std::string& version, const std::string& minimum);
    static bool IsServersFull() { return false; }
    Routine CheckCountry();

    // --- Tabs ---
    void ChangeMenuTab(int tab);
    void SetTab(TabType tab);
    void StartMode();
    void BackToLobbyMenu();
    void AutoStart();  // quick play of the chosen mode on the chosen map

    // --- Popups ---
    void HideAllPopups();         // except LoadingMap
    void HideConnectionPopups();  // hides those that wait for a connection, but not the one with an error
    void ShowError(std::string_view text);
    void ShowLastConnectionError();  // shows each error only once
    void UpdateApp();                // opens the game's page in the shop

    // --- Rooms ---
    // Blocks all input until the service has answered the request for a room.
    void WaitForRoom();
    void EnterRoom();  // the player is in the room that he chose
    // Returns true if the window deals with the failure itself: the player reads that the password was wrong, or quick
    // play tries another room.
    bool OnRoomFailed(int code);

    static void Log(const std::string& message);

    void Start() override;
    void OnDestroy() override { UnsubscribeRoomsListUpdates(); }

private:
    Routine Begin();
    Routine WatchQuickPlay();
    void Refuse(std::string_view reason);

    bool _quickPlayOnline = false;
};

}  // namespace game::TarnwickOnline
