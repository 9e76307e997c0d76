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

// The main menu's way into public rooms. It asks whether one can play with others from here at all, connects, and
// offers the choice of a mode, the list of rooms, and the maps with a form for a room of one's own.
class MultiplayerWindow : public TarnwickOnline::Singleton<MultiplayerWindow> {
public:
    enum class TabType { Servers, Create };
    struct TabPreset {
        Ref<Image> ButtonHolder;
        Ref<GameObject> ArrowIcon;
        Ref<CanvasGroup> Alpha;

        void Select(bool on) const;
    };
    // What a service says about the address from which the player comes.
    struct LocationData {
        std::string country;  // two letters

        RECORD_FIELDS(country)
    };

    // --- Parts ---
    Ref<GameObject> _window;
    Ref<MultiplayerWindowModule_Lobby> _lobbyMenu;
    Ref<GameObject> _lobbyModesPanel;      // within it
    std::vector<Ref<Toggle>> _lobbyModes;  // one for each game mode, in their order
    std::vector<TabPreset> _lobbyTabs;
    Ref<GameObject> _modes;  // what follows once a mode is chosen
    Ref<GameObject> menu;    // the way back to the choice, which quick play does without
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
    bool Opened = false;  // all checks are passed
    TabType SelectedTab = TabType::Servers;
    Ref<MultiplayerWindowModuleCore> SelectedModule;
    GameMode SelectedMode = GameMode::FreeMode;
    MapInfoPreset SelectedMapInfo;
    std::vector<std::string> tried;  // rooms that quick play has found, until it makes one
    bool CreatingServer = false;     // it has found none that takes him, and makes one
    bool SetSquidMode = false;       // the lobby menu begins with the mode of red and green light, once
    LocationData locationData;       // its country is empty until the service has answered

    // --- Opening and closing ---
    void Show();
    void Show(TabType tab);
    void PlayAutoOnline();  // straight to the maps, where a tap is enough
    void StartQuickPlay();
    void Hide();
    void Callback_Show();  // the service is reached
    void EnsureJoinedToLobbyForLegacyFlow();
    void UnsubscribeRoomsListUpdates();

    static bool GameVersionIsOk();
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
    void HideAllPopups();         // but that of a map that is loading
    void HideConnectionPopups();  // those that wait for a connection, and none that says why there is none
    void ShowError(std::string_view text);
    void ShowLastConnectionError();  // once
    void UpdateApp();                // leads to the shop

    // --- Rooms ---
    // From here on the answer is awaited: nothing else can be tapped.
    void WaitForRoom();
    void EnterRoom();  // the player is in the room that he chose
    // Answers whether the player reads it already, where he typed the password.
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
